using Auxiliary.Utils;

namespace Kelvarin.Game;

/// <summary>A placeholder for the seats of battles between players, which the server doesn't announce yet.</summary>
public static class NetworkSeat
{
    /// <summary>Makes the seat for this kind of match and loads the battle scene. Returns false if the battle can't start.</summary>
    /// <param name="listener">Holds the battle's messages so far. The seat owns it from here on.</param>
    public static bool Start(Rules.MatchType matchType, BattleInitData setup, MessageListener listener)
    {
        Log.Warning($"Battle {setup.BattleId}: there is no seat for a {matchType} match between players");
        listener.Object.Destroy();
        return false;
    }
}
