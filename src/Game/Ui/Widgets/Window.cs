namespace Kelvarin.Game;

/// <summary>A frame that is destroyed a minute after it is closed, so that reopening it soon is free.</summary>
public partial class Window : Frame, IIdleModifier
{
    public const float DefaultLifeTime = 60;

    readonly TimerValueRef _clearTimer = new();

    public virtual bool IsIdle => true;

    protected override void OnEnable()
    {
        base.OnEnable();
        _clearTimer.Stop();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (!IsInFrameStack) this.AddTimer(DefaultLifeTime, Object.Destroy, valueRef: _clearTimer);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _clearTimer.Stop();
    }
}

/// <summary>A window that holds its template's assets; assets that its children load later belong to the root above it.</summary>
public partial class AssetRootWindow : Window, IAssetRoot
{
    public virtual HashSet<string>? Requires { get; set; }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        AssetManager.Release(this);
    }
}

/// <summary>A window whose assets live as long as the scene.</summary>
public partial class AssetRepeaterWindow : Window
{
    public override IAssetRoot AssetRoot => AssetManager.Anchor;
}

/// <summary>A component, not a widget, whose assets live as long as the scene.</summary>
public partial class AssetRepeaterWidget : Component, IAssetNode
{
    public IAssetRoot AssetRoot => AssetManager.Anchor;
}
