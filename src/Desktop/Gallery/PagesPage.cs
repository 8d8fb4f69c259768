/*
 * Shows two ways of scrolling: a list of full-width pages that snaps to one at a time, and a
 * column of shelves that each scroll sideways. Build makes the card template, the dots and the
 * handlers before Begin fills the list, and the buttons snap from the nearest page. BuildShelves
 * nests ScrollViews, each limited to one direction, with contents sized by their layout groups.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Pages that snap, with their dots, and rows that scroll sideways inside a content that scrolls down.</summary>
[GalleryPage("pages", "翻页", Order = 3)]
static class PagesPage
{
    /// <summary>
    /// One page for each of the four elements, and a last one that the index &lt; 4 checks below
    /// treat apart.
    /// </summary>
    const int Pages = 5;

    public static void Build(SceneObject page)
    {
        var pages = page.Scroller<ListView>("cards", 0, 0, Screen.Width, 620);
        (pages.ArrangeType, pages.ItemSnapEnable) = (ListArrangement.LeftToRight, true);
        var card = pages.Object.Box("card", 0, 0, Screen.Width, 620);
        card.Area("face", 48, 20, 984, 560, Parts.Panel);
        card.Sign(Parts.Star, 420, 100, 240, Color.White, strokeWidth: 0);
        card.Text("", 48, 380, 984, 80, 60, alignment: Alignment.Center, bold: true, name: "title");
        card.Text("左右滑动，一页一页地停", 48, 470, 984, 60, 30, Look.Haze, Alignment.Center);
        pages.Templates.Add(new ListTemplate { Template = card });

        var dots = new Image[Pages];
        for (int i = 0; i < Pages; i++)
        {
            // Dots stand 40 apart: the first at 540 - 100 = 440, the fifth at 600.
            dots[i] = page.Area($"dot {i}", 540 - Pages * 20 + i * 40, 620, 20, 20,
                new Shape(10, Color.White, Color.White) { Height = 20 });
        }
        pages.NearestChanged.Add(nearest =>
        {
            for (int i = 0; i < Pages; i++) dots[i].Color = i == nearest.Index ? Look.Lamp : Look.Slate;
        });
        pages.ValueChanged.Add(_ =>
        {
            // Fades a page with its distance from the snap point: 1 in place, 0.65 half a screen
            // away, and 0.3 from a full screen on.
            foreach (var item in pages.Shown)
                item.Object.Require<CanvasGroup>().Alpha = 1 - 0.7f * Math.Min(1, item.SnapDistance / Screen.Width);
        });
        pages.Begin(Pages, (list, index) =>
        {
            var item = list.NewItem("card")!;
            // Colour and title are both set for every index, since an item may have shown another
            // page before.
            item.Object.Find("sign")!.Get<Image>()!.Color = index < 4 ? Look.Elements[index] : Look.Lamp;
            item.Object.Find("title")!.Get<Label>()!.Text = index < 4 ? $"{Look.ElementNames[index]}之页" : "最后一页";
            return item;
        });
        page.Button("previous", "上一页", 48, 664, 300, Parts.PlainButton, () => pages.SnapTo(pages.NearestIndex - 1), 80);
        page.Button("next", "下一页", 732, 664, 300, Parts.PlainButton, () => pages.SnapTo(pages.NearestIndex + 1), 80);

        BuildShelves(page);
    }

    static void BuildShelves(SceneObject page)
    {
        var panel = page.Area("shelves", 48, 776, 984, 830, Parts.Panel).Object;
        // What is cut off at its corners follows their curve.
        var window = panel.Area("window", 12, 12, 960, 806, Parts.Well).Object;
        window.Add<ShapeMask>();
        var down = window.Scroller<ScrollView>("down", 0, 0, 960, 806);
        var content = down.Object.Box("content", 0, 0, 960, 100);
        var lines = content.Add<VerticalLayoutGroup>();
        (lines.Padding, lines.Spacing) = (new(0, 0, 24, 24), 24);
        // The content's height follows from its rows: 8 * 220 + 7 * 24 + 48 = 1976, more than the
        // 806 of the window, so there is something to scroll.
        content.Add<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        (down.Content, down.Horizontal) = (content.Rect, false);

        for (int row = 0; row < 8; row++)
        {
            // The layout group sizes a shelf by its LayoutElement, which the first half of the
            // assignment below adds and the second finds; the order matters.
            var shelf = content.Scroller<ScrollView>($"shelf {row}", 0, 0, 960, 220);
            (shelf.Object.Add<LayoutElement>().PreferredHeight, shelf.Get<LayoutElement>()!.PreferredWidth) = (220, 960);
            var tiles = shelf.Object.Box("tiles", 0, 0, 100, 220);
            var side = tiles.Add<HorizontalLayoutGroup>();
            (side.Padding, side.Spacing) = (new(24, 24, 0, 0), 24);
            // Nine tiles need 9 * 190 + 8 * 24 + 48 = 1950, about twice the shelf's 960.
            tiles.Add<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
            (shelf.Content, shelf.Vertical) = (tiles.Rect, false);
            for (int i = 0; i < 9; i++)
            {
                // Adding the row shifts the colours by one from shelf to shelf, which gives
                // diagonal stripes.
                var color = Look.Elements[(row + i) % 4];
                var tile = tiles.Area("tile", 0, 0, 190, 220, new Shape(24, color.Shade(-0.1f), color.Shade(-0.4f)));
                (tile.Object.Add<LayoutElement>().PreferredWidth, tile.Get<LayoutElement>()!.PreferredHeight) = (190, 220);
                tile.Object.Text($"{row + 1}·{i + 1}", 0, 0, 190, 220, 44, alignment: Alignment.Center, bold: true);
            }
        }
    }
}
