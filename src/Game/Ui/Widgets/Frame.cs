namespace Kelvarin.Game;

/// <summary>Tells whether the player counts as idle while this screen is open.</summary>
public interface IIdleModifier
{
    bool IsIdle { get; }
}

/// <summary>A screen on the stack of the back key: showing it hides the one before, closing it brings that one back.</summary>
public partial class Frame : Widget
{
    /// <summary>Written by the stack only.</summary>
    public bool IsInFrameStack { get; internal set; }

    /// <summary>One that says no stays off the stack and blocks the back key while it is seen.</summary>
    public virtual bool PushToStack => true;

    protected override void OnEnable()
    {
        if (PushToStack) FrameStack.PushFrame(this);
        else FrameStack.BlocBackrack = true;
        if (this is IIdleModifier idle) Player.PushIdle(idle.IsIdle);
    }

    /// <summary>Hidden is not closed: it stays on the stack.</summary>
    protected override void OnDisable()
    {
        if (!PushToStack) FrameStack.BlocBackrack = false;
        if (this is IIdleModifier) Player.PopIdle();
    }

    /// <summary>It is closed, or asked to be while it is the only one.</summary>
    public virtual void OnBackrack() => Hide();

    /// <summary>Another frame lies over it now.</summary>
    public virtual void OnPause() => Hide();

    /// <summary>It is the top one again.</summary>
    public virtual void OnResume() => Show();
}
