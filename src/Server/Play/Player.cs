namespace Kelvarin.Server;

/// <summary>A player, online or not. Modules store their per-player data in classes of their own; see <see cref="Get{T}"/>.</summary>
sealed class Player(ServerState state, long id, Connection? connection)
{
    public long Id => id;

    public bool IsOnline => connection is { IsClosed: false };

    /// <summary>Null while the player is offline.</summary>
    public Connection? Connection => connection;

    /// <summary>Returns the player's stored object of this class. Don't keep it beyond the current work item.</summary>
    public T Get<T>() where T : class, new() => state.Get<T>(id);

    public Role Role => Get<Role>();

    /// <summary>Sends an unsolicited message; does nothing while the player is offline.</summary>
    public void Push(IIdUnPackable message) => connection?.Send(message);

    /// <summary>Like <see cref="Push"/>, for a whole state that the client may be changing too; see <see cref="StatePushes"/>.</summary>
    public void PushState(Func<IIdUnPackable> read) => connection?.States.Push(read);
}
