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

public enum EndReason
{
    /// <summary>The loser has too many empty crystals.</summary>
    Crystals,

    /// <summary>The loser has no cards left.</summary>
    Cards,

    /// <summary>The last round is over.</summary>
    Rounds,
    Surrender,

    /// <summary>The loser has left the battle or lost the connection.</summary>
    Left,

    /// <summary>The viewer has skipped a lesson.</summary>
    Skipped,
}

/// <summary>The battle is over; a loser of 0 is a tie.</summary>
public sealed record RenderGameOver(long LosterId, EndReason Reason) : IRenderable
{
    /// <summary>Somebody has ended the battle, whatever the board looks like.</summary>
    public bool IsDecision => Reason is EndReason.Surrender or EndReason.Left or EndReason.Skipped;

    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderSendEmoji(SendEmoji SendEmoji) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
