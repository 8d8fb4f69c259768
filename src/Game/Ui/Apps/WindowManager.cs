using System.Reflection;
using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// Opens apps. Each has one window, built on first use and rebuilt if it was destroyed, as those are that were closed the longest ago.
/// </summary>
public static class WindowManager
{
    /// <summary>How many closed windows wait for the next time. All together would take 200 MB.</summary>
    public const int MaxClosed = 1;

    /// <summary>Found on another thread, because loading all classes takes longer than building a window.</summary>
    static readonly Task<Dictionary<AppType, (Type Class, bool IsQuick)>> _classes = Task.Run(Find);
    static readonly WorldLocal<Dictionary<AppType, AppWindow>> _windows = new(() => []);

    /// <summary>Starts to look for the apps' windows, so that the first app opens as fast as the others.</summary>
    public static void Prepare() => _ = _classes;

    static Dictionary<AppType, (Type, bool)> Find()
    {
        var found = new Dictionary<AppType, (Type, bool)>();
        foreach (var type in typeof(AppWindow).Assembly.GetTypes())
            if (type.GetCustomAttribute<WindowOfAttribute>() is { } mark) found.Add(mark.Type, (type, mark.IsQuick || IsScene(type)));
        return found;
    }

    static bool IsScene(Type type) => type.IsSubclassOf(typeof(SceneWindow));

    internal static AppType TypeOf(Type window) => window.GetCustomAttribute<WindowOfAttribute>()?.Type ?? AppType.Invalid;

    /// <summary>
    /// Opens the app; its window appears once its data has loaded. Returns null, and tells the player, if the app can't be opened.
    /// </summary>
    public static Window? Show(App app)
    {
        if (WindowOf((AppType)app.CfgId) is not { } window) return null;
        Player.Instance?.AppSets.NoticeEnterApp(app.CfgId);
        window.Object.MoveToFront();
        window.Show(app);
        return window;
    }

    public static Window? Show(AppType type) => Show(new App(0, (int)type, null));

    /// <summary>Opens the app, showing a loading indicator while its window is first built.</summary>
    public static async Task<Window?> UnSilentShow(App app)
    {
        var type = (AppType)app.CfgId;
        if (Live(type) is not null || !_classes.Result.TryGetValue(type, out var known) || known.IsQuick) return Show(app);
        var loading = CanvasHelper.AddPopup<LoadingStatic>();
        try
        {
            // Let the indicator be drawn before the work starts.
            await AwaiterHelper.Yield;
            await AwaiterHelper.Yield;
            return Show(app);
        }
        finally
        {
            if (!loading.IsDestroyed) loading.Object.Destroy();
        }
    }

    internal static void Clear(AppWindow window)
    {
        if (_windows.Value.GetValueOrDefault(window.AppType) == window) _windows.Value.Remove(window.AppType);
    }

    static AppWindow? Live(AppType type) => _windows.Value.GetValueOrDefault(type).Live();

    static AppWindow? WindowOf(AppType type)
    {
        if (Live(type) is { } there) return there;
        if (!_classes.Result.TryGetValue(type, out var known)) return Refuse(type, "打不开");
        try
        {
            var window = IsScene(known.Class) ? Empty(known.Class) : (AppWindow)AssetManager.RequireAssetRoot(known.Class);
            window.Object.SetParent(CanvasHelper.WindowsLayer);
            window.Initialize();
            DestroyOldest();
            return _windows.Value[type] = window;
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The window of {type}");
            return Refuse(type, BuiltInAssets.RepairAfter(e) ? "打不开了，重新打开游戏就会修好" : "没能打开，再试一次吧");
        }
    }

    /// <summary>Opening a window moves it to the front, so the oldest ones come first.</summary>
    static void DestroyOldest()
    {
        List<AppWindow> closed = [.. from child in CanvasHelper.WindowsLayer.Children
            let window = child.Get<AppWindow>()
            where window is { IsVisible: false, IsInFrameStack: false } && _windows.Value.ContainsValue(window)
            select window];
        foreach (var window in closed.SkipLast(MaxClosed)) window.Object.Destroy();
    }

    static AppWindow Empty(Type type) =>
        (AppWindow)new SceneObject(type.Name, CanvasHelper.WindowsLayer, active: false).Add((Component)Activator.CreateInstance(type)!);

    static AppWindow? Refuse(AppType type, string reason)
    {
        FlyTip.Refuse($"「{Helper.getCfg<AppCfgs>(null)[(int)type]?.Name}」{reason}");
        return null;
    }
}
