using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

/// <summary>At size 10 a Chinese character is 10 wide, and lines are 13 apart.</summary>
public sealed class TextMeasuringTests : CoreWorld
{
    Label Label(string text)
    {
        var label = new SceneObject("text").Add<Label>();
        (label.Text, label.FontSize) = (text, 10);
        return label;
    }

    [Theory]
    [InlineData("一二三四五", 51, "一二三四五")]
    [InlineData("一二三四五", 50, "一二三四、")]
    [InlineData("𠀀𠀁𠀂", 25, "𠀀、")]
    [InlineData("👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧", 26, "👨‍👩‍👧、")]
    [InlineData("一二", 5, "、")]
    [InlineData("", 5, "")]
    public void A_text_that_fills_its_width_is_cut_between_characters(string text, float width, string shown)
    {
        var label = Label(text);
        label.Ellipsis(width, "、");
        Assert.Equal(shown, label.Text);
    }

    [Theory]
    [InlineData("一二", 20, 13)]
    [InlineData("一二三四五六", 40, 26)]
    [InlineData("一\n二", 10, 26)]
    public void A_bubble_is_as_wide_as_its_text_up_to_a_limit(string text, float width, float height)
    {
        Label("").CalculateSize(text, 40, out float w, out float h);
        Assert.Equal((width, height), (w, h));
    }

    // Each line but the last takes half the font's line height and the tallest sign; the room is 45 less the size and the reserve.
    [Theory]
    [InlineData("", 3, 3, 10)]
    [InlineData("一二三", 3, 30, 26.5)]
    [InlineData("一二三四", 3, 30, 43)]
    [InlineData("一\n二三\n", 25, 25, 43)]
    public void Without_a_label_lines_break_between_any_two_characters(string text, float known, float widest, float height)
    {
        TextHelper.CalculateSize(Font.Default, 10, FontStyle.Normal, text, 45, 5, ref known, out float h);
        Assert.Equal((widest, height), (known, h));
    }
}
