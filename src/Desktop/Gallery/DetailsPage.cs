/*
 * Sets variants of layout settings side by side or behind a control, so that their effect can be
 * judged by eye. Build stacks four panels and two text fields; each panel has its own builder, and
 * the builders share no state. They cover glyph alignment, a row that reflows around a scaled
 * block, a text view with a scroll bar that comes and goes, and a ruler that can snap to pixels.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Small settings that one sees only side by side: how texts, lines, scaled rows and scroll bars find their place.</summary>
[GalleryPage("details", "细节", Order = 8)]
static class DetailsPage
{
    public static void Build(SceneObject page)
    {
        BuildBadges(page.Area("badges", 48, 20, 984, 300, Parts.Panel).Object);
        BuildRow(page.Area("row", 48, 350, 984, 340, Parts.Panel).Object);
        BuildNote(page.Area("note", 48, 720, 984, 400, Parts.Panel).Object);
        BuildLines(page.Area("lines", 48, 1150, 984, 190, Parts.Panel).Object);
        page.Field("person", "名字，只收文字", 48, 1370, 984).ContentType = ContentType.Name;
        page.Field("address", "邮箱地址", 48, 1506, 984).ContentType = ContentType.EmailAddress;
    }

    /// <summary>The same numbers, placed by the font's widths and by what one sees of them.</summary>
    static void BuildBadges(SceneObject panel)
    {
        string[] numbers = ["1", "4", "17", "j"];
        for (int i = 0; i < numbers.Length * 2; i++)
        {
            // The first four passes align by the font's metrics, the last four repeat the same
            // texts by their geometry.
            bool isExact = i >= numbers.Length;
            // For i = 5 the column is 1 and x = 36 + 112 + 476 = 624. The shift of 476 is also the
            // distance between the two captions below, at 36 and 512.
            var badge = panel.Area("badge", 36 + i % 4 * 112 + (isExact ? 476 : 0), 52, 100, 100, new Shape(50, Look.Ember, Look.Ember));
            var text = badge.Object.Text(numbers[i % 4], 0, 0, 100, 100, 64, alignment: Alignment.Center, bold: true);
            text.AlignByGeometry = isExact;
        }
        panel.Text("按字体排", 36, 190, 436, 60, 32, Look.Haze, Alignment.Center);
        panel.Text("按笔画排", 512, 190, 436, 60, 32, Look.Haze, Alignment.Center);
    }

    /// <summary>The neighbours of a growing block make way.</summary>
    static void BuildRow(SceneObject panel)
    {
        // ChildScaleWidth and ChildScaleHeight make the layout count a child's scale. Without them
        // the row would still reserve 100 units for the enlarged block, and it would cover its
        // neighbours.
        var row = panel.Box("blocks", 36, 36, 912, 180).Add<HorizontalLayoutGroup>();
        (row.Spacing, row.ChildAlignment, row.ChildScaleWidth, row.ChildScaleHeight) = (16, Alignment.Center, true, true);
        var blocks = new List<Transform>();
        for (int i = 0; i < 5; i++)
        {
            var color = Look.Elements[i % 4];
            var block = row.Object.Area("block", 0, 0, 100, 100, new Shape(24, color, color.Shade(-0.25f))).Object;
            var size = block.Add<LayoutElement>();
            (size.PreferredWidth, size.PreferredHeight) = (100, 100);
            blocks.Add(block.Transform);
        }
        panel.Text("放大", 48, 236, 160, 88, 36);
        // Index 2 is the middle of the five blocks. The share gives a scale from 0.5 to 1.5 and
        // starts at 1.
        panel.Slider("scale", 200, 236, 724, 0.5f, share => blocks[2].LocalScale = new(0.5f + share));
    }

    /// <summary>The text is as wide as the bar leaves it room.</summary>
    static void BuildNote(SceneObject panel)
    {
        var view = panel.Box("view", 36, 36, 912, 228);
        // Invisible, but it gives the pointer something to hit across the whole view.
        view.Add<Image>().Color = Color.Clear;
        var window = view.Box("window", 0, 0, 912, 228);
        // Cuts off the content where it grows beyond the window's 228 units.
        window.Add<RectMask>();
        var content = window.Area("content", 0, 0, 912, 100, Parts.Well).Object;
        (content.Rect!.AnchorMax, content.Rect.SizeDelta) = (new(1, 1), new(0, 100));
        // The width follows the window through the anchors, while the height follows the text: the
        // layout group adds a padding of 28 to the text's preferred height, and the fitter applies
        // the sum.
        content.Add<VerticalLayoutGroup>().Padding = new(28);
        content.Add<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        const string line = "写满了才有滚动条，文字也会给它让出地方。";
        var text = content.Text(line, 0, 0, 10, 10, 34, name: "written");

        var scroll = view.Add<ScrollView>();
        (scroll.Content, scroll.Viewport, scroll.Horizontal) = (content.Rect, window.Rect, false);
        (scroll.VerticalScrollbar, scroll.VerticalScrollbarSpacing) = (view.ScrollBar("side", 900, 0, 228), 24);
        // The scroll view also resizes the window: when the bar appears, the window gives up the
        // bar's width and the spacing, the text wraps sooner and the content gets taller.
        scroll.VerticalScrollbarVisibility = ScrollBarVisibility.AutoHideAndExpandViewport;
        // Every press adds a paragraph until the content outgrows the window; the other button
        // goes back to a single one, and the bar is no longer needed.
        panel.Button("write", "再写一段", 36, 288, 444, Parts.MainButton, () => text.Text += "\n" + line, 88);
        panel.Button("erase", "擦掉", 504, 288, 444, Parts.PlainButton, () => text.Text = line, 88);
    }

    /// <summary>Thin lines that fall between the window's pixels look unequal.</summary>
    static void BuildLines(SceneObject panel)
    {
        // A nested canvas of its own, with the override set, lets the switch change pixel snapping
        // for the ruler and leave the rest of the page as it is.
        var lines = panel.Box("ruler", 36, 36, 720, 118).Add<Canvas>();
        lines.OverridePixelPerfect = true;
        // The step of 15.3 puts the lines at 0, 15.3, 30.6, 45.9 and so on, at varying fractions
        // of a unit, up to 719.1 for the last. Every fifth line is taller, as on a ruler.
        for (int i = 0; i < 48; i++) lines.Object.Box("line", i * 15.3f, 0, 2, i % 5 == 0 ? 118 : 80).Add<Image>().Color = Look.Mist;
        panel.Text("对齐像素", 780, 20, 180, 60, 32, Look.Haze);
        panel.Switch("snap", 796, 92, isOn: false, on => lines.PixelPerfect = on);
    }
}
