using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>Says which app a window belongs to. That is all it takes for the app to open.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class WindowOfAttribute(AppType type) : Attribute
{
    public AppType Type => type;

    /// <summary>Built so quickly that no sign has to be shown meanwhile.</summary>
    public bool IsQuick { get; init; }
}

/// <summary>
/// The window of an app, marked with <see cref="WindowOfAttribute"/>. Its template has the name of the class and is stored inactive: the
/// window is seen only when its data are there.
/// </summary>
public abstract partial class AppWindow : AssetRootWindow, IContentValidator
{
    public override IAssetRoot AssetRoot => this;

    public AppType AppType => WindowManager.TypeOf(GetType());

    /// <summary>Once, right after it was built; it isn't awake yet.</summary>
    public virtual void Initialize() { }

    /// <summary>Brings the app's data up to date. The window is seen when it is done.</summary>
    public virtual async CoroutineTask CheckSynchronized(App app) { }

    /// <summary>Fills the window, each time after it was shown.</summary>
    public virtual void OnRefresh(App app) { }

    public async void Show(App app)
    {
        await CheckSynchronized(app);
        // A scene switch may have ended it meanwhile.
        if (IsDestroyed) return;
        Show();
        OnRefresh(app);
    }

    public virtual IEnumerable<string> Validate()
    {
        if (Object.IsActive) yield return "an app's window waits for its data: write active=\"no\" on its template";
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        WindowManager.Clear(this);
    }
}
