namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>The hurt in progress, which skills and buffs read and change. A hurt inside another takes it over.</summary>
public sealed class HurtContext
{
    /// <summary>The card that causes the hurt.</summary>
    public Card? Source { get; private set; }

    public int Damage { get; set; }

    /// <summary>Protective skills and buffs let this hurt through.</summary>
    public bool IgnorePassive { get; private set; }

    /// <summary>The hurt is the strike of an attack, not the work of a skill.</summary>
    public bool IsStrike { get; private set; }

    /// <summary>A hurt is being passed on; until that is done no other is.</summary>
    internal bool IsTransferring { get; set; }

    public void Set(Card? source, int damage, bool ignorePassive, bool isStrike = false) =>
        (Source, Damage, IgnorePassive, IsStrike) = (source, damage, ignorePassive, isStrike);

    /// <summary>For whoever starts another hurt and needs this one afterwards.</summary>
    public (Card? Source, int Damage) Copy() => (Source, Damage);
}
