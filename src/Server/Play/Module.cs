using NetMsg.App;

namespace Kelvarin.Server;

/// <summary>
/// A part of the world with its rules. Every class that derives from this takes part by itself. It answers a request with a public method
/// that takes the player (or the connection, for what comes before the login) and the request, and returns the reply if there is one.
/// </summary>
abstract class Module
{
    /// <summary>Set before anything else happens.</summary>
    public GameWorld World { get; set; } = null!;

    protected T Table<T>() where T : class => World.Tables.Get<T>();

    /// <summary>Once for each player, at the first login after the module was added: what a new player gets.</summary>
    public virtual void OnFirstLogin(Player player) { }

    /// <summary>After each login, when the client knows its player.</summary>
    public virtual void OnLogin(Player player) { }

    /// <summary>The player is gone, whatever the reason.</summary>
    public virtual void OnLogout(Player player) { }

    /// <summary>Once a second for each player who is online.</summary>
    public virtual void OnTick(Player player) { }

    /// <summary>
    /// The first moment of a player's day here. The client has heard its balances before: whoever gives something sends it by mail.
    /// </summary>
    public virtual void OnNewDay(Player player) { }

    /// <summary>The player's dragons have looked at that wallpaper for some hours.</summary>
    public virtual void OnWallpaperHours(Player player, WallpaperCfg wallpaper, int hours) { }

    /// <summary>Whether the player has the dragon or egg that an app of this kind is to stand for.</summary>
    public virtual bool OwnsAppOf(Player player, AppType app, AppExtraInfo extra) => false;

    /// <summary>Whether the player has done what brings an app that the store doesn't sell.</summary>
    public virtual bool HasEarned(Player player, AppType app) => false;

    /// <summary>
    /// Gives a reward if its kind belongs to this module, else returns false. What the client doesn't book itself is told by a push.
    /// </summary>
    public virtual bool Grant(Player player, CompoundReward reward) => false;
}
