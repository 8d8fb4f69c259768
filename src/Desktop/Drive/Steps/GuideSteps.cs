using System.Collections;
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

/// <summary>Plays guides as a newcomer does, who sees only the highlights, the hand and the speech box.</summary>
sealed class GuideSteps(Driver driver)
{
    /// <summary>Seconds that the guide may stay at one node: a battle's own turn can take a while.</summary>
    const double NodeTimeout = 90;

    /// <summary>The layer takes a tap on a line of talk anywhere.</summary>
    static readonly Vector2 Anywhere = new(540, 1000);

    static GuideSpotlight Spotlight => GuideManager.Instance.Spotlight;

    PointerSteps Pointer => driver.Steps<PointerSteps>();

    [Step("follow the hand", "waits for a guide and does what it shows until it ends, with the first of two replies")]
    public IEnumerable Follow() => FollowUntil(() => "it ends by itself");

    [Step("follow the hand until CONDITION...", "the same, but stops when the condition holds")]
    public IEnumerable FollowUntil(Condition condition)
    {
        yield return driver.Until(() => GuideManager.IsGraphRunning ? null : "no guide runs", 30);
        int node = 0;
        double changed = 0;
        while (GuideManager.IsGraphRunning && condition() is not null)
        {
            var (current, now) = (GuideManager.Instance.GuideNodeId, driver.World.Clock.UnscaledTime);
            if (node != current) (node, changed) = (current, now);
            if (now - changed > NodeTimeout) throw new StepException($"the guide stays at node {node}");
            yield return NextMove();
        }
    }

    IEnumerable? NextMove()
    {
        if (Part(Spotlight.Object, "_hand") is { } hand)
        {
            // A highlighted target is tapped in its middle, one without a frame where the finger points.
            var from = Part(Spotlight.Object, "_arrows")?.Rect!.WorldBounds.Center ?? hand.Transform.Position.AsVector2();
            return Part(Spotlight.Object, "_arrow") is { } end ? Pointer.Drag(from, end.Rect!.Position.AsVector2()) : Pointer.Tap(from);
        }
        if (DialogueMessageBox.Existing is not { Object.IsActiveInTree: true } box) return null;
        if (Part(box.Object, "Button1") is { } reply) return Pointer.Tap(reply.Rect!.WorldBounds.Center);
        return Part(box.Object, "_continueHint") is null ? null : Pointer.Tap(Anywhere);
    }

    /// <summary>The first visible object of that name.</summary>
    static SceneObject? Part(SceneObject parent, string name) =>
        parent.GetAllInChildren<RectTransform>(onlyActive: true).Select(rect => rect.Object).FirstOrDefault(part => part.Name == name);
}
