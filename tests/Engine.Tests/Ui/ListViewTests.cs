/*
 * Drives a ListView that is 1000 units high with rows of 100, so that ten fill it, and checks what
 * it shows, reuses and announces. The constructor makes the list and its row template afresh for
 * each test. A test hands Provide, or a function of its own, to Begin, and the list calls it for
 * the indexes that it wants to show. The test then moves or changes the list by input or by its
 * methods and reads the outcome, mostly through InView, which runs frames first. Rows just outside
 * the view may exist as well, so Shown can hold more than InView tells.
 */
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class ListViewTests : UiWorld
{
    readonly ListView _list;
    /// <summary>
    /// Heights by index for rows that differ from the usual 100; Provide reads them, so a change
    /// shows only once the list asks for the row again.
    /// </summary>
    readonly Dictionary<int, float> _heights = [];
    /// <summary>
    /// Objects that were new when Provide got them, and calls of Provide; the gap between the two
    /// is reuse.
    /// </summary>
    int _made, _asked;

    public ListViewTests()
    {
        _list = Add<ListView>("list", Root, new(0, 0, 500, 1000));
        _list.Templates.Add(new ListTemplate { Template = Add<Image>("row", Root, new(0, 0, 500, 100)).Object });
        // The template lies under Root like any other object, so it is switched off to keep it
        // from showing itself.
        _list.Templates[0].Template!.IsActive = false;
    }

    /// <summary>
    /// Gives the list a row for an index, or null outside of 0 to 99,999.
    /// </summary>
    ListItem? Provide(ListView list, int index)
    {
        _asked++;
        if (index < 0 || index >= 100_000) return null;
        var item = list.NewItem("row")!;
        // The mark stays on an item when it is reused, so only fresh objects are counted.
        if (!item.IsInitialized) _made++;
        item.IsInitialized = true;
        // Set on each call, because a reused item still has the height of the row it showed last.
        item.RectTransform.Height = _heights.GetValueOrDefault(index, 100);
        return item;
    }

    /// <summary>The rows in view with the distance of their upper edge from the view's.</summary>
    string InView()
    {
        Frames();
        // Corner.Y is 0 at the view's upper edge and falls downwards. A row counts if its top is
        // above the lower edge at -1000 and its bottom below the upper edge. Subtracting from 0
        // writes a row exactly at the top as 0 and not as -0.
        var seen = new List<string>();
        foreach (var item in _list.Shown)
            if (item.Corner.Y > -1000 && item.Corner.Y - item.RectTransform.Height < 0) seen.Add($"{item.Index}:{0 - item.Corner.Y:0}");
        // More than three rows are shortened to the first and the last.
        return string.Join(" ", seen.Count > 3 ? [seen[0], "..", seen[^1]] : seen);
    }

    [Fact]
    public void A_long_list_costs_as_much_as_what_is_in_view()
    {
        _list.Begin(100_000, Provide);
        Assert.Equal("0:0 .. 9:900", InView());
        // Dragging up by 250 moves two and a half rows out: row 2 starts at 200 - 250 = -50 and
        // row 12 at 1200 - 250 = 950.
        Drag(new(250, 100), new(250, 350));
        Assert.Equal("2:-50 .. 12:950", InView());
        Feed(InputEvent.Release(new(250, 350)));
        for (int i = 0; i < 200; i++) Feed(InputEvent.Wheel(new(250, 250), new(0, -3)));
        Assert.True(_list.Shown[0].Index > 100);
        Assert.InRange(_made, 10, 20);

        // An index past the end goes to the last row, which rests at the bottom of the view.
        _list.MoveTo(int.MaxValue);
        Assert.Equal("99990:0 .. 99999:900", InView());
        Assert.Equal(0, _list.VerticalNormalizedPosition, 0.0001);
        // The position runs from 1 at the start to 0 at the end. Half of 100,000 * 100 - 1000 is
        // 4,999,500, the upper edge of row 49,995.
        _list.VerticalNormalizedPosition = 0.5f;
        Assert.Equal("49995:0 .. 50004:900", InView());
        Assert.InRange(_made, 10, 30);
    }

    [Fact]
    public void A_template_has_items_in_reserve_and_a_place_across_the_list()
    {
        (_list.Templates[0].InitCreateCount, _list.Templates[0].StartPosOffset) = (5, 40);
        _list.Begin(2, Provide);
        Frames();
        Assert.Equal((2, 40f), (_list.Shown.Length, _list.Shown[0].Corner.X));
        // Two items are shown and three wait in reserve.
        Assert.Equal(5, _list.Object.GetAllInChildren<ListItem>().Count);
    }

    [Fact]
    public void Items_may_change_their_size_and_the_list_its_length()
    {
        _list.Begin(50, Provide);
        _list.MoveTo(20);
        Assert.Equal("20:0 .. 29:900", InView());
        // One above the view grows upwards, one in view pushes the others down.
        _list.ShownItem(19)!.RectTransform.Height = 170;
        // Row 21 now reaches from 100 to 400, so row 22 starts at 400 and row 27 at 900.
        _list.ShownItem(21)!.RectTransform.Height = 300;
        Assert.Equal("20:0 .. 27:900", InView());

        int asked = _asked;
        _list.SetCount(40, resetPosition: false);
        Assert.Equal("20:0 .. 27:900", InView());
        // The rows in view are still valid with the new length, so the provider isn't asked again.
        Assert.Equal(asked, _asked);
        // The list now ends above the lower edge of the view and gets time to settle with its last
        // row, 23, at the bottom.
        _list.SetCount(24, resetPosition: false);
        Frames(60);
        Assert.EndsWith("23:900", InView());
        _list.SetCount(3);
        Assert.Equal("0:0 1:100 2:200", InView());
        // Refresh asks for the rows again, and only then does the new height count.
        _heights[1] = 40;
        _list.Refresh();
        Assert.Equal("0:0 1:100 2:140", InView());
        // A negative count empties the list, and moving within an empty list must do no harm.
        _list.SetCount(-5);
        Assert.Equal("", InView());
        Assert.Null(_list.ShownItem(0));
        _list.MoveTo(7);
    }

    [Fact]
    public void A_list_that_grows_while_it_springs_back_stays_there()
    {
        _list.Begin(20, Provide);
        _list.MoveTo(19);
        // Pulls the list beyond its end. Three frames after the release it is still on its way
        // back when ten more rows fill the gap, so it has no reason to move on.
        Drag(new(250, 100), new(250, 900));
        Feed(InputEvent.Release(new(250, 900)));
        Frames(3);
        _list.SetCount(30, resetPosition: false);
        string grown = InView();
        Frames(60);
        Assert.Equal(grown, InView());
    }

    [Fact]
    public void Its_end_and_start_are_announced_however_it_was_moved()
    {
        int ends = 0, starts = 0;
        _list.EndNear.Add(() => ends++);
        _list.StartNear.Add(() => starts++);

        // Counts only what one move announces; the 90 frames let springs and glides come to rest
        // first.
        string After(Action move)
        {
            (ends, starts) = (0, 0);
            move();
            Frames(90);
            return $"start {starts}, end {ends}";
        }

        // Three rows don't fill the view, so the start and the end are both in sight.
        Assert.Equal("start 1, end 1", After(() => _list.Begin(3, Provide)));
        Assert.Equal("start 1, end 0", After(() => _list.SetCount(30, resetPosition: false)));
        Assert.Equal("start 0, end 1", After(() => _list.MoveTo(int.MaxValue)));
        Assert.Equal("start 0, end 0", After(() => _list.VerticalNormalizedPosition = 0.5f));
        Assert.Equal("start 1, end 0", After(() => _list.VerticalNormalizedPosition = 1));
        Assert.Equal("start 0, end 1", After(() =>
        {
            _list.MoveTo(10);
            Feed(InputEvent.Wheel(new(250, 250), new(0, -8)));
        }));
        // Whoever didn't get a page tries again by scrolling on, with the wheel or by dragging.
        Assert.Equal("start 0, end 1", After(() => Feed(InputEvent.Wheel(new(250, 250), new(0, -1)))));
        Assert.Equal("start 0, end 1", After(() =>
        {
            Drag(new(250, 100), new(250, 300));
            Feed(InputEvent.Release(new(250, 300)));
        }));
        // The added rows take the end out of reach, so nothing is announced.
        Assert.Equal("start 0, end 0", After(() => _list.SetCount(60, resetPosition: false)));
    }

    [Fact]
    public void Rows_added_before_the_first_leave_the_view_as_it_is()
    {
        _list.Begin(20, Provide);
        _list.MoveTo(3);
        Assert.Equal("3:0 .. 12:900", InView());
        // Prepending only shifts the indexes: row 3 becomes row 43 without a new call of Provide,
        // and the list keeps its speed.
        int asked = _asked;
        _list.Velocity = new(0, -600);
        _list.Prepend(40);
        Assert.Equal(asked, _asked);
        Frames(10);
        // The negative speed carries the rows downwards, so row 43 has left the upper edge but is
        // still near it.
        Assert.InRange(_list.ShownItem(43)!.Corner.Y, -200, -20);
        Assert.NotEqual(0, _list.Velocity.Y);

        // What didn't fill the view ends at its bottom now.
        _list.SetCount(2);
        _list.Prepend(40);
        // Of the 42 rows the last ten are in view, with the former two at the bottom.
        Assert.Equal("32:0 .. 41:900", InView());
    }

    [Fact]
    public void Who_reads_the_last_row_stays_there_while_it_grows()
    {
        _list.Begin(50, Provide);
        _list.MoveTo(int.MaxValue);
        // The last row grows upwards here: its lower edge stays at 1000, so it starts at 750.
        _list.ShownItem(49)!.RectTransform.Height = 250;
        Assert.EndsWith("49:750", InView());
    }

    [Fact]
    public void A_list_survives_whatever_its_provider_and_its_player_do()
    {
        _list.Begin(100, (_, _) => null);
        Assert.Equal("", InView());
        // The exception must not reach the test; the list ends with the last row that it got.
        _list.Begin(100, (list, index) => index == 5 ? throw new InvalidOperationException() : Provide(list, index));
        Assert.Equal("0:0 .. 4:400", InView());
        // Changes the count while the list is being filled, and takes an item that it doesn't hand
        // back.
        _list.Begin(100, (list, index) =>
        {
            var item = Provide(list, index);
            if (index == 3) list.SetCount(50, resetPosition: false);
            // Taken, but not used.
            list.NewItem("row");
            return item;
        });
        Frames();

        _list.Begin(100, Provide);
        Drag(new(250, 100), new(250, 300));
        _list.SetCount(10);
        Feed(InputEvent.Move(new(250, 400)));
        // Destroys a row from outside during a drag; the next move must bring a live row in its
        // place.
        _list.ShownItem(4)!.Object.Destroy();
        Feed(InputEvent.Move(new(250, 500)));
        Assert.False(_list.ShownItem(4)!.IsDestroyed);
        _list.SetCount(0);
        Feed(InputEvent.Release(new(250, 700)));
        Frames(10);
        Assert.Equal("", InView());
    }

    [Fact]
    public void Pages_snap_and_tell_which_one_is_nearest()
    {
        var nearest = new List<int>();
        (_list.ArrangeType, _list.ItemSnapEnable) = (ListArrangement.LeftToRight, true);
        _list.NearestChanged.Add(item => nearest.Add(item.Index));
        _list.Begin(5, Provide);
        // The pages are 500 wide, so a drag by 300 passes the middle and makes page 1 the nearest.
        Drag(new(400, 500), new(100, 500), steps: 40);
        Feed(InputEvent.Release(new(100, 500)));
        Frames(90);
        Assert.Equal([0, 1], nearest);
        Assert.Equal(0, _list.ShownItem(1)!.Corner.X, 0.1);
        _list.SnapTo(4);
        Frames(120);
        Assert.Equal(0, _list.ShownItem(4)!.Corner.X, 0.1);
        Assert.Equal(4, nearest[^1]);
        // Page 3 is still kept, one page width away from where page 4 rests.
        Assert.Equal([(3, 500), (4, 0)], _list.Shown.ToArray().Select(item => (item.Index, (int)MathF.Round(item.SnapDistance))));

        // A notch of the wheel turns a page, and so do the small steps of a touchpad that make up one.
        Feed(InputEvent.Wheel(new(250, 500), new(0, 2)));
        Frames(120);
        Assert.Equal(0, _list.ShownItem(2)!.Corner.X, 0.1);
        // Four quarters add up to one notch, which turns from page 2 to page 3.
        for (int i = 0; i < 4; i++) Feed(InputEvent.Wheel(new(250, 500), new(0, -0.25f)));
        Frames(120);
        Assert.Equal(0, _list.ShownItem(3)!.Corner.X, 0.1);
        _list.SnapTo(4);
        Frames(120);

        // The page on which it rested is gone, and stays so when others come.
        _list.SetCount(3, resetPosition: false);
        Frames(60);
        _list.SetCount(6, resetPosition: false);
        Frames(60);
        Assert.Equal(2, nearest[^1]);
    }

    [Fact]
    public void Items_start_with_the_user_values_of_their_template()
    {
        // Provide doesn't touch these values, so the items can have them only from the template.
        var template = _list.Templates[0].Template!.Require<ListItem>();
        (template.UserInt1, template.UserString2) = (7, "left");
        _list.Begin(3, Provide);
        Assert.All(_list.Shown.ToArray(), item => Assert.Equal((7, "left"), (item.UserInt1, item.UserString2)));
    }

    /// <summary>
    /// Expects the left and upper edges of the first three cells. Two in a line get 250 units each
    /// and stand in the middle of them: (250 - 100) / 2 = 75 and 250 + 75 = 325.
    /// </summary>
    [Theory]
    [InlineData(ListArrangement.BottomToTop, 1, "0,100 0,200 0,300")]
    [InlineData(ListArrangement.RightToLeft, 1, "400,1000 300,1000 200,1000")]
    [InlineData(ListArrangement.TopToBottom, 2, "75,1000 325,1000 75,900")]
    public void Lists_grow_in_any_direction(ListArrangement arrangement, int perLine, string expected)
    {
        var cell = Add<Image>("cell", Root, new(0, 0, 100, 100));
        if (arrangement == ListArrangement.RightToLeft)
            cell.RectTransform.AnchorMin = cell.RectTransform.AnchorMax = cell.RectTransform.Pivot = new(0, 1);
        _list.Templates.Add(new ListTemplate { Template = cell.Object });
        (_list.ArrangeType, _list.ItemsPerLine) = (arrangement, perLine);
        // The index 1 picks the second template, the cell added above.
        _list.Begin(30, (list, _) => list.NewItem(1));
        Frames();
        Assert.Equal(expected, string.Join(
            " ", _list.Shown[..3].ToArray().Select(item => $"{item.RectTransform.WorldBounds.X},{item.RectTransform.WorldBounds.YMax}")));
        _list.MoveTo(29);
        Frames();
        Assert.Equal(29, _list.Shown[^1].Index);

        // A line that was short is filled up when more items come.
        _list.SetCount(3);
        _list.SetCount(6, resetPosition: false);
        Assert.Equal([0, 1, 2, 3, 4, 5], _list.Shown.ToArray().Select(item => item.Index));
    }

    /// <summary>
    /// Such rows don't fill the view however many there are, so a list that went on until it was
    /// full would make all 100,000.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-50)]
    public void Rows_without_a_height_are_not_made_without_end(float height)
    {
        _list.Begin(100_000, (list, index) =>
        {
            var item = Provide(list, index)!;
            item.RectTransform.Height = height;
            return item;
        });
        Frames(5);
        Assert.InRange(_made, 1, 1000);
    }

    [Fact]
    public void A_row_may_change_the_list_when_it_leaves()
    {
        _list.Begin(100, Provide);
        // MoveTo gives up row 1, which calls SetCount while the move is still under way. The inner
        // call must win and leave no active row of the outer one behind.
        _list.ShownItem(1)!.Recycled = () => _list.SetCount(3);
        _list.MoveTo(50);
        Frames(60);
        Assert.Equal("0:0 1:100 2:200", InView());
        Assert.Equal(3, _list.Content!.Object.Children.Count(row => row.IsActive));
    }

    [Fact]
    public void A_drag_goes_on_when_the_slider_that_passed_it_on_has_left()
    {
        // The slider covers the row, so it gets the drag first and passes it on to the list.
        Add<Slider>("slider", _list.Templates[0].Template!, new(0, 0, 500, 100));
        _list.Begin(100, Provide);
        Drag(new(250, 850), new(250, 950));
        Assert.True(_list.IsDragging);
        // Removes the row whose slider took the press; the release must still end the list's drag.
        _list.SetCount(0);
        Feed(InputEvent.Release(new(250, 950)));
        Assert.False(_list.IsDragging);
    }

    [Fact]
    public void The_wheel_moves_a_snapping_list_on()
    {
        _list.ItemSnapEnable = true;
        // Lines up the upper left corner of a row with that of the view.
        _list.ViewPortSnapPivot = _list.ItemSnapPivot = new(0, 1);
        _list.Begin(100, Provide);
        Frames(5);
        Feed(InputEvent.Wheel(new(250, 250), new(0, -2)));
        Frames(120);
        Assert.StartsWith("3:0", InView());
    }

    /// <summary>Whatever happens to it, from outside or from its own callbacks, it shows a run of rows without gaps or strays.</summary>
    [Fact]
    [Trait("soak", "list")]
    public void A_list_stays_whole_whatever_is_done_to_it()
    {
        var random = new Random(Soak.Seed);
        // How many more changes the callbacks may make. Without this limit a change could set off
        // others from within itself without end.
        int calls = 0;
        // Does one random thing to the list, with counts and indexes from -1 to beyond its length
        // among them.
        void Anything()
        {
            switch (random.Next(8))
            {
                case 0: _list.SetCount(random.Next(-1, 60)); break;
                case 1: _list.SetCount(random.Next(-1, 60), resetPosition: false); break;
                case 2: _list.MoveTo(random.Next(-1, 70)); break;
                case 3: _list.Refresh(); break;
                case 4: _list.VerticalNormalizedPosition = random.NextSingle(); break;
                // Only whole lines are put in front, so that the rows already there keep their
                // places within their lines.
                case 5: _list.Prepend(_list.ItemsPerLine * random.Next(5)); break;
                case 6: _list.ShownItem(random.Next(60))?.Object.Destroy(); break;
                default: _list.Velocity = new(0, random.Next(-9000, 9000)); break;
            }
        }
        void Sometimes()
        {
            // The count goes down only when the one in twenty comes up, and may fall below zero,
            // which also means no more changes.
            if (random.Next(20) == 0 && calls-- > 0) Anything();
        }
        for (int round = Soak.Count(300, 30_000); round > 0; round--)
        {
            // Empties the list, so that no rows are left from the old number per line when it
            // changes.
            _list.SetCount(0);
            _list.ItemsPerLine = random.Next(1, 4);
            _list.Begin(50, (list, index) =>
            {
                // A row gets another height each time it is asked for, so the list can't rely on
                // the one it had before.
                var item = Provide(list, index)!;
                (item.RectTransform.Height, item.Recycled) = (random.Next(40, 300), Sometimes);
                Sometimes();
                return item;
            });
            for (int step = 0; step < 10; step++)
            {
                calls = 2;
                Anything();
                Frames();
                // The callbacks are quiet during the last frames, so the list is checked once it
                // has settled.
                calls = 0;
                Frames();
                int[] shown = [.. _list.Shown.ToArray().Select(item => item.Index)];
                // There are rows exactly if the count isn't zero, their indexes follow each other
                // below the count, and the content has just as many active children. The message
                // names the seed with which to repeat the run.
                Assert.True(shown.Length > 0 == _list.Count > 0 && shown.All(index => index < _list.Count)
                    && shown.SequenceEqual(Enumerable.Range(shown.FirstOrDefault(), shown.Length))
                    && shown.Length == _list.Content!.Object.Children.Count(row => row.IsActive),
                    $"Seed {Soak.Seed}: {string.Join(" ", shown)} of {_list.Count}");
            }
        }
    }
}
