using NetMsg.App;
using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>A simulated player, so that social features work for one real player. Each has its own online hours.</summary>
/// <param name="From">The hour at which it comes online.</param>
/// <param name="Score">Its ranked-duel score.</param>
sealed record Bot(string Name, int Head, int Frame, int From, int Hours, int Score, Temperament Temperament)
{
    public long Id { get; init; }

    /// <summary>Its position in <see cref="Bots.All"/>.</summary>
    public int Index { get; init; }

    public bool IsOnlineAt(int hour) => (hour - From + 24) % 24 < Hours;

    /// <summary>The next time at which its hours begin.</summary>
    public DateTimeOffset NextArrival(DateTimeOffset now) => now - now.TimeOfDay + TimeSpan.FromHours(now.Hour < From ? From : From + 24);

    /// <summary>Bots are busy for ten minutes now and then.</summary>
    public Profile ProfileAt(DateTimeOffset now, bool isOnline) =>
        new(Id, Name, Head, Frame, isOnline, IsIdle: (now.Hour * 6 + now.Minute / 10 + Id) % 4 != 0, TutorialProgress.End);
}

/// <summary>Whether bots follow their hours, or are all kept online and idle, or offline, from the console.</summary>
enum BotPresence { Clock, Online, Offline }

static class Bots
{
    const long FirstId = 10_000_000_001;

    sealed record RatingRow(int App, int Person, int Star, int Days, string Text);

    static readonly ILookup<int, RatingRow> _ratings = EmbeddedTable.Read<RatingRow>("Ratings").ToLookup(row => row.App);

    public static IReadOnlyList<Bot> All { get; } =
        [.. EmbeddedTable.Read<Bot>("Bots").Select((person, i) => person with { Id = FirstId + i, Index = i })];

    public static Bot? Find(long id) => id >= FirstId && id < FirstId + All.Count ? All[(int)(id - FirstId)] : null;

    /// <summary>So many random bots, and more until two are online at any hour, as far as those not excluded allow.</summary>
    public static List<Bot> Crowd(Random random, int count, List<long> excludedIds)
    {
        var shuffled = random.Shuffled(All.ExceptBy(excludedIds, bot => bot.Id));
        var crowd = shuffled.Take(count).ToList();
        for (int hour = 0; hour < 24; hour++)
        {
            int missing = 2 - crowd.Count(bot => bot.IsOnlineAt(hour));
            crowd.AddRange([.. shuffled.Except(crowd).Where(bot => bot.IsOnlineAt(hour)).Take(missing)]);
        }
        return crowd;
    }

    /// <summary>Returns the bots' ratings of an app, newest first. They are dated from when each bot comes online.</summary>
    public static IEnumerable<EvaluateInfo> RatingsOf(int app, DateTimeOffset now) =>
        from row in _ratings[app]
        orderby row.Days
        let person = All[row.Person - 1]
        let time = now - now.TimeOfDay + TimeSpan.FromDays(-row.Days) + TimeSpan.FromHours(person.From)
            + TimeSpan.FromSeconds(97 * row.Text.Length)
        select new EvaluateInfo(person.Id, row.Star, row.Text, (int)time.ToUnixTimeSeconds());
}
