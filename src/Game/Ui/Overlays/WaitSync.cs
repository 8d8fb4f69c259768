namespace Kelvarin.Game;

/// <summary>
/// Locks the screen while the game waits for the answer to a request. A server that says nothing for 30 seconds counts as lost.
/// </summary>
public partial class WaitSync : AssetRootWidget
{
    const float _waitTime = 30;

    /// <summary>It locks at once, but an answer that comes sooner leaves the picture alone.</summary>
    const float _unseenTime = 0.4f, _fadeTime = 0.15f;

    static WaitSync? _waitSync;

    IPackable? _packable;
    double _timeStamp;

    public static WaitSync Instance => CanvasHelper.Popup(ref _waitSync);

    /// <summary>Hides the overlay if there is one; it may have gone with its scene.</summary>
    public static void HideIfShown() => _waitSync.Live()?.Hide();

    public void Show(IPackable packable)
    {
        _packable = packable;
        Show();
    }

    public override void Show()
    {
        if (!Object.IsActiveInTree)
        {
            var look = Object.Require<CanvasGroup>();
            look.KillTweens();
            look.Alpha = 0;
            look.FadeTo(1, _fadeTime).Delay(_unseenTime);
        }
        base.Show();
        Object.MoveToFront();
        _timeStamp = World.Clock.Time;
    }

    protected override void OnFrame()
    {
        if (World.Clock.Time - _timeStamp < _waitTime) return;
        Log.Error(string.Format("服务器未响应消息:{0}", _packable));
        Hide();
        Gate.OnLost();
    }
}

/// <summary>The busy sign for work that may overlap: shown while more have begun than ended.</summary>
public partial class HttpAsync : AssetRootWidget
{
    static HttpAsync? _httpAsync;

    int _showCount;

    public static HttpAsync Instance => CanvasHelper.Popup(ref _httpAsync);

    public void Initialize() => _showCount = 0;

    public void Show(bool isShow)
    {
        _showCount += isShow ? 1 : -1;
        Object.IsActive = _showCount > 0;
    }
}

/// <summary>Seen while an app's window is built for the first time.</summary>
public partial class LoadingStatic : AssetRootWidget;
