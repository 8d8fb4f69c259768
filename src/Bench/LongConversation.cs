/*
 * Measures a chat with 10,000 stored lines: two openings, scrolling, and the allocation at rest.
 * Run finds a friend, stores the lines, opens the chat, loads all lines into memory and opens it
 * again before it scrolls. The order matters, since the first opening must find the lines only in
 * the database and the second must find them all loaded. Measured reads the four figures in the
 * order of the report.
 */
using System.Diagnostics;
using System.Numerics;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>A friend chat of 10,000 lines: opened from disk, opened with every line loaded, and scrolled.</summary>
static class LongConversation
{
    const int Lines = 10_000, ScrollFrames = 600;
    const double Frame = 1 / 60.0, MaxOpening = 0.15;

    /// <summary>
    /// Short and long lines are mixed, so the list has to deal with rows of different sizes.
    /// </summary>
    static readonly string[] Texts =
    [
        "在吗？", "今天的龙蛋孵出来了，是一条雷龙，还冲我打了个喷嚏。", "#emoji_002", "好呀，晚上八点决斗场见",
        "我把牌组换了一遍：前排两张守护，后排全是远程，再带一张治疗。打了五局赢了四局，就是遇到毒龙的时候还有点吃力，你有什么办法吗？",
    ];

    [Benchmark("chat")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("long-conversation");
        var (stored, loaded, frame, bytes) = (run[0], run[1], run[2], run[3]);
        return new(Math.Max(stored, loaded) <= MaxOpening && frame <= Frame && bytes == 0,
            $"opens in {stored * 1000:0} ms ({loaded * 1000:0} ms with all lines loaded), scrolls at {frame * 1000:0.0} ms a frame, "
                + $"{bytes:0} bytes at rest", null,
            "a conversation of 10,000 lines opens within 150 ms and scrolls at 60 frames a second in a window of 540 × 960");
    }

    [Run("long-conversation")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        var window = (ChatManager)WindowManager.Show(AppType.Chat)!;
        long friendId = 0;
        // Nothing awaits this call. The loop below draws frames until it has set friendId, where 0
        // means that no friend is known yet.
        FindFriend();
        while (friendId == 0 || !window.IsVisible) phone.Step();
        Store(friendId);
        double stored = MeasureOpening();
        var panel = window.FriendChatPanel;

        // The chat has to be left before it can be opened again; a screen that is still visible
        // and filled could end the wait in MeasureOpening at once.
        FrameStack.Backrack();
        var chat = Player.Current.Chat;
        while (chat.GetFriendChatInfosCount(friendId) < Lines)
        {
            // Ten requests a frame shorten the loading. The loop ends only when the count has
            // reached all 10,000 lines.
            for (int page = 0; page < 10; page++) _ = chat.RefreshFriendChatInfos(friendId, isDragEnd: true);
            phone.Step();
        }
        double loaded = MeasureOpening();

        double frame = Measure.Median(ScrollFrames, () =>
        {
            // Two screens a second, towards the oldest line.
            panel.LoopList.Velocity = new(0, -4000);
            phone.Step();
        });
        // An index above 9,980 means that the list still stands at the newest lines, and the frame
        // times would say nothing about scrolling.
        if (panel.LoopList.Shown[0].Index > Lines - 20) throw new InvalidOperationException("the conversation didn't scroll");
        // Stopped first, so that the 200 frames counted next belong to a list at rest.
        panel.LoopList.Velocity = Vector2.Zero;
        Measure.Report(stored, loaded, frame, Measure.Allocated(200, phone.Step));

        async void FindFriend() => friendId = (await Player.Current.Phone.GetContactInfosAsync())[1];

        double MeasureOpening()
        {
            // The clock starts before the panel is fetched, because fetching it for the first time
            // creates it. The last step after the wait draws a frame with the lines in place.
            long start = Stopwatch.GetTimestamp();
            // The first opening also creates the screen.
            var screen = window.FriendChatPanel;
            screen.Display(friendId);
            while (!screen.IsVisible || screen.LoopList.Count == 0) phone.Step();
            phone.Step();
            return Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
    }

    static void Store(long friendId) => Database.Write(transaction =>
    {
        for (int i = 0; i < Lines; i++)
        {
            var line = new FriendChatData(friendId, new(Texts[i % Texts.Length], i));
            if (i % 2 == 0) line.SayerId = Player.Current.PlayerId;
            Database.SaveFriendChatInfos(transaction, line);
        }
    });
}
