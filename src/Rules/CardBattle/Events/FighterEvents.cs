namespace Script.UI.CardBattle.Renderers;

public sealed record RenderDrawCard(long PlayerId, List<int> Cards, bool FromDecks) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderUnLockedStaminaModify(long PlayerId, int Diff) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderStaminaModify(long PlayerId, int Diff) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>An empty crystal was hit; the positions are the columns of those that lost a point by it.</summary>
public sealed record RenderCrystalResonance(long PlayerId, List<int> Positions) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
