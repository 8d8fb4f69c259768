/*
 * Checks the sizes and positions that line groups, grids, fitters and layout elements give to
 * their children. A test builds a group under Root, mostly with children from Item, changes its
 * properties, runs frames so that the layout is applied, and compares the text from Places with
 * numbers worked out by hand. Steps within a test build on each other, so a changed value carries
 * over into the expectations after it.
 */
using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class LayoutTests : UiWorld
{
    /// <summary>
    /// The wishes go into the LayoutElement, while the rect starts at 10 by 10 and keeps that only
    /// where no group controls it. A flexible of -1 claims no spare room.
    /// </summary>
    static LayoutElement Item(SceneObject parent, float width, float height, float flexible = -1)
    {
        var element = Add<LayoutElement>("item", parent, new(0, 0, 10, 10));
        (element.PreferredWidth, element.PreferredHeight, element.FlexibleWidth, element.FlexibleHeight) =
            (width, height, flexible, flexible);
        return element;
    }

    /// <summary>Where the children lie, from the group's upper left corner with y downwards.</summary>
    static string Places(Component group)
    {
        // World y points upwards, so the distance from the top is the difference of the upper
        // edges. Inactive children are left out, but those that ignore the layout are listed, in
        // the order of the children.
        var outer = group.Object.Rect!.WorldBounds;
        return string.Join(" ", group.Object.Children.Where(c => c.IsActive).Select(c => c.Rect!.WorldBounds)
            .Select(r => $"{r.X - outer.X:0.#},{outer.YMax - r.YMax:0.#},{r.Width:0.#}x{r.Height:0.#}"));
    }

    [Fact]
    public void A_line_gives_each_child_its_part()
    {
        var group = Add<HorizontalLayoutGroup>("group", Root, new(100, 100, 500, 200));
        (group.Padding, group.Spacing, group.ChildAlignment) = (new(10, 20, 30, 40), 5, Alignment.BottomRight);
        var first = Item(group.Object, 100, 50);
        var second = Item(group.Object, 50, 60);
        Frames();
        // Padding is left, right, top, bottom. The children end at 500 - 20 = 480 and need 100 + 5
        // + 50 = 155, so they start at 325; their lower edges lie at 200 - 40 = 160.
        Assert.Equal("325,110,100x50 430,100,50x60", Places(group));

        second.FlexibleWidth = 1;
        Frames();
        // Of the 470 units inside the padding, 5 go to spacing and 100 to the first child, which
        // leaves 365 for the flexible one.
        Assert.Equal("10,110,100x50 115,100,365x60", Places(group));

        // Too narrow: down to the least size, in proportion to the wishes.
        (second.FlexibleWidth, first.MinWidth) = (-1, 60);
        group.Object.Rect!.Width = 125;
        Frames();
        // 125 - 30 - 5 leaves 90 for wishes of 150. The least sizes take 60, and the other 30 are
        // a third of the 90 still wished for: 60 + 40 / 3 = 73.3 and 50 / 3 = 16.7.
        Assert.Equal("10,110,73.3x50 88.3,100,16.7x60", Places(group));

        first.Object.IsActive = false;
        group.Padding = group.Padding with { Left = 0 };
        group.ChildForceExpandHeight = true;
        // Applies the changes at once, without waiting for a frame. An inactive child takes
        // neither room nor spacing, so the other one starts at 125 - 20 - 50 = 55.
        group.RectTransform.ForceLayout();
        Assert.Equal("55,30,50x130", Places(group));

        first.Object.IsActive = true;
        // The front is the end of the list of children, which is why the check below looks at the
        // end of the text. The second child is still listed there, though the group ignores it.
        first.Object.MoveToFront();
        second.IgnoreLayout = true;
        group.ChildControlWidth = false;
        first.Object.Rect!.Width = 33;
        Frames();
        Assert.EndsWith("72,30,33x130", Places(group));
        // A negative size only has to get through a frame without an exception.
        group.RectTransform.Size = new(-50, -50);
        Frames();
    }

    [Fact]
    public void Groups_grow_with_what_is_in_them()
    {
        var list = Add<VerticalLayoutGroup>("list", Root, new(0, 500, 300, 100));
        var fitter = list.Object.Add<ContentSizeFitter>();
        fitter.VerticalFit = FitMode.PreferredSize;
        list.ChildForceExpandWidth = true;
        var bubble = Add<HorizontalLayoutGroup>("bubble", list.Object, default);
        bubble.Padding = new(20);
        var text = Add<Label>("text", bubble.Object, default);
        (text.FontSize, text.Text) = (40, "一行");
        // A fitter inside a group has its say as well.
        var below = Add<Image>("below", list.Object, new(0, 0, 50, 70));
        Frames();
        // One line of text at size 40 is 52 high and the bubble's padding adds 40. The image
        // wishes for nothing, so the group sets its height of 70 to 0.
        Assert.Equal(100 - 8, list.RectTransform.Height, 0.1);
        Assert.Equal("0,0,300x92 0,92,300x0", Places(list));
        below.Object.Add<LayoutElement>().PreferredHeight = 8;

        // 260 units hold six characters a line.
        text.Text = "一二三四五六七八九十一二三";
        Frames();
        // Thirteen characters at six a line make three lines; the 40 are padding and the 8 come
        // from the element on the image.
        Assert.Equal(3 * 52 + 40 + 8, list.RectTransform.Height, 0.1);
        Assert.Equal(3 * 52, text.RectTransform.Height, 0.1);
        text.Object.Destroy();
        Frames();
        Assert.Equal(48, list.RectTransform.Height, 0.1);

        // A text that stands freely becomes higher as it becomes narrower.
        var free = Add<Label>("free", Root, new(0, 0, 400, 10));
        free.Object.Add<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        (free.FontSize, free.Text) = (40, "一二三四五六");
        Frames();
        Assert.Equal(52, free.RectTransform.Height, 0.1);
        // What is still changed at the end of the frame is drawn in its place as well.
        free.Run(BecomeNarrow());
        Frames();
        Assert.Equal(104, free.RectTransform.Height, 0.1);

        IEnumerator<Wait> BecomeNarrow()
        {
            yield return Wait.EndOfFrame;
            // 130 units hold three characters of 40, so the six need two lines, 2 * 52 = 104.
            free.RectTransform.Width = 130;
        }
    }

    /// <summary>
    /// Three cells and two gaps take 3 * 50 + 2 * 10 = 170 of the 175 units, so a flexible grid has
    /// three columns and the fourth cell starts a new row. Starting at the lower right mirrors the
    /// order within the same block. The fixed cases arrange four cells as two by two.
    /// </summary>
    [Theory]
    [InlineData(GridCorner.UpperLeft, GridAxis.Horizontal, GridConstraint.Flexible, "0,0 60,0 120,0 0,60")]
    [InlineData(GridCorner.LowerRight, GridAxis.Horizontal, GridConstraint.Flexible, "120,60 60,60 0,60 120,0")]
    [InlineData(GridCorner.UpperLeft, GridAxis.Vertical, GridConstraint.FixedColumnCount, "0,0 0,60 60,0 60,60")]
    [InlineData(GridCorner.UpperLeft, GridAxis.Vertical, GridConstraint.FixedRowCount, "0,0 0,60 60,0 60,60")]
    public void Grids_fill_from_any_corner(GridCorner corner, GridAxis axis, GridConstraint constraint, string expected)
    {
        var grid = Add<GridLayoutGroup>("grid", Root, new(0, 0, 175, 110));
        (grid.StartCorner, grid.StartAxis, grid.Constraint) = (corner, axis, constraint);
        (grid.CellSize, grid.Spacing) = (new(50), new(10));
        for (int i = 0; i < 4; i++) Item(grid.Object, 0, 0);
        Frames();
        // Only the expected size is cut out, so a cell of any other size stays in the text and
        // fails the comparison.
        Assert.Equal(expected, Places(grid).Replace(",50x50", ""));
        // Negative cells and a count of zero only have to get through the layout without an
        // exception.
        grid.CellSize = new(-10);
        grid.ConstraintCount = 0;
        Frames();
    }

    [Fact]
    public void A_scaled_child_takes_as_much_room_as_it_covers()
    {
        var group = Add<HorizontalLayoutGroup>("group", Root, new(0, 0, 500, 200));
        (group.Spacing, group.ChildScaleWidth, group.ChildScaleHeight) = (10, true, true);
        var first = Item(group.Object, 100, 50);
        Item(group.Object, 100, 50);
        Frames();
        // The doubled child covers 200 by 100 and pushes its neighbour to 200 + 10, while its own
        // size stays 100 by 50.
        first.Transform.LocalScale = new(2);
        Frames();
        Assert.Equal("0,0,200x100 210,0,100x50", Places(group));
        Assert.Equal(new(100, 50), first.RectTransform.Size);
        // The group now takes the widths from the rects, which still hold 100 from the passes
        // before. A scale of 0 thus leaves just the spacing, and a scale of 1 brings the 100 back.
        group.ChildControlWidth = false;
        first.Transform.LocalScale = new(0, 1, 1);
        Frames();
        Assert.Equal("0,0,0x50 10,0,100x50", Places(group));
        first.Transform.LocalScale = Vector3.One;
        Frames();
        Assert.Equal("0,0,100x50 110,0,100x50", Places(group));
    }

    /// <summary>
    /// The two characters wish for 80. A higher priority of the element wins even with less (40),
    /// equal priorities give the larger wish (80 or 90), and a lower one leaves it to the text
    /// (80).
    /// </summary>
    [Theory]
    [InlineData(1, 40, 40)]
    [InlineData(0, 40, 80)]
    [InlineData(0, 90, 90)]
    [InlineData(-1, 90, 80)]
    public void The_priority_decides_between_an_element_and_its_content(int priority, float given, float expected)
    {
        var text = Add<Label>("text", Root, default);
        (text.FontSize, text.Text) = (40, "两字");
        text.Object.Add<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        var element = text.Object.Add<LayoutElement>();
        (element.PreferredWidth, element.LayoutPriority) = (given, priority);
        Frames();
        Assert.Equal(expected, text.RectTransform.Width, 0.1);
        // An empty text makes no claim, so the element decides even with the lower priority.
        text.Text = "";
        Frames();
        Assert.Equal(given, text.RectTransform.Width, 0.1);
    }
}
