namespace Kelvarin.Game;

public interface IServerModule
{
    /// <summary>The server's day has changed.</summary>
    void DayRefresh();

    /// <summary>The app that belongs to this module has a new level.</summary>
    void OnUpgrade(int newLevel);
}

/// <summary>
/// The client side of a server module. It receives the module's messages before any awaiter. Data that the login doesn't include is loaded
/// on first use.
/// </summary>
public abstract class ServerModule : IServerModule
{
    public virtual void DayRefresh() { }
    public virtual void OnUpgrade(int newLevel) { }

    /// <param name="request">The request that the message answers; null for a push.</param>
    public virtual void Dispatch(IUnPackable msg, IServerCallbackable? request) { }
}
