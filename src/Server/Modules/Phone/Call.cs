namespace Kelvarin.Server;

/// <summary>A call that is ringing or in progress.</summary>
sealed class Call(int id, long callerId, long calleeId, int startedAt)
{
    public int Id => id;
    public long CallerId => callerId;
    public long CalleeId => calleeId;

    /// <summary>The server's time in seconds.</summary>
    public int StartedAt => startedAt;
    public bool IsAnswered { get; set; }

    /// <summary>The quiz question that the callee hasn't answered yet, or 0.</summary>
    public int OpenQuestion { get; set; }

    /// <summary>All quiz questions so far.</summary>
    public List<int> Asked { get; } = [];

    public long OtherSide(long playerId) => playerId == callerId ? calleeId : callerId;
}
