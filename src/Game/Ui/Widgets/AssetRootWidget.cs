namespace Kelvarin.Game;

/// <summary>
/// A popup or overlay. It owns the assets it loads, isn't on the back stack, and is destroyed a minute after it is hidden.
/// </summary>
public partial class AssetRootWidget : Component, IAssetRoot
{
    readonly TimerValueRef _clearTimer = new();

    public virtual HashSet<string>? Requires { get; set; }
    public virtual IAssetRoot AssetRoot => this;

    public virtual bool AutoRecycle => true;

    /// <summary>Seconds from being hidden to being destroyed.</summary>
    public virtual float LiveDuration => 60;

    public virtual void Show()
    {
        Object.IsActive = true;
        if (this is IIdleModifier idle) Player.PushIdle(idle.IsIdle);
    }

    public virtual void Hide()
    {
        Object.IsActive = false;
        if (this is IIdleModifier) Player.PopIdle();
    }

    protected override void OnEnable() => _clearTimer.Stop();

    protected override void OnDisable()
    {
        if (AutoRecycle) this.AddTimer(LiveDuration, Object.Destroy, valueRef: _clearTimer);
    }

    protected override void OnDestroy()
    {
        AssetManager.Release(this);
        _clearTimer.Stop();
    }
}
