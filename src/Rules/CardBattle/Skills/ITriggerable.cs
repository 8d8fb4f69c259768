using Script.UI.CardBattle.Servers.Battlefields;
using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill or a buff, which acts at its trigger time.</summary>
public interface ITriggerable
{
    void Trigger();

    TriggerTimeType TriggerTime { get; }

    /// <summary>The card whose skill it is, or that cast the buff.</summary>
    Card Releaser { get; }

    /// <summary>The object that it is registered with, which calls <see cref="Trigger"/>; null while it isn't registered.</summary>
    ITriggerAttachable? Caller { get; }

    /// <summary>The cards or positions that it concerns.</summary>
    List<ITriggerAttachable> Attachers { get; }
}

/// <summary>Something that calls skills and buffs registered with it: the battle, a fighter, a card; positions only hold them.</summary>
public interface ITriggerAttachable
{
    void Trigger(TriggerTimeType type);

    void AddTrigger(ITriggerable triggerable);

    void RemoveTrigger(ITriggerable triggerable);
}

/// <summary>A card or a position, on which buffs can lie.</summary>
public interface IBuffAttachable : ITriggerAttachable
{
    void AddBuff(Buff buff);

    void RemoveBuff(Buff buff);

    /// <summary>Counts down the buffs of the player whose turn begins.</summary>
    void CalcDuration(long playerId);
}
