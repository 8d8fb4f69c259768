namespace Kelvarin.Server;

/// <summary>A player's rooms, conversations and daily counts.</summary>
sealed partial class PlayerChat
{
    /// <summary>The joining time by room id. A deleted room stays until the player has acknowledged it.</summary>
    [Stored] public Dictionary<int, int> Rooms = [];

    /// <summary>By room id: a bit for each reward level claimed today. It outlasts leaving, so joining again earns nothing.</summary>
    [Stored] public Dictionary<int, int> Claims = [];

    /// <summary>By friend: the start of the latest line, for the list of recent contacts.</summary>
    [Stored] public Dictionary<long, DatedText> LastLines = [];
    [Stored] public int PostsToday;
    [Stored] public int ShotsToday;
}

/// <param name="Text">Already sanitized.</param>
/// <param name="Time">The server's time in seconds.</param>
[Stored]
readonly partial record struct DatedText(string Text, int Time)
{
    const int PreviewLength = 40;

    /// <summary>See <see cref="WrongClock"/>.</summary>
    public DatedText Correct(int now) => this with { Time = WrongClock.Correct(Time, now) };

    /// <summary>Short enough for a message that holds one for each conversation.</summary>
    public DatedText Preview() => this with { Text = PlayerText.Truncate(Text, PreviewLength) };
}
