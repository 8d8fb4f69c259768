using Script.UI.CardBattle.Renderers;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>What a card strikes when nothing stands in its column. Any hit takes one point.</summary>
public sealed class Crystal(Fighter fighter, int position, int health) : IBeAttackedable, IBeHurtable
{
    public Fighter Fighter { get; } = fighter;

    /// <summary>Its column.</summary>
    public int Position { get; } = position;

    public int Health { get; private set; } = health;

    public bool IsEmpty => Health <= 0;

    public void BeAttack() => BeHurt();

    /// <summary>One point off; an empty crystal passes the blow on to the others of its side.</summary>
    public void BeHurt()
    {
        if (IsEmpty)
        {
            Fighter.CrystalResonance(this);
        }
        else
        {
            Health--;
            if (Fighter.Server.IsWatched) Fighter.Server.Render(new RenderPropertyModify(this, Position, PropertyType.Health, 1));
        }
        Fighter.CheckAlive();
    }

    /// <summary>Loses a point when an empty neighbour is hit. Returns false if it had no points left.</summary>
    internal bool Resonate()
    {
        if (IsEmpty) return false;
        Health--;
        return true;
    }
}
