using NetMsg.App;
using NetMsg.Wallpaper;

namespace Kelvarin.Game;

/// <summary>The wallpaper app: lists all wallpapers and puts the chosen one on the home page. The app's level unlocks them.</summary>
[WindowOf(AppType.Wallpaper, IsQuick = true)]
public partial class WallpaperManager : AppWindow
{
    static readonly WorldLocal<WallpaperManager?> _instance = new();

    [Stored] Label _title;
    [Stored] Button _backBtn;
    [Stored] ScrollView _scrollRect;
    [Stored] ToggleGroup _group;

    FreeUsedList<WallpaperItem> _freeList = null!;

    /// <summary>Null while the window doesn't exist.</summary>
    public static WallpaperManager? Instance => _instance.Value.Live();

    public WallpaperCfgs WallpaperCfg => Helper.getCfg<WallpaperCfgs>(this);
    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);

    protected override Button BackButton => _backBtn;

    public override void Initialize()
    {
        _instance.Value = this;
        _title.Text = StrCfgs.Wallpaper;
        _freeList = this.CreatePool<WallpaperItem>(item => item.Initialize(this, _group));
    }

    public override void OnRefresh(App app) => RefreshItems();

    /// <summary>Asks the server for this wallpaper. If it refuses, the list returns to the current one.</summary>
    public async void Activate(int id)
    {
        // Not scoped with While: the home page must change even if this window is gone by then.
        var result = await Player.Current.Wallpaper.ActiveWallpaperAsync(id);
        if (result == ChangeWallpaperResult.Success) HomePage.Instance?.ChangeWallpaper(id);
        if (result != ChangeWallpaperResult.Locked || IsDestroyed) return;
        FlyTip.Refuse(StrCfgs.Locked);
        RefreshItems();
    }

    void RefreshItems()
    {
        var player = Player.Current;
        int appLevel = player.AppSets.GetAppLevelByCfgId((int)AppType.Wallpaper);
        _freeList.Recycle();
        foreach (var wallpaper in WallpaperCfg.Table)
        {
            var state = !wallpaper.IsUnlockedAt(appLevel) ? WallpaperState.Lock
                : wallpaper.Id == player.Wallpaper.WallpaperId ? WallpaperState.Active
                : WallpaperState.Normal;
            _freeList.Alloc(_scrollRect.Content!.Object).Display(wallpaper.Id, state);
        }
    }
}
