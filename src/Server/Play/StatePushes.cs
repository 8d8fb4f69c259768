namespace Kelvarin.Server;

/// <summary>
/// Pushes whole states to one client, such as all dragons after their healing at midnight. The client stores such a push over its own
/// latest changes, whose requests may still be on their way. So for some seconds, each request that changes the state is followed by the
/// new one.
/// </summary>
sealed class StatePushes(Connection connection, TimeProvider clock)
{
    /// <summary>Real time within which a push and a request can cross.</summary>
    static readonly TimeSpan CrossingTime = TimeSpan.FromSeconds(5);

    sealed record Pushed(Func<IIdUnPackable> Read, byte[] Frame, long At);

    readonly Dictionary<Type, Pushed> _recent = [];

    /// <param name="read">Creates the message from the current state.</param>
    public void Push(Func<IIdUnPackable> read)
    {
        var message = read();
        byte[] frame = Connection.Encode(message).ToArray();
        connection.Send(frame);
        _recent[message.GetType()] = new(read, frame, clock.GetTimestamp());
    }

    /// <summary>Pushes the recent states that have changed since. Call this after each request.</summary>
    public void PushChanges()
    {
        if (connection.IsClosed) return;
        foreach (var (type, pushed) in _recent.ToArray())
        {
            if (clock.GetElapsedTime(pushed.At) > CrossingTime) _recent.Remove(type);
            else if (!Connection.Encode(pushed.Read()).SequenceEqual(pushed.Frame)) Push(pushed.Read);
        }
    }
}
