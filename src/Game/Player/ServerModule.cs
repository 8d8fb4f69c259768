namespace Kelvarin.Game;

public interface IServerModule
{
    /// <summary>The server's day has changed.</summary>
    void DayRefresh();

    /// <summary>The app that belongs to this module has a new level.</summary>
    void OnUpgrade(int newLevel);
}

/// <summary>
/// The player's side of one of the server's modules. It gets the module's messages before whoever awaits them. What the login doesn't
/// bring is loaded when it is first asked for.
/// </summary>
public abstract class ServerModule : IServerModule
{
    public virtual void DayRefresh() { }
    public virtual void OnUpgrade(int newLevel) { }
    public virtual void Dispatch(IUnPackable msg) { }
}
