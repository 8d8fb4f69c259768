namespace Kelvarin.Game;

/// <summary>
/// Blocks input while the game waits for a reply, except for a press that has already begun. After 30 seconds without a reply, the
/// connection counts as lost.
/// </summary>
public partial class WaitSync : AssetRootWidget
{
    const float _waitTime = 30;

    /// <summary>Input is blocked immediately, but the overlay appears only after this delay, so that quick replies don't flicker.</summary>
    const float _unseenTime = 0.4f, _fadeTime = 0.15f;

    IPackable? _packable;
    double _timeStamp;

    public static WaitSync Instance => CanvasHelper.Popup<WaitSync>();

    /// <summary>Hides the overlay if it exists; it may have been destroyed with its scene.</summary>
    public static void HideIfShown() => CanvasHelper.Existing<WaitSync>()?.Hide();

    public void Show(IPackable packable)
    {
        _packable = packable;
        Show();
    }

    public override void Show()
    {
        if (!Object.IsActiveInTree) FadeInLate(Object);
        base.Show();
        Object.MoveToFront();
        _timeStamp = World.Clock.Time;
        Block();
    }

    /// <summary>Pages also load by themselves, and the button that is being pressed meanwhile must get its click.</summary>
    void Block() => Object.Require<CanvasGroup>().BlocksRaycasts = !World.Input.IsPointerHeld;

    internal static void FadeInLate(SceneObject overlay)
    {
        var look = overlay.Require<CanvasGroup>();
        look.KillTweens();
        look.Alpha = 0;
        look.FadeTo(1, _fadeTime).Delay(_unseenTime);
    }

    protected override void OnFrame()
    {
        Block();
        if (World.Clock.Time - _timeStamp < _waitTime) return;
        Log.Error(string.Format("服务器未响应消息:{0}", _packable));
        Hide();
        Gate.OnLost();
    }
}

/// <summary>A busy indicator for overlapping jobs; visible while more have started than ended.</summary>
public partial class HttpAsync : AssetRootWidget
{
    int _showCount;

    public static HttpAsync Instance => CanvasHelper.Popup<HttpAsync>();

    public void Initialize() => _showCount = 0;

    /// <param name="isShow">Whether a job starts or ends. Each start needs its end on the same overlay.</param>
    public void Show(bool isShow)
    {
        _showCount += isShow ? 1 : -1;
        bool isBusy = _showCount > 0;
        if (isBusy && !Object.IsActive) WaitSync.FadeInLate(Object);
        Object.IsActive = isBusy;
    }
}

/// <summary>The indicator shown while an app's window is first built.</summary>
public partial class LoadingStatic : AssetRootWidget;
