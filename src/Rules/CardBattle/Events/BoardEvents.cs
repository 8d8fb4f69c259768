using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Renderers;

public sealed record RenderPlayCard(long PlayerId, int Position, int SkinId) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderReCallFromField(Card Card, int Position) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>What stands on the two positions changes places.</summary>
public sealed record RenderMoveCard(int OldPosition, int NewPosition) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>One strike; the position of a crystal is its column. A card that died on the way strikes from where it stood.</summary>
public sealed record RenderAttack(Card Attacker, int Position, List<IBeAttackedable> Targets, List<int> TargetPositions) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderCardDeath(Card Card, int Position) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public enum PropertyType { Attack, Health }

/// <summary>A card gained or lost that much; a crystal, whose position is its column, lost one point and says 1.</summary>
public sealed record RenderPropertyModify(IBeHurtable BeHurtable, int Position, PropertyType Property, int Value) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
