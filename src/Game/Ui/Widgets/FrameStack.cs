namespace Kelvarin.Game;

/// <summary>The back stack. The back key and every close button pop the top frame; the bottom one always stays.</summary>
public static class FrameStack
{
    static readonly WorldLocal<Stack<Frame>> _frames = new(() => []);

    /// <summary>
    /// Whether the topmost thing on the screen ignores the back key, such as a message box or an animation. A guide ignores the key too,
    /// but the back button that it points at closes its window.
    /// </summary>
    public static bool BlocBackrack => World.Current.Part<KeyFocus>().Top is { BackAction: null } and not GuideManager;

    /// <summary>Whether something lies over the top frame, such as a message box, a popup or a guide.</summary>
    public static bool IsCovered => !IsStackFrame(World.Current.Part<KeyFocus>().Top);

    /// <summary>
    /// Whether a question that comes unasked may be shown: over the top frame lies nothing but a notice, whose place it takes.
    /// </summary>
    public static bool AllowsQuestion => IsStackFrame(World.Current.Part<KeyFocus>().TopWithout(SimpleMsgBox.Notice));

    /// <summary>The top frame, or null.</summary>
    public static Frame? Top => _frames.Value.TryPeek(out var top) ? top.Live() : null;

    static bool IsStackFrame(IKeyLayer? top) => top is null or Frame { PushToStack: true };

    internal static void PushFrame(Frame frame)
    {
        if (Top == frame) return;
        Top?.OnPause();
        _frames.Value.Push(frame);
        frame.IsInFrameStack = true;
    }

    /// <summary>Closes the top frame, unless <see cref="BlocBackrack"/>.</summary>
    public static void Backrack()
    {
        if (!BlocBackrack) CloseTop();
    }

    /// <summary>Closes this many frames at once. Only the one under them is resumed.</summary>
    public static void Backrack(int frames)
    {
        if (!BlocBackrack) CloseTop(frames);
    }

    /// <summary>For a frame that closes itself: also under a message box, but does nothing unless the frame is on top.</summary>
    public static void Close(Frame frame)
    {
        if (Top == frame) CloseTop();
    }

    static void CloseTop(int frames = 1)
    {
        // The back button may be shared with the next frame, which a double click would close too.
        World.Current.Part<PointerEvents>().EndClick();
        Frame? next = null;
        for (; frames > 0; frames--) next = Pop() ?? next;
        // Closing may have opened another one.
        if (next is not null && next == Top) next.OnResume();
    }

    /// <summary>Closes the top frame and returns the one under it, which isn't resumed; null if there is only one.</summary>
    static Frame? Pop()
    {
        DropGone();
        if (!_frames.Value.TryPeek(out var closing)) return null;
        if (_frames.Value.Count == 1)
        {
            closing.OnBackrack();
            return null;
        }
        _frames.Value.Pop();
        DropGone();
        var next = Top;
        // A frame that was shown again while lower in the stack is in it twice.
        closing.IsInFrameStack = _frames.Value.Contains(closing);
        closing.OnBackrack();
        return next;
    }

    /// <summary>Called before a scene is unloaded.</summary>
    public static void Clear() => _frames.Value.Clear();

    static void DropGone()
    {
        while (_frames.Value.TryPeek(out var top) && top.IsDestroyed) _frames.Value.Pop();
    }
}

/// <summary>A stack of widgets inside one screen: the top one is shown and the others are hidden.</summary>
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
        while (_stack.TryPeek(out var gone) && gone.IsDestroyed) _stack.Pop();
        if (_stack.TryPeek(out var next)) next.Show();
    }

    public void Clear() => _stack.Clear();
}
