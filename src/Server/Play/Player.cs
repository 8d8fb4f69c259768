namespace Kelvarin.Server;

/// <summary>Somebody with a role in the world, here or away. Modules keep what belongs to a player in classes of their own.</summary>
sealed class Player(ServerState state, long id, Connection? connection)
{
    public long Id => id;

    public bool IsOnline => connection is { IsClosed: false };

    /// <summary>None while the player is away.</summary>
    public Connection? Connection => connection;

    /// <summary>The player's own object of that class. Not for longer than the running work.</summary>
    public T Get<T>() where T : class, new() => state.Get<T>(id);

    public Role Role => Get<Role>();

    /// <summary>Says something unasked; nobody hears it while the player is away.</summary>
    public void Push(IIdUnPackable message) => connection?.Send(message);
}
