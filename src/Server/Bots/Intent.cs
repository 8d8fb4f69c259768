namespace Kelvarin.Server;

/// <summary>What a line is about.</summary>
enum Topic
{
    Crisis, Identity, Grief, Joy, Mood, Loss, Duel, Dragon, Egg, Food, Town, Thanks, Parting, Greeting, Unsure,

    // Lines that answer nothing: to a new friend, to start a conversation, to a room's newcomer and as a room's newcomer.
    NewFriend, Opener, Welcome, Arrival,
}

/// <summary>What a line expects from its answer. The last two are about the listener, and something said earlier.</summary>
enum Form { Statement, How, Where, When, HowMany, YesNo, Question, Request, Speaker, Earlier }

/// <summary>What a bot understands of a line. The words for it are in the JSON files beside this one.</summary>
readonly record struct Intent(Topic Topic, Form Form = Form.Statement)
{
    /// <summary>In a part this short, one character of a topic is enough.</summary>
    const int ShortPart = 4;

    /// <summary>A part this short may be about what was said before it.</summary>
    const int LongestContinuation = 6;

    const string Separators = " \t，。！…～~、；;：:,.!()（）“”";

    /// <param name="Topic">What its words are about. Those of <see cref="Topic.Unsure"/> contain a word of a topic by chance.</param>
    /// <param name="Words">Each counts as many characters as it has.</param>
    /// <param name="Helpers">These count only beside one of the words.</param>
    sealed record TopicRow(Topic Topic, string[] Words, string[]? Helpers);

    /// <param name="Form">The first row with a word in the line decides.</param>
    /// <param name="Words">One of them must occur.</param>
    /// <param name="With">This must occur too.</param>
    sealed record FormRow(Form Form, string[] Words, string With = "");

    static readonly TopicRow[] _topics = EmbeddedTable.Read<TopicRow>("Topics");
    static readonly FormRow[] _forms = EmbeddedTable.Read<FormRow>("Forms");
    static readonly TopicRow[] _urgent = [.. _topics.Where(row => new Intent(row.Topic).IsUrgent)];
    static readonly string[] _falseFriends = _topics.Single(row => row.Topic == Topic.Unsure).Words;

    /// <summary>Answered at once, at any hour, and not in character.</summary>
    public bool IsUrgent => Topic is Topic.Crisis or Topic.Identity;

    /// <summary>A subject that a conversation can stay with.</summary>
    public bool HasSubject => Topic is > Topic.Identity and < Topic.Thanks;

    /// <summary>False for courtesies and for statements on no known topic, if there is another line to answer.</summary>
    public bool NeedsAnswer => Weight > 1;

    /// <summary>
    /// How much it wants an answer. After grief, a question on a known topic comes first, and the speaker and the past are known.
    /// </summary>
    int Weight => this switch
    {
        { Topic: Topic.Grief } => 4,
        { Topic: Topic.Unsure, Form: Form.Statement } => 0,
        { Topic: Topic.Thanks or Topic.Greeting } => 1,
        { Topic: Topic.Unsure, Form: not (Form.Speaker or Form.Earlier) } or { Form: Form.Statement } => 2,
        _ => 3,
    };

    /// <summary>Of the line's parts, the last of those that most want an answer decides.</summary>
    /// <param name="line">What somebody has written.</param>
    /// <param name="subject">The topic that the conversation was about just now, or <see cref="Topic.Unsure"/>.</param>
    public static Intent Of(string line, Topic subject = Topic.Unsure)
    {
        string plain = WithoutFalseFriends(string.Concat(line.Split()));
        bool Occurs(string word) => plain.Contains(word, StringComparison.OrdinalIgnoreCase);
        if (_urgent.FirstOrDefault(row => row.Words.Any(Occurs)) is { } urgent) return new(urgent.Topic);

        var decided = new Intent(Topic.Unsure);
        bool mayContinue = false;
        foreach (string part in PartsOf(line))
        {
            var intent = OfPart(part);
            bool isShort = part.TrimEnd('？').Length <= LongestContinuation;
            // "My dragon doesn't eat, what shall I do?"
            if (isShort && decided.HasSubject && intent is { Topic: Topic.Unsure, Form: not Form.Statement, Weight: 2 })
                intent = intent with { Topic = decided.Topic };
            if (intent.Weight < decided.Weight) continue;
            (decided, mayContinue) = (intent, isShort);
        }
        bool isUnsure = decided is { Topic: Topic.Unsure, Form: Form.Statement or Form.How };
        // Nobody jokes about what follows on bad news.
        return isUnsure && (mayContinue || subject == Topic.Grief) ? decided with { Topic = subject } : decided;
    }

    /// <summary>What a short answer to the questions in this line would be about; <see cref="Topic.Unsure"/> if there are none.</summary>
    public static Topic Asked(string line) => PartsOf(line).Where(part => part.EndsWith('？')).Select(TopicOf)
        .LastOrDefault(topic => new Intent(topic).HasSubject, Topic.Unsure);

    /// <summary>Cuts a line at its punctuation; only question marks stay.</summary>
    static string[] PartsOf(string line) =>
        line.Replace('?', '？').Replace("？", "？ ").Split([.. Separators], StringSplitOptions.RemoveEmptyEntries);

    static Intent OfPart(string part)
    {
        var form = _forms.FirstOrDefault(row => part.Contains(row.With) && row.Words.Any(part.Contains))?.Form ?? Form.Statement;
        if (form is Form.Speaker or Form.Earlier) return new(Topic.Unsure, form);
        return TopicOf(part) switch
        {
            Topic.Thanks => new(Topic.Thanks),
            Topic.Greeting => new(Topic.Greeting),
            // "Are you asleep?" says no good night.
            Topic.Parting => form == Form.Statement ? new(Topic.Parting) : new(Topic.Unsure, form),
            var topic => new(topic, form),
        };
    }

    /// <summary>The topic whose words cover most of the part; none if two cover as much.</summary>
    static Topic TopicOf(string part)
    {
        part = WithoutFalseFriends(part.TrimEnd('？'));
        int best = part.Length <= ShortPart ? 0 : 1;
        var topic = Topic.Unsure;
        foreach (var row in _topics)
        {
            if (!row.Words.Any(part.Contains)) continue;
            int score = Covered(part, [.. row.Words, .. row.Helpers ?? []]);
            if (score == best) topic = Topic.Unsure;
            if (score <= best) continue;
            (topic, best) = (row.Topic, score);
        }
        return topic;
    }

    /// <summary>The number of characters that belong to a word. Words may overlap.</summary>
    static int Covered(string part, string[] words)
    {
        var covered = new HashSet<int>();
        foreach (string word in words)
            for (int at = part.IndexOf(word, StringComparison.Ordinal); at >= 0; at = part.IndexOf(word, at + 1, StringComparison.Ordinal))
                covered.UnionWith(Enumerable.Range(at, word.Length));
        return covered.Count;
    }

    static string WithoutFalseFriends(string text)
    {
        foreach (string word in _falseFriends) text = text.Replace(word, new string('□', word.Length));
        return text;
    }
}
