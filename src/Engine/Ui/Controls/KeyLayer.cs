using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Gives the back key and Enter to the dialog or screen on its object while that lies on top. Enter presses the visible default button.
/// </summary>
public sealed partial class KeyLayer : Component, IKeyLayer
{
    /// <summary>The back key presses the first of these that can be pressed. Without one it does nothing.</summary>
    [Stored] public Selectable[] Back { get; set; } = [];

    /// <summary>The back key hides this object instead: a form, which keeps what was typed when its cancel button would drop it.</summary>
    [Stored] public SceneObject? Hides { get; set; }

    public Action? BackAction
    {
        get
        {
            if (Hides.Live() is { } form) return () => form.IsActive = false;
            var control = Array.Find(Back, static control => control.Live() is { } there && KeyFocus.CanPress(there));
            return control is null ? null : () => KeyFocus.Tap(control.Object);
        }
    }
}
