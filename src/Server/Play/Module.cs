using NetMsg.App;

namespace Kelvarin.Server;

/// <summary>
/// Base of the server's features; subclasses are discovered automatically. A request handler is a public method that takes the player (or
/// the connection, before the login) and the request, and returns the reply if there is one.
/// </summary>
abstract class Module
{
    /// <summary>Set before any other member is called.</summary>
    public GameWorld World { get; set; } = null!;

    protected T Table<T>() where T : class => World.Tables.Get<T>();

    /// <summary>Called once per player, at the first login after the module was added. Grant starting items here.</summary>
    public virtual void OnFirstLogin(Player player) { }

    /// <summary>Called at each login, before the client receives its player data. Don't push anything here.</summary>
    public virtual void OnBeforeLogin(Player player) { }

    /// <summary>Called after each login, once the client has received its player data.</summary>
    public virtual void OnLogin(Player player) { }

    /// <summary>
    /// Called after each login, and when the machine's clock was set back while the player is online: end every wait that would now take
    /// longer than its full length (see <see cref="Cooldown"/>), correct dates in the future (see <see cref="WrongClock"/>), and push what
    /// the client shows of both.
    /// </summary>
    public virtual void LimitWaits(Player player) { }

    /// <summary>Called when the player logs out or is disconnected.</summary>
    public virtual void OnLogout(Player player) { }

    /// <summary>Called once per second, for what belongs to no single player.</summary>
    public virtual void OnWorldTick() { }

    /// <summary>Called once per second for each online player.</summary>
    public virtual void OnTick(Player player) { }

    /// <summary>Called when a player's new day starts. The client already has its balances by then, so send rewards by mail.</summary>
    public virtual void OnNewDay(Player player) { }

    /// <summary>Called when a wallpaper has been shown for further full hours, to grant its bonus to the player's dragons.</summary>
    public virtual void OnWallpaperHours(Player player, WallpaperCfg wallpaper, int hours) { }

    /// <summary>Whether the player owns the dragon or egg that an app of this type would represent.</summary>
    public virtual bool OwnsAppOf(Player player, AppType app, AppExtraInfo extra) => false;

    /// <summary>Whether the player has earned an app that the store doesn't sell.</summary>
    public virtual bool HasEarned(Player player, AppType app) => false;

    /// <summary>
    /// Grants a reward, or returns false if this module doesn't handle its kind. Push whatever the client doesn't apply itself.
    /// </summary>
    public virtual bool Grant(Player player, CompoundReward reward) => false;
}
