using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// Every control and what it does, on pages that one can play with: <c>./play --gallery</c>. Whoever changes the toolkit looks here,
/// and the visits in tests/visits use it.
/// </summary>
static class GalleryScreen
{
    const float TabsTop = 156, PageTop = 276;

    /// <summary>Builds its content into an area of 1080 units below the tabs.</summary>
    delegate void Page(SceneObject area);

    static readonly (string Name, string Caption, Page Build)[] Pages =
    [
        ("controls", "控件", ControlsPage.Build),
        ("lists", "列表", ListsPage.Build),
        ("pages", "翻页", PagesPage.Build),
        ("layout", "布局", LayoutPage.Build),
        ("touch", "触摸", TouchPage.Build),
        ("motion", "动画", MotionPage.Build),
        ("extras", "更多", ExtrasPage.Build),
        ("boxes", "弹窗", BoxesPage.Build),
    ];

    public static void Show()
    {
        var canvas = new SceneObject("gallery");
        canvas.Add<Canvas>();
        canvas.Area("back", -4, -4, Screen.Width + 8, Screen.Height + 8, new Shape(0, Look.Night, Color.Parse("#1A2145")));
        canvas.Text("控件画廊", 0, 36, Screen.Width, 96, 60, alignment: Alignment.Center, bold: true, name: "title");

        var tabs = canvas.Area("tabs", 48, TabsTop, Screen.Width - 96, 92, new Shape(46, Look.Ink, Look.Ink));
        var line = tabs.Object.Add<HorizontalLayoutGroup>();
        (line.Padding, line.ChildForceExpandWidth, line.ChildForceExpandHeight) = (new(6), true, true);
        var group = tabs.Object.Add<ToggleGroup>();
        foreach (var (name, caption, build) in Pages)
        {
            var page = canvas.Box($"{name} page", 0, PageTop, Screen.Width, Screen.Height - PageTop);
            page.IsActive = false;
            var tab = tabs.Object.Area(name, 0, 0, 100, 80, new Shape(40, Color.White, Color.White)).Object.Add<Toggle>();
            tab.Get<Image>()!.Color = Color.Clear;
            var mark = tab.Object.Area("mark", 0, 0, 10, 10, new Shape(40, Look.Slate, Look.Slate));
            mark.RectTransform.Fill();
            mark.RaycastTarget = false;
            var text = tab.Object.Text(caption, 0, 0, 10, 10, 34, Look.Haze, Alignment.Center, bold: true);
            text.RectTransform.Fill();
            (tab.Transition, tab.Graphic, tab.Group) = (Transition.None, mark, group);
            tab.ValueChanged.Add(isOn =>
            {
                text.Color = isOn ? Look.Mist : Look.Haze;
                if (isOn && page.ChildCount == 0) build(page);
                page.IsActive = isOn;
            });
        }
        tabs.Object.Children[0].Get<Toggle>()!.IsOn = true;
    }
}
