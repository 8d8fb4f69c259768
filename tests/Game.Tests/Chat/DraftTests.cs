/*
 * Checks that a Draft puts refused lines before the text typed since, in their old order, and only
 * after the last answer: -+- drops the accepted 二 and gives 一 三 后来.
 */
namespace Kelvarin.Game.Tests;

public sealed class DraftTests
{
    /// <summary>In the answers, + accepts a line and - refuses it.</summary>
    [Theory]
    [InlineData("+++", "后来")]
    [InlineData("---", "一 二 三 后来")]
    [InlineData("-+-", "一 三 后来")]
    [InlineData("+-+", "二 后来")]
    [InlineData("--", "后来")]
    public void Refused_lines_come_back_in_order_once_all_are_answered(string answers, string text)
    {
        // Three lines wait, so the two answers of the last case leave the text as it is.
        var draft = new Draft { Unanswered = ["一", "二", "三"], Text = "后来" };
        foreach (char answer in answers)
        {
            if (answer == '+') draft.OnAccepted();
            else draft.OnRefused();
        }
        Assert.Equal(text, draft.Text);
    }
}
