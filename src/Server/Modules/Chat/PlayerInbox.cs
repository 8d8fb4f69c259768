namespace Kelvarin.Server;

/// <summary>The lines from friends that the player's client hasn't acknowledged yet.</summary>
sealed partial class PlayerInbox
{
    /// <summary>By sender. There is no entry once all lines have been acknowledged.</summary>
    [Stored] public Dictionary<long, WaitingLines> Senders = [];

    /// <summary>Lines of an earlier version, oldest first, until the next access moves them into pages.</summary>
    [Stored] public List<InboxLine> Lines = [];
}

/// <summary>One friend's waiting lines. They are numbered from 1, and their texts are in the <see cref="InboxPage"/>s.</summary>
sealed partial class WaitingLines
{
    [Stored] public int Count;
    [Stored] public int LastNumber;

    /// <summary>All lines before it have been acknowledged, and maybe some after it.</summary>
    [Stored] public int FirstNumber = 1;

    /// <summary>The current connection fetches the lines from here to the first that was pushed on it.</summary>
    [Stored] public int NextToFetch = 1;
    [Stored] public int FirstPushed = int.MaxValue;

    /// <summary>The pushes and replies on the current connection that haven't been acknowledged, oldest first.</summary>
    [Stored] public List<LineRange> Deliveries = [];
}

/// <param name="First">The number of the first line.</param>
/// <param name="Last">The number of the last line, which belongs to the range.</param>
[Stored]
readonly partial record struct LineRange(int First, int Last);

/// <summary>Consecutive lines from one friend. Writing a line rewrites one page, however many are waiting.</summary>
sealed partial class InboxPage
{
    const int Size = 20;

    /// <summary>By number.</summary>
    [Stored] public Dictionary<int, DatedText> Lines = [];

    public static string KeyOf(long playerId, long senderId, int number) => $"{playerId}/{senderId}/{(number - 1) / Size}";

    /// <summary>The last number that belongs to the same page.</summary>
    public static int EndOf(int number) => (number - 1) / Size * Size + Size;
}

sealed partial class InboxLine
{
    [Stored] public long SenderId;
    [Stored] public string Text = "";
    [Stored] public int Time;
}
