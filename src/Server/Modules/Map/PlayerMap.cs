using NetMsg.Map;

namespace Kelvarin.Server;

sealed partial class PlayerMap
{
    /// <summary>Dragon ids by <see cref="FighterPos"/>; 0 is an empty slot. The client needs exactly three.</summary>
    [Stored] public List<int> Fighters = [0, 0, 0];

    /// <summary>The monsters of the last search that haven't been fought.</summary>
    [Stored] public List<StoredTarget> Targets = [];

    /// <summary>Where the client last was, in degrees.</summary>
    [Stored] public float Longitude, Latitude;

    /// <summary>The monster that the player travels to, and when the trip ends in Unix seconds; both 0 without a trip.</summary>
    [Stored] public int TripTarget, TripEnd;

    /// <summary>The full length of that trip.</summary>
    [Stored] public int TripSeconds;

    /// <summary>The monster of the fight that has been started and not paid yet.</summary>
    [Stored] public StoredTarget? Fight;

    /// <summary>Null until it is first needed on that day.</summary>
    [Stored] public QuestInfo? Quest;

    public MapInfo ToMessage() =>
        new(TripTarget, TripEnd, Longitude, Latitude, [.. Fighters], [.. Targets.Select(target => target.ToMessage())]);
}
