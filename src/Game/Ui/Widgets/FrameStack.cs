namespace Kelvarin.Game;

/// <summary>
/// The screens on top of each other. The back key and every close button take the top one away; the lowest stays.
/// </summary>
public static class FrameStack
{
    static readonly Stack<Frame> _frames = [];

    /// <summary>
    /// While it is set the back key does nothing: a box or an animation wants to be seen to its end. One flag for all, no counter.
    /// </summary>
    public static bool BlocBackrack { get; set; }

    /// <summary>The screen that the player sees.</summary>
    public static Frame? Top => _frames.TryPeek(out var top) ? top.Live() : null;

    internal static void PushFrame(Frame frame)
    {
        if (Top == frame) return;
        Top?.OnPause();
        _frames.Push(frame);
        frame.IsInFrameStack = true;
    }

    public static void Backrack()
    {
        if (BlocBackrack) return;
        DropGone();
        if (!_frames.TryPeek(out var closing)) return;
        if (_frames.Count == 1)
        {
            closing.OnBackrack();
            return;
        }
        _frames.Pop();
        DropGone();
        var next = Top;
        // A frame that was shown again from below stands in the stack twice.
        closing.IsInFrameStack = _frames.Contains(closing);
        closing.OnBackrack();
        // Closing may have opened another one.
        if (next is not null && next == Top) next.OnResume();
    }

    /// <summary>Before a scene goes. Whatever blocked the back key goes with it.</summary>
    public static void Clear()
    {
        _frames.Clear();
        BlocBackrack = false;
    }

    static void DropGone()
    {
        while (_frames.TryPeek(out var top) && top.IsDestroyed) _frames.Pop();
    }
}

/// <summary>The same inside one screen: the top widget is shown, the others are hidden.</summary>
public sealed class WidgetStack
{
    readonly Stack<Widget> _stack = [];

    public void Push(Widget widget)
    {
        if (_stack.TryPeek(out var top)) top.Live()?.Hide();
        widget.Show();
        _stack.Push(widget);
    }

    public void Pop()
    {
        if (!_stack.TryPop(out var top)) return;
        top.Live()?.Hide();
        if (_stack.TryPeek(out var next)) next.Live()?.Show();
    }

    public void Clear() => _stack.Clear();
}
