namespace Kelvarin.Game;

/// <summary>
/// Makes the back key press the button on this object while it is visible, instead of closing the top frame. If several are visible,
/// the one that appeared last is pressed. On an object without a button it makes the key do nothing.
/// </summary>
public sealed partial class BackKeyButton : Component
{
    static readonly WorldLocal<List<BackKeyButton>> _visible = new(() => []);

    /// <summary>Handles one press of the back key.</summary>
    public static void PressBackKey()
    {
        if (FrameStack.BlocBackrack) return;
        if (_visible.Value.Count == 0) FrameStack.Backrack();
        else if (_visible.Value[^1].Get<Button>() is { IsInteractable: true } button) button.Clicked.Invoke();
    }

    protected override void OnEnable() => _visible.Value.Add(this);
    protected override void OnDisable() => _visible.Value.Remove(this);
}
