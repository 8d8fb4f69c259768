using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// Something that can lie on top of the screen: a window, a popup, an open list, an animation. The topmost visible layer gets the back key
/// and Enter, and nothing below it does.
/// </summary>
public interface IKeyLayer
{
    SceneObject Object { get; }

    /// <summary>What the back key does now; null ignores it.</summary>
    Action? BackAction => null;

    /// <summary>What Enter does now; null ignores it.</summary>
    Action? EnterAction => KeyFocus.DefaultAction(Object);
}

/// <summary>
/// Gives keys and typed text to the field that is being edited, and the back key and Enter to the layer that is drawn on top at that
/// moment. The field gets Enter first, unless something covers it.
/// </summary>
public sealed class KeyFocus : WorldPart
{
    readonly List<SceneObject> _hits = [];

    /// <summary>The topmost visible layer, or null.</summary>
    public IKeyLayer? Top => TopWithout(null);

    /// <summary>The topmost visible layer if this one weren't there.</summary>
    public IKeyLayer? TopWithout(IKeyLayer? ignored)
    {
        var canvases = World.Part<Canvases>().Layers();
        for (int i = canvases.Length - 1; i >= 0; i--)
            if (TopIn(canvases[i].Object, ignored) is { } found) return found;
        return null;
    }

    /// <summary>
    /// Whether this component may react to keys now: no text is typed, it isn't disabled by a canvas group, its layer is on top, and
    /// nothing covers its centre.
    /// </summary>
    public static bool Reaches(Component target)
    {
        var (world, at) = (target.World, target.Object);
        if (world.Input.TextEntry is not null || !CanvasGroup.Allows(at)) return false;
        var focus = world.Part<KeyFocus>();
        return (focus.Top is not { } top || LayerOf(at) == top) && !focus.IsCovered(at);
    }

    /// <summary>
    /// What Enter does in a dialog: it presses the visible default button. A dialog without one is tapped, which closes those that say so.
    /// Null if there are several, or if something covers them.
    /// </summary>
    public static Action? DefaultAction(SceneObject dialog)
    {
        var buttons = dialog.GetAllInChildren<Button>(onlyActive: true);
        buttons.RemoveAll(static button => !button.IsDefault || !CanPress(button));
        var target = buttons.Count == 0 ? dialog : buttons[0].Object;
        return buttons.Count > 1 || dialog.World.Part<KeyFocus>().IsCovered(target) ? null : () => Tap(target);
    }

    internal static bool CanPress(Selectable control) => control.IsRunning && control.IsInteractable;

    internal static void Tap(SceneObject target)
    {
        var position = target.Rect is { } rect ? ScreenCenter(rect) : default;
        target.World.Part<PointerEvents>().Send(target, PointerEventKind.Click, new() { Position = position, PressPosition = position });
    }

    internal static Vector2 ScreenCenter(RectTransform rect)
    {
        var center = rect.ToWorldPoint(new Vector3(rect.Rect.Center, 0));
        return rect.Object.GetInParents<Canvas>()?.ToScreen(center) ?? center.AsVector2();
    }

    internal void Take(in InputEvent input)
    {
        var field = World.Part<PointerEvents>().Selected?.Get<TextField>();
        // Whatever has opened over the field since, such as a call, gets Enter instead.
        if (input.Key == Key.Enter && field is not null && IsCovered(field.Object)) field = null;
        field?.Take(input);
        if (input is not { Kind: InputEventKind.KeyDown, IsRepeat: false }) return;
        if (input.Key == Key.Escape) Top?.BackAction?.Invoke();
        // A box that Enter opens from a field waits for the next press.
        else if (input.Key == Key.Enter && field is null) Top?.EnterAction?.Invoke();
        else if (input.Key == Key.Tab && field is null && Top is { } top) SelectFirstField(top.Object);
    }

    void SelectFirstField(SceneObject form) =>
        form.GetAllInChildren<TextField>(onlyActive: true).Find(field => CanPress(field) && !IsCovered(field.Object))?.Select();

    /// <summary>
    /// Follows the draw order backwards: later siblings lie over earlier ones, and children over their parent. What lets pointers through,
    /// such as a loading screen that fades out, lets keys through too.
    /// </summary>
    static IKeyLayer? TopIn(SceneObject at, IKeyLayer? ignored)
    {
        if (at.Rect?.Group is { BlocksRaycasts: false }) return null;
        var children = at.Children;
        for (int i = children.Count - 1; i >= 0; i--)
        {
            var child = children[i];
            if (child.IsActive && child.Rect?.Canvas is not { OverrideSorting: true } && TopIn(child, ignored) is { } found) return found;
        }
        return LayerOn(at) is { } layer && layer != ignored ? layer : null;
    }

    /// <summary>The layer that the object belongs to.</summary>
    static IKeyLayer? LayerOf(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
            if (LayerOn(at) is { } layer) return layer;
        return null;
    }

    /// <summary>The last one on an object counts.</summary>
    static IKeyLayer? LayerOn(SceneObject at)
    {
        IKeyLayer? last = null;
        foreach (var component in at.ComponentSpan)
            if (component is IKeyLayer layer && component.IsRunning) last = layer;
        return last;
    }

    /// <summary>Whether another object lies over the control's centre, unless the control lets pointers through.</summary>
    internal bool IsCovered(SceneObject control)
    {
        if (control.Rect is not { } rect) return false;
        World.Part<PointerEvents>().UnderPoint(ScreenCenter(rect), _hits);
        for (int i = 0; i < _hits.Count; i++)
            if (_hits[i].IsDescendantOf(control)) return i > 0;
        return false;
    }
}
