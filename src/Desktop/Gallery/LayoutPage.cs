/*
 * Builds three layout groups that react while one watches: a row of blocks, a speech bubble and a
 * grid. Build makes the row with its controls, then calls BuildBubble and BuildGrid, which share
 * no state with it. The controls hold on to the groups through closures and write straight into
 * their properties, so a moved slider rebuilds nothing.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Groups that one can change while looking at them.</summary>
[GalleryPage("layout", "布局", Order = 4)]
static class LayoutPage
{
    public static void Build(SceneObject page)
    {
        var panel = page.Area("line", 48, 20, 984, 320, Parts.Panel).Object;
        var line = panel.Area("blocks", 36, 36, 912, 248, Parts.Well).Object.Add<HorizontalLayoutGroup>();
        (line.Padding, line.Spacing, line.ChildAlignment) = (new(24), 24, Alignment.Center);
        // Counts the blocks made so far, not those still shown; removing one does not lower it, so
        // no caption comes twice.
        int made = 0;
        void AddBlock()
        {
            // The colour uses the count before the increment, the height below the count after it:
            // the first block gets colour 0 and height 100 + 1 * 40 = 140, the next two 180 and
            // 100.
            var color = Look.Elements[made++ % 4];
            var block = line.Object.Area("block", 0, 0, 100, 100, new Shape(24, color, color.Shade(-0.25f)));
            var size = block.Object.Add<LayoutElement>();
            (size.MinWidth, size.PreferredWidth, size.PreferredHeight) = (40, 150, 100 + made % 3 * 40);
            var button = block.Object.Add<Button>();
            button.Clicked.Add(block.Object.Destroy);
            block.Object.Text($"{made}", 0, 0, 10, 10, 44, alignment: Alignment.Center, bold: true).RectTransform.Fill();
        }
        for (int i = 0; i < 4; i++) AddBlock();

        // Slider values are multiplied by 100, so 0.24 stands for the 24 that the group starts
        // with; change both together.
        Setting(page, 0, "间距", "spacing", 0.24f, value => line.Spacing = value * 100);
        Setting(page, 1, "边距", "padding", 0.24f, value => line.Padding = new(value * 100));
        page.Text("对齐", 48, 556, 160, 88, 36);
        // Must stay in the numeric order of Alignment, because the chosen index is cast to it as
        // it is.
        string[] names = ["上左", "上", "上右", "左", "中", "右", "下左", "下", "下右"];
        page.DropDown("alignment", 230, 544, 400, names,
            index => line.ChildAlignment = (Alignment)index).SetWithoutNotify((int)Alignment.Center);
        page.Button("add", "加一块", 654, 544, 378, Parts.MainButton, AddBlock);
        page.Text("点一块就拿掉它。放不下时，大家一起变窄。", 48, 672, 984, 50, 30, Look.Haze);

        BuildBubble(page);
        BuildGrid(page);
    }

    static void Setting(SceneObject page, int row, string caption, string name, float value, Action<float> onChange)
    {
        page.Text(caption, 48, 364 + row * 88, 160, 88, 36);
        page.Slider(name, 230, 364 + row * 88, 800, value, onChange);
    }

    /// <summary>Grows with what is typed below it.</summary>
    static void BuildBubble(SceneObject page)
    {
        var bubble = page.Area("bubble", 48, 744, 700, 100,
            new Shape(32, Color.Parse("#3B5EA6"), Color.Parse("#31508F")) { Shadow = 10 }).Object;
        var group = bubble.Add<VerticalLayoutGroup>();
        group.Padding = new(36, 36, 22, 22);
        var fitter = bubble.Add<ContentSizeFitter>();
        (fitter.HorizontalFit, fitter.VerticalFit) = (FitMode.PreferredSize, FitMode.PreferredSize);
        var text = bubble.Text("气泡和文字一样大", 0, 0, 10, 10, 36, name: "said");
        var size = text.Object.Add<LayoutElement>();

        var field = page.Field("say", "写点什么，气泡会跟着长", 48, 1010, 984);
        field.ValueChanged.Add(said =>
        {
            text.Text = said == "" ? "……" : said;
            // Read after the text is set, since it depends on it. At the cap of 900, the padding
            // of 36 on both sides makes 972, still within the field's 984.
            size.PreferredWidth = Math.Min(text.Layout.PreferredWidth + 1, 900);
        });
    }

    static void BuildGrid(SceneObject page)
    {
        var grid = page.Area("grid", 48, 1160, 984, 340, Parts.Panel).Object.Add<GridLayoutGroup>();
        (grid.Padding, grid.Spacing, grid.CellSize, grid.ChildAlignment) = (new(24), new(12), new(96), Alignment.Center);
        for (int i = 0; i < 18; i++)
        {
            // 18 cells make 17 steps, so the last one is exactly Jade.
            var color = Color.Lerp(Look.Sky, Look.Jade, i / 17f);
            grid.Object.Area("cell", 0, 0, 10, 10, new Shape(24, color, color.Shade(-0.2f)));
        }
        page.Text("格子", 48, 1516, 160, 88, 36);
        // The start value 0.5 gives 56 + 40 = 96, the cell size set above.
        page.Slider("cells", 230, 1516, 800, 0.5f, value => grid.CellSize = new(56 + value * 80));
    }
}
