namespace Kelvarin.Game;

/// <summary>A reply in a call with a story character.</summary>
public sealed partial class ChooseButton : Component
{
    (string Text, int NextId) _branch;

    /// <summary>A tap completes the awaiter with this button's reply. Nothing happens while nobody awaits it.</summary>
    public void Initialize(ActionAwaiter<(string Text, int NextId)> awaiter) => Get<Button>()!.Clicked.Add(() => awaiter.Invoke(_branch));

    public void Refresh(string text, int nextId)
    {
        _branch = (text, nextId);
        Get<Button>()!.SetText(text);
    }
}
