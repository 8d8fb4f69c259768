namespace Kelvarin.Server;

/// <summary>The ratings that real players have given one app, stored under the app's table id.</summary>
sealed partial class AppRatings
{
    const int MaxListed = 50;

    /// <summary>Totals over all ratings, including those that are no longer listed.</summary>
    [Stored] public int Count;
    [Stored] public int Stars;

    /// <summary>Newest first.</summary>
    [Stored] public List<ListedRating> Latest = [];

    public void Add(long playerId, Rating rating)
    {
        Count++;
        Stars += rating.Star;
        Latest.Insert(0, new(playerId, rating));
        if (Latest.Count > MaxListed) Latest.RemoveAt(MaxListed);
    }
}

[Stored]
readonly partial record struct ListedRating(long PlayerId, Rating Rating);
