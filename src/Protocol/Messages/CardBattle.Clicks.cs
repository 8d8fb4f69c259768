using NetMsg.CardBattle;

namespace Script.UI.CardBattle.Agents.Contexts;

/// <summary>The player tapped a board position. The clicks never leave the client: on the wire they are plain operations.</summary>
public class ClickField(int fieldId) : Operation
{
    public int FieldId = fieldId;

    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

public class ClickRow(int row) : Operation
{
    public int Row = row;

    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

public class ClickColumn(int column) : Operation
{
    public int Column = column;

    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}
