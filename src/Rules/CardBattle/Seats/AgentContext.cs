using NetMsg.CardBattle;

namespace Script.UI.CardBattle.Agents.Contexts;

/// <summary>Filters the operations that leave the seat. The bottom filter passes everything; others are pushed on it temporarily.</summary>
public class AgentContext(Agent agent) : IOperationHandler
{
    public enum StatusType { Continue, Done }

    protected Agent Agent { get; } = agent;

    /// <summary>Set to Done by the operation that the filter was waiting for.</summary>
    public StatusType Status { get; set; }

    /// <summary>Whether the current operation passes the filter.</summary>
    public bool PassOperation { get; set; }

    public virtual void Begin() => PassOperation = true;

    public virtual void Continue() { }

    /// <summary>Runs when the filter has been taken off.</summary>
    public virtual void Done() { }

    public virtual void Handle(BeginChose operation) { }
    public virtual void Handle(ChoseCard operation) { }
    public virtual void Handle(EndChose operation) { }
    public virtual void Handle(PlayCard operation) { }
    public virtual void Handle(TurnBegin operation) { }
    public virtual void Handle(SendEmoji operation) { }
    public virtual void Handle(UseSkill operation) { }
    public virtual void Handle(EndTurn operation) { }
    public virtual void Handle(Surrender operation) { }
    public virtual void Handle(GameOver operation) { }
    public virtual void Handle(FightFinished operation) { }
    public virtual void Handle(ClickField operation) { }
    public virtual void Handle(ClickRow operation) { }
    public virtual void Handle(ClickColumn operation) { }

    protected void Pass(bool isDone = false)
    {
        PassOperation = true;
        if (isDone) Status = StatusType.Done;
    }
}
