using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>A player's latest calls, newest first.</summary>
sealed partial class PlayerCallLog
{
    const int MaxRecords = 60;

    [Stored] public List<LoggedCall> Calls = [];

    /// <param name="unheard">Whose newest lines stay; see <see cref="IsWayBack"/>.</param>
    public void Add(LoggedCall call, HashSet<long> unheard)
    {
        Calls.Insert(0, call);
        if (Calls.Count <= MaxRecords) return;
        int oldest = Calls.Count - 1;
        while (IsWayBack(oldest, unheard)) oldest--;
        Calls.RemoveAt(oldest);
    }

    /// <summary>The newest lines, and below them those by which the player can call back somebody who is still unheard.</summary>
    public IEnumerable<LoggedCall> GetFirstPage(int count, HashSet<long> unheard) =>
        Calls.Where((_, index) => index < count || IsWayBack(index, unheard));

    bool IsWayBack(int index, HashSet<long> unheard)
    {
        long caller = Calls[index].OtherId;
        return unheard.Contains(caller) && Calls.FindIndex(call => call.OtherId == caller) == index;
    }
}

/// <param name="OtherId">A player, a bot or a story character.</param>
/// <param name="Time">The server's time in seconds.</param>
[Stored]
readonly partial record struct LoggedCall(int CallId, bool IsCaller, long OtherId, int Time, bool WasConnected)
{
    public CallRecordInfo ToMessage() => new(CallId, IsCaller, OtherId, Time, State: WasConnected ? 1 : 2);
}
