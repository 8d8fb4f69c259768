namespace Kelvarin.Game;

/// <summary>Tells whether the player counts as idle while this screen is open.</summary>
public interface IIdleModifier
{
    bool IsIdle { get; }
}

/// <summary>A screen on the back stack: showing it hides the previous one, and closing it brings that one back.</summary>
public partial class Frame : Widget, IKeyLayer
{
    /// <summary>Set only by <see cref="FrameStack"/>.</summary>
    public bool IsInFrameStack { get; internal set; }

    /// <summary>If false, the frame stays off the stack, ignores the back key, and Enter answers it like a dialog.</summary>
    public virtual bool PushToStack => true;

    public virtual Action? BackAction => PushToStack ? FrameStack.Backrack : null;
    public virtual Action? EnterAction => PushToStack ? null : KeyFocus.DefaultAction(Object);

    protected override void OnEnable()
    {
        if (PushToStack) FrameStack.PushFrame(this);
        if (this is IIdleModifier idle) Player.PushIdle(idle.IsIdle);
    }

    /// <summary>A hidden frame isn't closed: it stays on the stack.</summary>
    protected override void OnDisable()
    {
        if (this is IIdleModifier) Player.PopIdle();
    }

    /// <summary>Called when the frame is closed, or is asked to close while it is the only one.</summary>
    public virtual void OnBackrack() => Hide();

    /// <summary>Called when another frame covers it.</summary>
    public virtual void OnPause() => Hide();

    /// <summary>Called when it is the top frame again.</summary>
    public virtual void OnResume() => Show();
}
