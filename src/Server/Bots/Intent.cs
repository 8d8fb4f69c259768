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

    /// <summary>A part this short may answer a question.</summary>
    const int LongestAnswer = 6;

    const string Separators = " \t，。！…～~、；;：:,.!()（）“”";

    /// <summary>Not commas, spaces and dots: in a chat, each of them is only a pause.</summary>
    const string SentenceEnds = "。！？!?";

    /// <summary>A part made up of these, such as "what now?" or "it too", names nothing itself and is about what was said before.</summary>
    const string Pronouns = "怎么样办咋为什啥然后来呢它他她我也是这那就还要等多久几天时候啊呀？";

    /// <param name="Topic">What its words are about. Those of <see cref="Topic.Unsure"/> contain a word of a topic by chance.</param>
    /// <param name="Words">Each counts as many characters as it has.</param>
    /// <param name="Helpers">These count only beside one of the words.</param>
    /// <param name="Pairs">Of a grave topic or a mood: words that tell it only together, or unless an exception hides them.</param>
    /// <param name="Exceptions">Of <see cref="Topic.Unsure"/>: exaggerations and others that never count in a pair.</param>
    /// <param name="Kills">Of <see cref="Topic.Unsure"/>: exceptions too, unless somebody does it to themselves.</param>
    sealed record TopicRow(Topic Topic, string[] Words, string[]? Helpers, WordPair[]? Pairs, string[]? Exceptions, string[]? Kills);

    /// <param name="Words">One of them must occur.</param>
    /// <param name="Then">One of these must follow, with anything in between. Without them, a word is enough.</param>
    /// <param name="Unless">None of these may occur.</param>
    sealed record WordPair(string[] Words, string[]? Then, string[]? Unless)
    {
        public bool IsIn(string text) => !Array.Exists(Unless ?? [], text.Contains) && Array.Exists(Words, word =>
        {
            int at = text.IndexOf(word, StringComparison.Ordinal);
            return at >= 0 && (Then is null || Array.Exists(Then, text[(at + word.Length)..].Contains));
        });
    }

    /// <param name="Form">The first row with a word in the line decides.</param>
    /// <param name="Words">One of them must occur.</param>
    /// <param name="With">This must occur too.</param>
    sealed record FormRow(Form Form, string[] Words, string With = "");

    /// <summary>"Kill myself" and "… myself to death".</summary>
    static readonly string[] _toOneself = ["死自己", "把自己"];

    static readonly TopicRow[] _topics = EmbeddedTable.Read<TopicRow>("Topics");
    static readonly FormRow[] _forms = EmbeddedTable.Read<FormRow>("Forms");
    static readonly TopicRow[] _grave = [.. _topics.Where(row => new Intent(row.Topic).IsGrave)];
    static readonly TopicRow _unsure = _topics.Single(row => row.Topic == Topic.Unsure);
    static readonly TopicRow _mood = _topics.Single(row => row.Topic == Topic.Mood);

    /// <summary>Answered at once, at any hour, and not in character.</summary>
    public bool IsUrgent => Topic is Topic.Crisis or Topic.Identity;

    /// <summary>A subject that a conversation can stay with. Joy isn't one: what follows may be anything but good news.</summary>
    public bool HasSubject => Topic is Topic.Crisis or (> Topic.Identity and < Topic.Thanks and not Topic.Joy);

    /// <summary>False for courtesies and for statements on no known topic, if there is another line to answer.</summary>
    public bool NeedsAnswer => Weight > 1;

    /// <summary>Decides its whole line, wherever it stands in it, and is answered at any hour.</summary>
    public bool IsGrave => IsUrgent || Topic == Topic.Grief;

    /// <summary>How much it wants an answer. A question on a known topic comes first, and the speaker and the past are known.</summary>
    int Weight => this switch
    {
        { IsGrave: true } => 4,
        { Topic: Topic.Unsure, Form: Form.Statement } => 0,
        { Topic: Topic.Thanks or Topic.Greeting } => 1,
        { Topic: Topic.Unsure, Form: not (Form.Speaker or Form.Earlier) } or { Form: Form.Statement } => 2,
        _ => 3,
    };

    /// <summary>A grave topic decides at once. Otherwise, of the line's parts, the last of those that most want an answer does.</summary>
    /// <param name="line">What somebody has written.</param>
    /// <param name="subject">The topic that the conversation was about just now, or <see cref="Topic.Unsure"/>.</param>
    /// <param name="isAnswer">Whether the listener has just asked about this subject.</param>
    public static Intent Of(string line, Topic subject = Topic.Unsure, bool isAnswer = false)
    {
        if (Array.Find(_grave, row => Tells(line, row)) is { } grave) return new(grave.Topic);

        var decided = new Intent(Topic.Unsure);
        bool mayContinue = false;
        foreach (string part in PartsOf(line))
        {
            var intent = OfPart(part);
            bool namesNothing = part.All(Pronouns.Contains);
            // "My dragon doesn't eat, what shall I do?"
            if (namesNothing && decided.HasSubject && intent is { Topic: Topic.Unsure, Form: not Form.Statement, Weight: 2 })
                intent = intent with { Topic = decided.Topic };
            if (intent.Weight < decided.Weight) continue;
            decided = intent;
            mayContinue = namesNothing
                ? intent.Form is Form.Statement or Form.How or Form.Question
                : isAnswer && intent.Form == Form.Statement && part.Length <= LongestAnswer;
        }
        // "He was drinking, I hid" isn't about drinks.
        if (HasPair(line, _mood)) decided = decided with { Topic = Topic.Mood };
        // Nobody jokes about what follows on a cry for help or bad news. "Goodbye" and "thank you" are no change of subject.
        if (subject is Topic.Crisis or Topic.Grief && (!decided.HasSubject || decided.Topic == Topic.Mood)) return new(Topic.Grief);
        return decided.Topic == Topic.Unsure && mayContinue ? decided with { Topic = subject } : decided;
    }

    /// <summary>What a short answer to the questions in this line would be about; <see cref="Topic.Unsure"/> if there are none.</summary>
    public static Topic Asked(string line) => PartsOf(line).Where(part => part.EndsWith('？')).Select(TopicOf)
        .LastOrDefault(topic => new Intent(topic).HasSubject, Topic.Unsure);

    /// <summary>Whether the line has a word or a pair of this topic; spaces within them don't matter.</summary>
    static bool Tells(string line, TopicRow row)
    {
        string joined = string.Concat(Hide(_unsure.Words, line).Split());
        return Array.Exists(row.Words, word => joined.Contains(word, StringComparison.OrdinalIgnoreCase)) || HasPair(line, row);
    }

    static bool HasPair(string line, TopicRow row)
    {
        line = Hide(_unsure.Words, line);
        // "Living … is pointless" is one thought, but "Mum is calling, gone" is two.
        string[] clauses = row.Topic == Topic.Grief ? PartsOf(line) : string.Concat(line.Split()).Split([.. SentenceEnds]);
        clauses = Array.ConvertAll(clauses, HideExceptions);
        return Array.Exists(row.Pairs ?? [], pair => Array.Exists(clauses, pair.IsIn));
    }

    static string HideExceptions(string clause)
    {
        // "I want to kill me myself" needs no words of its own.
        clause = Hide(_unsure.Exceptions!, clause.Replace("我自己", "自己"));
        return Array.Exists(_toOneself, clause.Contains) ? clause : Hide(_unsure.Kills!, clause);
    }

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
        part = Hide(_unsure.Words, part.TrimEnd('？'));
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

    static string Hide(string[] words, string text)
    {
        foreach (string word in words)
            if (text.Contains(word)) text = text.Replace(word, new string('□', word.Length));
        return text;
    }
}
