namespace Kelvarin.Game;

/// <summary>
/// The base of the phone app's call screens. While one is open, other players find this one busy, and the music rests. A call ends when its
/// screen closes or another one covers it, so a covered screen closes instead of coming back.
/// </summary>
public abstract partial class CallFrame : Frame, IIdleModifier
{
    public bool IsIdle => false;

    protected PhoneCfg PhoneCfg => Helper.getCfg<PhoneCfg>(AssetRoot);

    public override void OnResume() => Close();

    protected void Close() => FrameStack.Close(this);

    protected override void OnEnable()
    {
        // First, so that the screen before it doesn't start the music when it closes.
        AudioManager.HoldMusic(this);
        // What has opened since the player dialled stays on top, such as the notice of a lost connection.
        if (FrameStack.Top is not CallFrame) PhoneManager.Instance?.RaiseCall();
        base.OnEnable();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        this.BeginRefresh();
        AudioManager.ReleaseMusic(this);
    }
}

/// <summary>The base of the two conversation screens: a clock that runs during the call and turns red at its end.</summary>
public abstract partial class ConversationFrame : CallFrame
{
    [Stored] public DialogScrollRect Scroll;
    [Stored] Color _endColor = new(1, 0, 0, 1);

    protected abstract Label Clock { get; }

    protected override void OnEnable()
    {
        base.OnEnable();
        Clock.Color = Color.White;
        Run(CallClock.Run(Clock));
    }

    protected void StopClock()
    {
        StopRoutines();
        (Clock.Color, Clock.Text) = (_endColor, Helper.getCfg<StringCfg>(AssetRoot).Stop);
    }
}
