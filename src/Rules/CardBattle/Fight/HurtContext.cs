namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>The damage in progress, which skills and buffs read and change. Nested damage overwrites it.</summary>
public sealed class HurtContext
{
    /// <summary>The card that causes the hurt.</summary>
    public Card? Source { get; private set; }

    public int Damage { get; set; }

    /// <summary>Protective skills and buffs let this hurt through.</summary>
    public bool IgnorePassive { get; private set; }

    /// <summary>The hurt is the strike of an attack, not the work of a skill.</summary>
    public bool IsStrike { get; private set; }

    /// <summary>Damage is being transferred; no other transfer starts until it is done.</summary>
    internal bool IsTransferring { get; set; }

    public void Set(Card? source, int damage, bool ignorePassive, bool isStrike = false) =>
        (Source, Damage, IgnorePassive, IsStrike) = (source, damage, ignorePassive, isStrike);

    /// <summary>Saves the source and damage, for a caller that starts nested damage and needs them afterwards.</summary>
    public (Card? Source, int Damage) Copy() => (Source, Damage);
}
