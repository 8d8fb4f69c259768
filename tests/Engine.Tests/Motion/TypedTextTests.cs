/*
 * Checks TypeTo, which shows a label's text bit by bit as a tween. GoTo jumps to a moment and sets
 * the text at once, so most checks need no frame; the middle test also lets time run. Tags take no
 * typing time and must stay balanced at every moment.
 */
namespace Kelvarin.Engine.Tests;

public class TypedTextTests
{
    /// <summary>
    /// The length in seconds equals the number of typed units, so GoTo(2) means two of them. Tags
    /// opened so far are closed and later ones left out; a tag without its partner counts as plain
    /// text. The emoji takes two units but is never shown by half.
    /// </summary>
    [Theory]
    [InlineData("你好，世界", 5, 2, "你好")]
    [InlineData("a<color=#FF0000>红b</color>c", 4, 1, "a")]
    [InlineData("a<color=#FF0000>红b</color>c", 4, 2, "a<color=#FF0000>红</color>")]
    [InlineData("a<color=#FF0000>红b</color>c", 4, 4, "a<color=#FF0000>红b</color>c")]
    [InlineData("<b>x<i>yz</i></b>", 3, 2, "<b>x<i>y</i></b>")]
    [InlineData("<b>x<i>yz</i></b>", 3, 1, "<b>x</b>")]
    [InlineData("1 < 2 <b>", 9, 3, "1 <")]
    [InlineData("😀!", 3, 1, "😀")]
    [InlineData("", 1, 1, "")]
    public void Whole_tags_surround_what_is_typed(string text, int length, int typed, string shown)
    {
        using var world = new World(new ManualTime());
        var label = new SceneObject("line").Add<Label>();
        label.TypeTo(text, length).GoTo(typed);
        Assert.Equal(shown, label.Text);
    }

    [Fact]
    public void A_label_types_its_text_and_counts_its_numbers()
    {
        var time = new ManualTime();
        using var world = new World(time);
        var label = new SceneObject("line").Add<Label>();
        var number = new SceneObject("number").Add<Label>();
        var typing = label.TypeTo("0123456789", 1);
        number.TypeTo("+ 250", 1, Scramble.Digits);
        world.NextFrame();
        Assert.Equal("", label.Text);
        time.Advance(0.3);
        world.NextFrame();
        Assert.Equal("012", label.Text);
        // Scrambling replaces digits while the sign, the space and the length stay.
        Assert.Equal(('+', ' ', 5), (number.Text[0], number.Text[1], number.Text.Length));
        typing.GoTo(0.7f);
        Assert.Equal("0123456", label.Text);
        // NextFrame sits in the loop's step, so it runs after each advance; 1.2 seconds pass the
        // end.
        for (int i = 0; i < 4; i++, world.NextFrame()) time.Advance(0.3);
        Assert.Equal(("0123456789", "+ 250"), (label.Text, number.Text));
    }

    [Fact]
    public void No_character_changes_its_line_when_the_typing_ends()
    {
        using var world = new World(new ManualTime());
        var label = new SceneObject("line").Add<Label>();
        (label.FontSize, label.Layout.Area) = (10, new(0, 0, 40, 100));
        var typing = label.TypeTo("一二三四五", 5);
        foreach (int typed in (int[])[4, 5])
        {
            typing.GoTo(typed);
            Assert.Equal(0, label.Layout.LineOf(new(3)));
        }
    }
}
