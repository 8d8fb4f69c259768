/*
 * Checks which chat lines count as an emoji code, which can be opened as a web page, and where the
 * lines of a call are placed. The first two tests run a parser over tables of good lines and near
 * misses. The third builds a DialogScrollRect and compares positions after adding, resizing,
 * removing and clearing.
 */
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class BubbleTests : CoreWorld
{
    /// <summary>
    /// With 24 as the highest id, 024 is the last code, and 0 means no emoji. The line break is
    /// there because $ in a .NET pattern matches before a final one, the foreign digits because \d
    /// and char.IsDigit accept them.
    /// </summary>
    [Theory]
    [InlineData("#emoji_007", 7)]
    [InlineData("#emoji_024", 24)]
    [InlineData("#emoji_025", 0)]
    [InlineData("#emoji_000", 0)]
    [InlineData("#emoji_07", 0)]
    [InlineData("#emoji_0007", 0)]
    [InlineData("#emoji_007\n", 0)]
    [InlineData("#emoji_-07", 0)]
    [InlineData("#emoji_００７", 0)]
    [InlineData("#emoji_٠٠٧", 0)]
    [InlineData("a#emoji_007", 0)]
    public void Only_a_whole_code_from_the_table_is_an_emoji(string line, int id) => Assert.Equal(id, ChatText.EmojiOf(line, 24));

    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("HTTP://example.org", true)]
    [InlineData("file:///bin/sh", false)]
    [InlineData("/bin/sh", false)]
    [InlineData(@"\\host\share\run.exe", false)]
    [InlineData(@"C:\run.exe", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("example.org", false)]
    public void A_line_can_open_only_a_web_page(string line, bool opens) => Assert.Equal(opens, WebPage.Parse(line) is not null);

    [Fact]
    public void Call_lines_are_stacked_at_their_sides_and_any_can_be_resized_or_taken_back()
    {
        var view = new SceneObject("view");
        var content = new SceneObject("content", view).Add<RectTransform>();
        view.Add<ScrollView>().Content = content;
        var lines = view.Add<DialogScrollRect>();
        (lines.Padding, lines.Spacing) = (new(Left: 30, Right: 99, Top: 20, Bottom: 99), 10);

        var first = Add(DialogItemPos.Left, 100);
        var second = Add(DialogItemPos.Right, 50);
        // Across, the left padding 30 and the item's own 5 give 35, mirrored for the right side;
        // the 99s don't enter. Down, the top 20 and the spacing 10 give -30, and the second
        // follows at -30 - 100 - 10 = -140.
        Assert.Equal(new Vector2(35, -30), first.Object.Rect!.AnchoredPosition);
        Assert.Equal(new Vector2(-35, -140), second.Object.Rect!.AnchoredPosition);

        first.Height = 130;
        lines.Resize();
        Assert.Equal(-170, second.Object.Rect!.AnchoredPosition.Y);
        // The second line begins at 170 and is 50 high, which makes 220 without a bottom padding.
        Assert.Equal(220, content.Height);

        lines.Remove(first);
        Assert.Equal(-30, second.Object.Rect!.AnchoredPosition.Y);
        // The line left over ends at 80, so the next begins at 90 after the spacing.
        Assert.Equal(new Vector2(0, -90), Add(DialogItemPos.Central, 40).Object.Rect!.AnchoredPosition);

        lines.Clear();
        Assert.Equal(-30, Add(DialogItemPos.Left, 40).Object.Rect!.AnchoredPosition.Y);

        DefaultDialogItem Add(DialogItemPos side, float height)
        {
            var item = new SceneObject("line").Add<RectTransform>().Object.Add<DefaultDialogItem>();
            (item.Pos, item.Height, item.Padding) = (side, height, 5);
            lines.AddNewItem(item);
            return item;
        }
    }
}
