using NetMsg.App;

namespace Kelvarin.Game;

public interface IServerModule
{
    /// <summary>The server's day has changed.</summary>
    void DayRefresh();

    /// <summary>The app that belongs to this module has a new level.</summary>
    void OnUpgrade(int newLevel);
}

/// <summary>
/// The client side of a server module, which lives as long as the login. It receives the module's messages before any awaiter. Data that
/// the login doesn't include is loaded on first use, or in <see cref="OnLogin"/> if it raises a red dot. Declare it as a property of
/// <see cref="Player"/>, in the feature's own folder.
/// </summary>
/// <param name="module">The module whose messages it receives.</param>
/// <param name="app">The app whose upgrades it is told, in <see cref="OnUpgrade"/>.</param>
public abstract class ServerModule(ModuleEnum module, AppType app = AppType.Invalid) : IServerModule
{
    internal ModuleEnum ModuleEnum => module;
    internal AppType AppType => app;

    /// <summary>The player's data has arrived.</summary>
    public virtual void OnLogin() { }

    public virtual void DayRefresh() { }
    public virtual void OnUpgrade(int newLevel) { }

    /// <param name="request">The request that the message answers; null for a push.</param>
    public virtual void Dispatch(IUnPackable msg, IServerCallbackable? request) { }
}
