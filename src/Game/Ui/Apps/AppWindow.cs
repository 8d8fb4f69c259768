using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>Says which app a window belongs to. That is all it takes for the app to open.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class WindowOfAttribute(AppType type) : Attribute
{
    public AppType Type => type;

    /// <summary>The window builds fast enough to need no loading indicator.</summary>
    public bool IsQuick { get; init; }
}

/// <summary>
/// An app's window, marked with <see cref="WindowOfAttribute"/>. Its template has the class's name and is stored inactive, because the
/// window appears only after its data has loaded.
/// </summary>
public abstract partial class AppWindow : AssetRootWindow, IContentValidator
{
    /// <summary>How far below its place an opening window starts, and the seconds that it takes to rise.</summary>
    const float RiseHeight = 60, RiseTime = 0.2f;

    public override IAssetRoot AssetRoot => this;

    public AppType AppType => WindowManager.TypeOf(GetType());

    /// <summary>The button that closes the app, as the back key does. While it is disabled, the key does nothing either.</summary>
    protected abstract Button? BackButton { get; }

    public override Action? BackAction => BackButton is { IsInteractable: false } ? null : base.BackAction;

    /// <summary>The colour of the system bar while the app is on top. It continues the title bar.</summary>
    protected virtual Color BarColor => Helper.getCfg<HomePageCfg>(this).FixedLayerColor;

    /// <summary>Called once, while the window is still hidden: every component in it has had <c>OnCreate</c>, none is awake.</summary>
    public virtual void Initialize() { }

    /// <summary>Loads the app's data from the server. The window appears when this completes.</summary>
    public virtual async CoroutineTask CheckSynchronized(App app) { }

    /// <summary>Fills the window. Called each time the app opens, right after the window has become visible.</summary>
    public virtual void OnRefresh(App app) { }

    public async void Show(App app)
    {
        await CheckSynchronized(app).While(this.BeginRefresh());
        Show();
        // The window of a scene has no picture.
        if (Object.Rect is { } window) Run(Rise(window));
        OnRefresh(app);
    }

    /// <summary>Begins with the second frame. Building a window takes so long that the motion would be over after the first.</summary>
    static IEnumerator<Wait> Rise(RectTransform window)
    {
        window.AnchoredPosition = new(0, -RiseHeight);
        yield return Wait.Frame;
        window.MoveYTo(0, RiseTime).Ease(Ease.OutQuad);
    }

    protected override void OnCreate() => BackButton?.Clicked.Add(FrameStack.Backrack);

    protected override void OnEnable()
    {
        base.OnEnable();
        CanvasHelper.SetFixedLayerColor(BarColor);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (Object.Rect is not { } window) return;
        // It may have been hidden while it rose.
        window.KillTweens();
        window.AnchoredPosition = default;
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
