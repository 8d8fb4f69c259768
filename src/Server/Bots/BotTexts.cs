namespace Kelvarin.Server;

enum Temperament { Neighbour, Duellist, DragonParent, Eater, Dreamer, Sleepyhead }

/// <summary>What a bot's line is about.</summary>
enum Topic
{
    Crisis, Identity, Mood, Loss, Duel, Dragon, Food, Town, Thanks, Parting, Greeting, Fallback,

    // Lines that answer nothing: to a new friend, to start a conversation, to a room's newcomer and as a room's newcomer.
    NewFriend, Opener, Welcome, Arrival,
}

/// <summary>Three lines between two bots in a room. One without a type suits every room.</summary>
sealed record RoomTalk(RoomType Type, string[] Lines);

/// <summary>Everything that bots write. The texts are in the JSON files beside this one.</summary>
static class BotTexts
{
    const int DaysBetweenPosts = 2;

    /// <summary>Whoever asks, these two are answered as the game and not as a person.</summary>
    const string IdentityAnswer = "我是游戏里的角色，会的话不多。", CrisisAnswer = "我只是游戏角色，帮不了你。请现在就告诉一个你信任的人。";

    /// <summary>The first topic with a key word in the line wins.</summary>
    static readonly (Topic Topic, string[] Words)[] KeyWords =
    [
        (Topic.Crisis, ["不想活", "自杀", "轻生", "自残", "活不下去", "活着没意思", "结束生命"]),
        (Topic.Identity, ["真人", "机器人", "人工智能"]),
        (Topic.Mood, ["累", "烦", "难过"]),
        (Topic.Loss, ["输了"]),
        (Topic.Duel, ["决斗", "卡", "输", "赢"]),
        (Topic.Dragon, ["龙", "蛋"]),
        (Topic.Food, ["吃", "饿"]),
        (Topic.Town, ["灯", "小舟"]),
        (Topic.Thanks, ["谢"]),
        (Topic.Parting, ["晚安", "拜", "再见"]),
        (Topic.Greeting, ["你好", "在吗", "大家好", "早上好", "晚上好", "嗨", "哈喽"]),
    ];

    /// <summary>Everyday words that contain a key word but aren't about its topic: 拜托 is no parting.</summary>
    static readonly string[] FalseFriends = ["拜托", "礼拜", "麻烦", "积累", "累计", "输入", "蛋糕", "鸡蛋", "小龙虾", "打卡", "卡住"];

    sealed record AnswerRow(Temperament Temperament, Topic Topic, string[] Lines);

    /// <summary>Bottles for the parallel world's sea, by the name of their theme.</summary>
    sealed record BottleRow(string Theme, string[] Lines);

    static readonly Dictionary<(Temperament, Topic), string[]> _answers =
        EmbeddedTable.Read<AnswerRow>("Answers").ToDictionary(row => (row.Temperament, row.Topic), row => row.Lines);

    /// <summary>One row for each bot, in their order.</summary>
    static readonly string[][] _posts = EmbeddedTable.Read<string[]>("Posts");

    public static IReadOnlyList<RoomTalk> Talks { get; } = EmbeddedTable.Read<RoomTalk>("Talks");
    public static IReadOnlyList<string> Barrages { get; } = EmbeddedTable.Read<string>("Barrages");

    public static IReadOnlyDictionary<string, string[]> Bottles { get; } =
        EmbeddedTable.Read<BottleRow>("Bottles").ToDictionary(row => row.Theme, row => row.Lines);

    public static Topic TopicOf(string line)
    {
        foreach (string word in FalseFriends) line = line.Replace(word, " ");
        return KeyWords.FirstOrDefault(key => key.Words.Any(line.Contains), (Topic.Fallback, [])).Item1;
    }

    public static bool IsOutOfCharacter(string answer) => answer is IdentityAnswer or CrisisAnswer;

    public static string[] LinesOf(Temperament temperament, Topic topic) => topic switch
    {
        Topic.Crisis => [CrisisAnswer],
        Topic.Identity => [IdentityAnswer],
        _ => _answers[(temperament, topic)],
    };

    /// <summary>
    /// A bot's posts, newest first. It posts every other day during its hours and takes its texts in turn; each text shows only once.
    /// </summary>
    public static IEnumerable<DatedText> PostsOf(Bot bot, DateTimeOffset now)
    {
        string[] texts = _posts[bot.Index];
        var posts =
            from daysAgo in Enumerable.Range(0, (texts.Length + 2) * DaysBetweenPosts)
            let midnight = (now - now.TimeOfDay).AddDays(-daysAgo)
            let day = DateOnly.FromDateTime(midnight.DateTime).DayNumber + bot.Index
            where day % DaysBetweenPosts == 0
            let time = midnight.AddHours(bot.From).AddMinutes((day * 97L + bot.Index * 131) % (bot.Hours * 60))
            where time <= now
            select new DatedText(texts[day / DaysBetweenPosts % texts.Length], (int)time.ToUnixTimeSeconds());
        return posts.Take(texts.Length);
    }
}
