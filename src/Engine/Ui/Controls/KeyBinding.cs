using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Presses the control on its object for as long as a key is held, as a finger would, and shows the key for a few seconds when it appears.
/// A control that is locked or covered takes no keys, and none does while text is typed.
/// </summary>
public sealed partial class KeyBinding : Component
{
    readonly PointerEvent _event = new();
    readonly List<SceneObject> _hits = [];
    bool _isPressed;

    [Stored] public Key Key;
    [Stored] public Key AlternateKey;
    [Stored] public bool ShowsHint = true;

    /// <summary>The key cap appears below the control, where the space above is taken.</summary>
    [Stored] public bool HintsBelow;

    /// <summary>Whether a control may react to keys now: it isn't locked, no text is typed, and nothing lies over its centre.</summary>
    public static bool IsReachable(SceneObject control, List<SceneObject> scratch)
    {
        if (control.World.Input.TextEntry is not null || !CanvasGroup.Allows(control)) return false;
        if (control.Rect is not { } rect) return true;
        control.World.Part<PointerEvents>().UnderPoint(ScreenCenter(rect), scratch);
        // Whatever lies on top covers the control, unless it belongs to it or the control lets pointers through.
        for (int i = 0; i < scratch.Count; i++)
            if (scratch[i].IsDescendantOf(control)) return i == 0;
        return true;
    }

    protected override void OnFirstFrame()
    {
        if (ShowsHint && Key != Key.None) KeyHint.Show(Object, KeyHint.NameOf(Key), HintsBelow);
    }

    protected override void OnFrame()
    {
        var input = World.Input;
        if (!_isPressed && (input.WasPressed(Key) || input.WasPressed(AlternateKey)) && IsReachable(Object, _hits)) Press();
        if (_isPressed && !input.IsHeld(Key) && !input.IsHeld(AlternateKey)) Release();
    }

    protected override void OnDisable()
    {
        if (_isPressed) Release();
    }

    /// <summary>The click comes with the press, as players expect of a key.</summary>
    void Press()
    {
        _isPressed = true;
        _event.Pressed = Object;
        if (Object.Rect is { } rect) _event.Position = _event.PressPosition = ScreenCenter(rect);
        Send(PointerEventKind.Down);
        if (_isPressed) Send(PointerEventKind.Click);
    }

    void Release()
    {
        _isPressed = false;
        Send(PointerEventKind.Up);
    }

    void Send(PointerEventKind kind) => World.Part<PointerEvents>().Send(Object, kind, _event);

    internal static Vector2 ScreenCenter(RectTransform rect)
    {
        var center = rect.ToWorldPoint(new Vector3(rect.Rect.Center, 0));
        return rect.Object.GetInParents<Canvas>()?.ToScreen(center) ?? center.AsVector2();
    }
}
