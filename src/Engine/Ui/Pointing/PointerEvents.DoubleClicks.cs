using System.Numerics;

namespace Kelvarin.Engine;

// People double-click icons and buttons. The second click isn't meant for what the first one has opened in the same place.
partial class PointerEvents
{
    /// <summary>Seconds between two clicks that can be a double click.</summary>
    const double DoubleClickTime = 0.3;

    /// <summary>In logical units. Fingers are less exact than a mouse.</summary>
    const float DoubleClickDistance = 48;

    /// <param name="TreeVersion">That of the world at the release. Whatever was activated later has appeared since.</param>
    /// <param name="Control">The <see cref="ActivationOf"/> the control that was clicked.</param>
    readonly record struct ClickRecord(double Time, Vector2 Position, int TreeVersion, int Control);

    ClickRecord _lastClick = new(double.NegativeInfinity, default, 0, 0);

    /// <summary>
    /// Whether a press here could now be ignored as the second half of a double click. It is only if the control has just appeared, but
    /// that may still happen before the press arrives; so scripts wait whenever the last click went to another control.
    /// </summary>
    public bool MayIgnorePress(Vector2 point) => FollowsClick(point) && ActivationOf(TopAt(point)) != _lastClick.Control;

    bool IsSecondClick(Vector2 point, SceneObject? top) => FollowsClick(point) && ActivationOf(top) > _lastClick.TreeVersion;

    bool FollowsClick(Vector2 point)
    {
        // The press may have come as early as the last frame, which can have been a long one that opened an app.
        double earliest = World.Clock.UnscaledTime - World.Clock.UnscaledDelta;
        return earliest - _lastClick.Time < DoubleClickTime && Vector2.Distance(point, _lastClick.Position) <= DoubleClickDistance;
    }

    /// <summary>When the control at this object was activated, as a version of the tree; 0 if there is none.</summary>
    static int ActivationOf(SceneObject? top)
    {
        // The inner one of two handlers counts, which is always activated after the outer one.
        var (pressed, clicked) = (FindHandler(top, PointerEventKind.Down), FindHandler(top, PointerEventKind.Click));
        return Math.Max(pressed?.ActivationVersion ?? 0, clicked?.ActivationVersion ?? 0);
    }
}
