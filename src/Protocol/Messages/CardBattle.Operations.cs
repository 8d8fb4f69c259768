using Script.UI.CardBattle.Agents.Contexts;

namespace NetMsg.CardBattle;

/// <summary>A command of the card battle. It hands itself to the handler's overload of its own class.</summary>
public interface IOperation
{
    void Execute(IOperationHandler handler);
}

public interface IOperationHandler
{
    void Handle(BeginChose operation);
    void Handle(ChoseCard operation);
    void Handle(EndChose operation);
    void Handle(PlayCard operation);
    void Handle(TurnBegin operation);
    void Handle(SendEmoji operation);
    void Handle(UseSkill operation);
    void Handle(EndTurn operation);
    void Handle(Surrender operation);
    void Handle(GameOver operation);
    void Handle(FightFinished operation);
    void Handle(ClickField operation);
    void Handle(ClickRow operation);
    void Handle(ClickColumn operation);
}

/// <summary>The plain operation does nothing; clicks travel as one.</summary>
[Child(1)]
public partial class Operation : IOperation
{
    public virtual void Execute(IOperationHandler handler) { }
}

/// <summary>The opening pick begins and ends at <c>TimeStamp</c>, in server seconds.</summary>
[Child(2)]
public partial class BeginChose(int TimeStamp) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>A fighter's opening hand and the rest of the deck.</summary>
[Child(3)]
public partial class ChoseCard(long PlayerId, List<int> Picks, List<int> Decks) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

[Child(4)]
public partial class EndChose : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>A card goes from the hand onto the board.</summary>
[Child(5)]
public partial class PlayCard(long PlayerId, int SkinId, int Position) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>A turn begins; <c>TimeStamp</c> is its deadline, in server seconds.</summary>
[Child(6)]
public partial class TurnBegin(int TimeStamp) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

[Child(7)]
public partial class SendEmoji(long PlayerId, int EmojiId) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>The card on a position uses its skill.</summary>
[Child(8)]
public partial class UseSkill(long PlayerId, int Position, List<SkillParameter> Parameters) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>The turn ends and the board fights.</summary>
[Child(9)]
public partial class EndTurn(long PlayerId) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>A client has finished showing the fight.</summary>
[Child(10)]
public partial class FightFinished : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

[Child(11)]
public partial class Surrender(long PlayerId) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}

/// <summary>The battle ends; a loser of 0 means a tie.</summary>
[Child(12)]
public partial class GameOver(long LosterId) : Operation
{
    public override void Execute(IOperationHandler handler) => handler.Handle(this);
}
