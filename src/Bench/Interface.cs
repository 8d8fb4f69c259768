/*
 * Measures two costs of the interface without a window: laying out nested groups after a text
 * changes, and scrolling a list of 100,000 rows. Both benchmarks build their own world on a
 * ManualTime, and both build their elements with Group. Layout compares one changed text with all
 * of them changed, while List steps the clock, the world and the drawing by hand and times the
 * sum.
 */
using Kelvarin.Engine;

namespace Kelvarin.Bench;

/// <summary>Layouts that change a little, and lists that are long.</summary>
static class Interface
{
    const double Frame = 1 / 60.0;

    [Benchmark("layout")]
    static Figure Layout()
    {
        using var world = new World(new ManualTime());
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        // Ten columns of ten rows of nine texts, each group as large as its content.
        var labels = new List<Label>();
        var columns = Group<HorizontalLayoutGroup>(canvas);
        for (int i = 0; i < 10; i++)
        {
            var rows = Group<VerticalLayoutGroup>(columns);
            for (int j = 0; j < 10; j++)
            {
                var row = Group<HorizontalLayoutGroup>(rows);
                for (int k = 0; k < 9; k++) labels.Add(new SceneObject("text", row).Add<Label>());
            }
        }
        foreach (var label in labels) label.Text = "文字";
        // The first layout of all 900 texts happens here, outside the measurements.
        world.NextFrame();

        string[] texts = ["一", "两个字的不同长度"];
        // Both functions count on in the same turn, so the first ChangeOne also sets a text other
        // than the one ChangeAll left behind. Setting an equal text would measure no change.
        int turn = 0;
        void ChangeAll()
        {
            turn++;
            foreach (var label in labels) label.Text = texts[turn % 2];
            labels[0].RectTransform.ForceLayout();
        }
        void ChangeOne()
        {
            // Label 450 is the first text of the first row in the sixth column, as each column
            // holds 90.
            labels[450].Text = texts[++turn % 2];
            labels[450].RectTransform.ForceLayout();
        }
        double all = Measure.Median(50, ChangeAll), one = Measure.Median(500, ChangeOne);
        long bytes = Measure.Allocated(200, ChangeOne);
        return new(one < all / 10 && bytes == 0,
            $"{one * 1e6:0} µs and {bytes} bytes after one change, {all * 1e6:0} µs when all {labels.Count} texts change", null,
            "one change among 1,000 nested elements costs less than a tenth of all, 0 bytes");
    }

    [Benchmark("list")]
    static Figure List()
    {
        var time = new ManualTime();
        using var world = new World(time);
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var list = new SceneObject("list", canvas).Add<ListView>();
        list.RectTransform.Fill();
        list.Object.Add<RectMask>();
        var row = Group<HorizontalLayoutGroup>(canvas);
        row.Add<Image>();
        for (int i = 0; i < 4; i++) new SceneObject("text", row).Add<Label>();
        list.Templates.Add(new ListTemplate { Template = row });
        // The row is only a pattern for the list to copy, so it must not show up on the canvas
        // itself.
        row.IsActive = false;
        string[] texts = ["短", "中等长度的一行", "很长很长的一行，比别的都长"];
        list.Begin(100_000, (from, index) =>
        {
            var item = from.NewItem()!;
            // The labels are looked up once for each item and kept in its UserObject, so an item
            // that comes back with another index needs no new search or list.
            var labels = (List<Label>)(item.UserObject ??= item.Object.GetAllInChildren<Label>());
            // Neighbouring rows start with different texts: row 4 shows texts 1, 2, 0, 1, row 5
            // shows 2, 0, 1, 2. So an item has to be laid out again when its index changes.
            for (int i = 0; i < labels.Count; i++) labels[i].Text = texts[(index + i) % 3];
            return item;
        });

        var queue = new DrawQueue();
        void Scroll()
        {
            // Two screens a second, there and back.
            list.Velocity = new(0, list.VerticalNormalizedPosition < 0.01f ? -4000 : 4000);
            time.Advance(Frame);
            world.NextFrame();
            queue.Reset();
            world.Draw(queue);
        }
        double seconds = Measure.Median(600, Scroll);
        long bytes = Measure.Allocated(600, Scroll);
        // Only the time decides, with a limit of about 4.2 ms; the bytes are shown for
        // information.
        return new(seconds < Frame / 4, $"{seconds * 1e3:0.00} ms and {bytes} bytes a frame, {list.Shown.Length} rows made", null,
            "100,000 rows scroll at 60 frames a second with three quarters of the frame left for drawing");
    }

    /// <summary>
    /// Each group takes its preferred size on both axes, so a text that changes its width can
    /// change its row, its column and the outermost group too. The result serves as parent for the
    /// next level.
    /// </summary>
    static SceneObject Group<T>(SceneObject parent) where T : LayoutGroup, new()
    {
        var group = new SceneObject("group", parent);
        group.Add<T>();
        var fitter = group.Add<ContentSizeFitter>();
        (fitter.HorizontalFit, fitter.VerticalFit) = (FitMode.PreferredSize, FitMode.PreferredSize);
        return group;
    }
}
