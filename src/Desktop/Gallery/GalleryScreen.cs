/*
 * Finds the gallery's pages by reflection, makes a tab for each and shows the page of the selected
 * one. Show starts it all; AddTabs puts the toggles into one group and turns on the first, whose
 * callback opens its page. A page is built on its first visit and then only hidden and shown,
 * except that a page with a GalleryStage is destroyed when left and built again on return. Pages
 * that need assets share one attempt to open them.
 */
using System.Reflection;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// Every control and engine component on pages to play with: <c>./play --gallery</c>. A page is a class with
/// <see cref="GalleryPageAttribute"/>; the visits in tests/visits play them.
/// </summary>
sealed class GalleryScreen
{
    public const float PageTop = 276;

    const float Margin = 24, TabHeight = 76, Padding = 6;
    const int MinColumns = 8, MaxRows = 3;

    readonly SceneObject _canvas = new("gallery");
    readonly Image _back;

    /// <summary>Null until a page needs the game's assets.</summary>
    bool? _hasContent;

    GalleryScreen()
    {
        _canvas.Add<Canvas>();
        _back = _canvas.Area("back", -4, -4, Screen.Width + 8, Screen.Height + 8, new Shape(0, Look.Night, Color.Parse("#1A2145")));
        _canvas.Box("header", 0, 0, Screen.Width, PageTop).Add<Image>().Color = Look.Night;
    }

    /// <summary>
    /// Each marked class must have a public static Build that takes a SceneObject. A missing or
    /// different one throws here, before any tab appears.
    /// </summary>
    static IEnumerable<(GalleryPageAttribute Page, Action<SceneObject> Build)> Pages =>
        from type in typeof(GalleryScreen).Assembly.GetTypes()
        let page = type.GetCustomAttribute<GalleryPageAttribute>()
        where page is not null
        orderby page.Order, page.Name
        select (page, type.GetMethod("Build")!.CreateDelegate<Action<SceneObject>>());

    /// <summary>
    /// The screen is stored nowhere; the callbacks of its tabs keep it alive.
    /// </summary>
    public static void Show() => new GalleryScreen().AddTabs([.. Pages]);

    /// <summary>All tabs are always in view: they wrap into three rows, and then become narrower.</summary>
    void AddTabs((GalleryPageAttribute Page, Action<SceneObject> Build)[] pages)
    {
        // The divisions round up. With 11 pages there are 8 columns and (11 + 7) / 8 = 2 rows;
        // with 25 pages, 27 / 3 = 9 columns and 3 rows. Three rows are 3 * 76 + 12 = 240 high,
        // which fits into the 276 above the pages.
        int columns = Math.Max(MinColumns, (pages.Length + MaxRows - 1) / MaxRows), rows = (pages.Length + columns - 1) / columns;
        float width = Screen.Width - 2 * Margin, height = rows * TabHeight + 2 * Padding, tabWidth = (width - 2 * Padding) / columns;
        var tabs = _canvas.Area("tabs", Margin, (PageTop - height) / 2, width, height, new Shape(44, Look.Ink, Look.Ink)).Object;
        var group = tabs.Add<ToggleGroup>();
        for (int i = 0; i < pages.Length; i++)
        {
            var (page, build) = pages[i];
            var box = tabs.Box(page.Name, Padding + i % columns * tabWidth, Padding + i / columns * TabHeight, tabWidth, TabHeight);
            box.Add<Image>().Color = Color.Clear;
            var mark = box.Area("mark", 0, 0, tabWidth, TabHeight, new Shape(TabHeight / 2, Look.Slate, Look.Slate));
            mark.RaycastTarget = false;
            var text = box.Text(page.Caption, 0, 0, tabWidth, TabHeight, 32, Look.Haze, Alignment.Center, bold: true);
            var tab = box.Add<Toggle>();
            (tab.Transition, tab.Graphic, tab.Group) = (Transition.None, mark, group);
            // Declared inside the loop, so each tab's callback remembers its own page.
            SceneObject? area = null;
            tab.ValueChanged.Add(isOn =>
            {
                text.Color = isOn ? Look.Mist : Look.Haze;
                // Live gives null for a page that was never built or has been destroyed, and both
                // cases lead to Build. When a tab goes off, a stage page is destroyed and any
                // other is only hidden.
                if (isOn) area = Open(area.Live() ?? Build(page, build));
                else if (area?.Get<GalleryStage>() is not null) area.Destroy();
                else area?.IsActive = false;
            });
        }
        // Must follow the loop body's ValueChanged.Add, as it is this change that opens the first
        // page. It needs at least one page.
        tabs.Children[0].Get<Toggle>()!.IsOn = true;
    }

    SceneObject Open(SceneObject area)
    {
        area.IsActive = true;
        // The backdrop fills the screen and would hide what a stage's camera draws, so it is shown
        // only for pages without a stage.
        _back.Object.IsActive = area.Get<GalleryStage>() is null;
        return area;
    }

    SceneObject Build(GalleryPageAttribute page, Action<SceneObject> build)
    {
        var area = _canvas.Box($"{page.Name} page", 0, PageTop, Screen.Width, Screen.Height - PageTop);
        // The assets are opened when the first page asks for them. The result is kept even if it
        // is false, so later pages show the notice without another attempt.
        if (!page.NeedsContent || (_hasContent ??= OpenContent())) build(area);
        else area.Text("这一页要用游戏的素材，请先运行 ./play", 48, 12, 984, 60, 36, Look.Haze, Alignment.Center);
        return area;
    }

    /// <summary>Starts the game's own services and opens its assets.</summary>
    static bool OpenContent()
    {
        // The checks run from left to right, so the game's services start only if the assets are
        // there.
        if (!Directory.Exists(AssetsDescription.BuiltInPath) || !BuiltInAssets.IsShipped || !Logic.Initialize()) return false;
        if (!BuiltInAssets.IsInstalled)
        {
            // The database is closed while the assets are installed, and InitDatabase below opens
            // it for both cases.
            AssetManager.CloseDatabase();
            BuiltInAssets.Install(_ => { });
        }
        AssetManager.InitDatabase();
        return true;
    }
}
