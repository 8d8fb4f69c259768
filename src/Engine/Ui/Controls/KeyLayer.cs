using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Gives the back key and Enter to the dialog or screen on its object while that lies on top. Enter presses the visible default button.
/// </summary>
public sealed partial class KeyLayer : Component, IKeyLayer
{
    /// <summary>The back key presses the first of these that can be pressed. Without one it does nothing.</summary>
    [Stored] public Button[] Back { get; set; } = [];

    public Action? BackAction =>
        Array.Find(Back, static button => button.Live() is { } there && KeyFocus.CanPress(there)) is { } button
            ? () => KeyFocus.Tap(button.Object)
            : null;
}
