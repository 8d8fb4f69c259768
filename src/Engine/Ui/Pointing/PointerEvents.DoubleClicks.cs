using System.Numerics;

namespace Kelvarin.Engine;

// People double-click icons and buttons. The second click isn't meant for what the first one has opened or uncovered in the same place.
partial class PointerEvents
{
    /// <summary>Seconds between two clicks that can be a double click.</summary>
    const double DoubleClickTime = 0.3;

    /// <summary>In logical units. Fingers are less exact than a mouse.</summary>
    const float DoubleClickDistance = 48;

    /// <param name="TreeVersion">That of the world at the release. Whatever was activated later has appeared since.</param>
    /// <param name="IsDone">Set by <see cref="EndClick"/>.</param>
    readonly record struct ClickRecord(double Time, Vector2 Position, int TreeVersion, SceneObject? Control, bool IsDone = false);

    ClickRecord _lastClick = new(double.NegativeInfinity, default, 0, null);

    /// <summary>
    /// Keeps the second half of a double click from the clicked control too. Call this when that now does something else, such as the
    /// back button that several pages share; <see cref="Button.IgnoresDoubleClick"/> does it for every click.
    /// </summary>
    public void EndClick() => _lastClick = _lastClick with { IsDone = true };

    /// <summary>
    /// Whether a press here could be ignored as the second half of a double click. What the last click does may still be to come, so
    /// scripts wait whenever it went to another control.
    /// </summary>
    public bool MayIgnorePress(Vector2 point)
    {
        var top = TopAt(point);
        return IsSecondClick(point, top) || FollowsClick(point) && ControlAt(top) != _lastClick.Control;
    }

    bool IsSecondClick(Vector2 point, SceneObject? top)
    {
        bool isDone = _lastClick.IsDone || _lastClick.Control is { IsActivated: false };
        // On a form's background, the second click would take the cursor away.
        return FollowsClick(point) && (isDone || (ControlAt(top) ?? top)?.ActivationVersion > _lastClick.TreeVersion);
    }

    bool FollowsClick(Vector2 point)
    {
        // The press may have come as early as the last frame, which can have been a long one that opened an app.
        double earliest = World.Clock.UnscaledTime - World.Clock.UnscaledDelta;
        return earliest - _lastClick.Time < DoubleClickTime && Vector2.Distance(point, _lastClick.Position) <= DoubleClickDistance;
    }

    /// <summary>The innermost object here that takes presses or clicks.</summary>
    static SceneObject? ControlAt(SceneObject? top)
    {
        var (pressed, clicked) = (FindHandler(top, PointerEventKind.Down), FindHandler(top, PointerEventKind.Click));
        return pressed is null || clicked?.IsDescendantOf(pressed) == true ? clicked : pressed;
    }
}
