using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

/// <summary>The open conversation of the chat app, and the list of conversations.</summary>
sealed class ConversationSteps(Driver driver)
{
    [Step("expect lines COUNT", "until the open conversation has so many entries, in view or not")]
    public Condition HasLines(int count) => LinesAre(lines => lines == count);

    [Step("expect lines at least COUNT", "the same for a minimum")]
    public Condition HasAtLeast(int count) => LinesAre(lines => lines >= count);

    [Step("expect bubble TEXT...", "until exactly one bubble in view shows this as plain text, and is large enough for it")]
    public Condition HasBubble(string text) => () =>
    {
        var labels = driver.Visible.Find("BubbleRect/Content").Select(visible => visible.Object.Get<Label>()!);
        var found = labels.Where(label => label.Text == text).ToList();
        if (found is not [var shown]) return $"{found.Count} bubbles show it";
        if (shown.SupportRichText) return "its markup is interpreted";
        return shown.Layout.PreferredHeight(shown.RectTransform.Width) > shown.RectTransform.Height + 1 ? "it overflows" : null;
    };

    [Step("expect unread NAME", "until the list of conversations marks the one with this name as unread")]
    public Condition IsUnread(string name) => HasDot(name, true);

    [Step("expect read NAME", "until it is in the list without a mark")]
    public Condition IsRead(string name) => HasDot(name, false);

    Condition HasDot(string name, bool isMarked) => () =>
    {
        var rows = driver.Visible.Find("pfb.recentcontactitem").Select(visible => visible.Object.Transform);
        var row = rows.FirstOrDefault(row => FindDeepChild.Search(row, "_nameText")?.Get<Label>()?.Text == name);
        if (row is null) return "it is not in the list";
        return FindDeepChild.Search(row, "_redIcon")!.Object.IsActive == isMarked ? null : isMarked ? "it has no mark" : "it is marked";
    };

    static Condition LinesAre(Predicate<int> isExpected) => () =>
    {
        int? lines = FrameStack.Top switch
        {
            ChatPanel panel => panel.LoopList.Count,
            ChatNpcPanel panel => panel.ChatRecords.Count,
            _ => null,
        };
        if (lines is not { } count) return "no conversation is open";
        return isExpected(count) ? null : $"it has {count}";
    };
}
