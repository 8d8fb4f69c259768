using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>A player's latest calls, newest first.</summary>
sealed partial class PlayerCallLog
{
    const int MaxRecords = 60;

    [Stored] public List<LoggedCall> Calls = [];

    public void Add(LoggedCall call)
    {
        Calls.Insert(0, call);
        if (Calls.Count > MaxRecords) Calls.RemoveAt(MaxRecords);
    }
}

/// <param name="OtherId">A player, a bot or a story character.</param>
/// <param name="Time">The server's time in seconds.</param>
[Stored]
readonly partial record struct LoggedCall(int CallId, bool IsCaller, long OtherId, int Time, bool WasConnected)
{
    public CallRecordInfo ToMessage() => new(CallId, IsCaller, OtherId, Time, State: WasConnected ? 1 : 2);
}
