using NetMsg.CardBattle;

namespace Script.UI.CardBattle.Renderers;

public sealed record RenderBegin(long Offensive) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>Seconds left when the event was made.</summary>
public sealed record RenderBeginChose(int Duration) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderChoseCard(long PlayerId, List<int> Cards) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderEndChose : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>A turn begins; the duration is the seconds that were left when the event was made.</summary>
public sealed record RenderTurnStart(long PlayerId, int Round, int Duration) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderAutoFight(long PlayerId) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderAutoFightFinished : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>The battle is over; a loser of 0 is a tie.</summary>
public sealed record RenderGameOver(long LosterId) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderSendEmoji(SendEmoji SendEmoji) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
