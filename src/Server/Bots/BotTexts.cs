namespace Kelvarin.Server;

enum Temperament { Neighbour, Duellist, DragonParent, Eater, Dreamer, Sleepyhead }

/// <summary>Three lines between two bots in a room. One without a type suits every room.</summary>
sealed record RoomTalk(RoomType Type, string[] Lines);

/// <summary>Everything that bots write. The texts are in the JSON files beside this one.</summary>
static class BotTexts
{
    const int DaysBetweenPosts = 2;

    /// <summary>Whoever asks, these two are answered as the game and not as a person.</summary>
    const string IdentityAnswer = "我是游戏里的角色，会的话不多。", CrisisAnswer = "我只是游戏角色，帮不了你。请现在就告诉一个你信任的人。";

    sealed record AnswerRow(Temperament Temperament, Topic Topic, string[] Lines, Form Form = Form.Statement);

    /// <summary>Bottles for the parallel world's sea, by the name of their theme.</summary>
    sealed record BottleRow(string Theme, string[] Lines);

    static readonly Dictionary<(Temperament, Intent), string[]> _answers =
        EmbeddedTable.Read<AnswerRow>("Answers").ToDictionary(row => (row.Temperament, new Intent(row.Topic, row.Form)), row => row.Lines);

    /// <summary>One row for each bot, in their order.</summary>
    static readonly string[][] _posts = EmbeddedTable.Read<string[]>("Posts");

    public static IReadOnlyList<RoomTalk> Talks { get; } = EmbeddedTable.Read<RoomTalk>("Talks");
    public static IReadOnlyList<string> Barrages { get; } = EmbeddedTable.Read<string>("Barrages");

    public static IReadOnlyDictionary<string, string[]> Bottles { get; } =
        EmbeddedTable.Read<BottleRow>("Bottles").ToDictionary(row => row.Theme, row => row.Lines);

    public static bool IsOutOfCharacter(string answer) => answer is IdentityAnswer or CrisisAnswer;

    /// <summary>
    /// What a bot knows to say about a line: something on its topic that suits its form, or else something vague that does.
    /// </summary>
    public static Intent Answerable(Temperament temperament, Intent intent)
    {
        // Comfort suits every form.
        if (intent.Topic == Topic.Grief) return new(Topic.Grief);
        if (intent.IsUrgent || _answers.ContainsKey((temperament, intent))) return intent;
        var anyQuestion = intent with { Form = Form.Question };
        bool isQuestion = intent.Form is not (Form.Statement or Form.Request);
        return isQuestion && _answers.ContainsKey((temperament, anyQuestion)) ? anyQuestion : intent with { Topic = Topic.Unsure };
    }

    /// <param name="temperament">The bot's.</param>
    /// <param name="intent">One that is <see cref="Answerable"/>.</param>
    public static string[] LinesOf(Temperament temperament, Intent intent) => intent.Topic switch
    {
        Topic.Crisis => [CrisisAnswer],
        Topic.Identity => [IdentityAnswer],
        _ => _answers[(temperament, intent)],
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
