using NetMsg.App;
using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>A simulated player, so that social features work for one real player. Each has its own online hours.</summary>
/// <param name="From">The hour at which it comes online.</param>
/// <param name="Score">Its ranked-duel score.</param>
sealed record Bot(string Name, int Head, int Frame, int From, int Hours, int Score)
{
    public long Id { get; init; }

    public Profile ProfileAt(DateTimeOffset now)
    {
        bool isOnline = (now.Hour - From + 24) % 24 < Hours;
        // Bots are busy for ten minutes now and then.
        return new(Id, Name, Head, Frame, isOnline, IsIdle: (now.Hour * 6 + now.Minute / 10 + Id) % 4 != 0, TutorialProgress.End);
    }
}

static class Bots
{
    const long FirstId = 10_000_000_001;

    sealed record RatingRow(int App, int Person, int Star, int Days, string Text);

    static readonly ILookup<int, RatingRow> _ratings = EmbeddedTable.Read<RatingRow>("Ratings").ToLookup(row => row.App);

    public static IReadOnlyList<Bot> All { get; } =
        [.. EmbeddedTable.Read<Bot>("Bots").Select((person, i) => person with { Id = FirstId + i })];

    public static Bot? Find(long id) => id >= FirstId && id < FirstId + All.Count ? All[(int)(id - FirstId)] : null;

    /// <summary>Returns the bots' ratings of an app, newest first. They are dated from when each bot comes online.</summary>
    public static IEnumerable<EvaluateInfo> RatingsOf(int app, DateTimeOffset now) =>
        from row in _ratings[app]
        orderby row.Days
        let person = All[row.Person - 1]
        let time = now - now.TimeOfDay + TimeSpan.FromDays(-row.Days) + TimeSpan.FromHours(person.From)
            + TimeSpan.FromSeconds(97 * row.Text.Length)
        select new EvaluateInfo(person.Id, row.Star, row.Text, (int)time.ToUnixTimeSeconds());
}
