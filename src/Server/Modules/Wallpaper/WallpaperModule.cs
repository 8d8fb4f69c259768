/*
 * Turns the time that has passed since EnjoyedUntil into whole bonus hours and passes them, with
 * the current wallpaper's row, to the OnWallpaperHours of each module. Login and tick share
 * GrantBonus, so hours spent offline are made up at the next login. EnjoyedUntil has to be set at
 * the first login before GrantBonus runs, or the hours would be counted from 1970.
 */
using System.Collections.Specialized;
using NetMsg.App;
using NetMsg.Wallpaper;

namespace Kelvarin.Server;

sealed partial class CurrentWallpaper
{
    [Stored] public int Id = 1;

    /// <summary>The time, in Unix seconds, up to which the wallpaper bonus has been granted; 0 before the first login.</summary>
    [Stored] public int EnjoyedUntil;
}

/// <summary>The home page's wallpaper, which gives dragons of its element an hourly bonus.</summary>
sealed class WallpaperModule : Module
{
    const int Hour = 3600;

    public override void OnFirstLogin(Player player) => player.Get<CurrentWallpaper>().EnjoyedUntil = World.Now;

    public override void LimitWaits(Player player)
    {
        var wallpaper = player.Get<CurrentWallpaper>();
        // If the world's clock was set back, a mark in the future would hold back the bonus until
        // the clock caught up with it.
        wallpaper.EnjoyedUntil = Math.Min(wallpaper.EnjoyedUntil, World.Now);
    }

    public override void OnLogin(Player player) => GrantBonus(player);

    public override void OnTick(Player player) => GrantBonus(player);

    void GrantBonus(Player player)
    {
        var wallpaper = player.Get<CurrentWallpaper>();
        int hours = (World.Now - wallpaper.EnjoyedUntil) / Hour;
        if (hours <= 0) return;
        // Moves on by whole hours only, so the remainder counts towards the next one: after 9000
        // seconds, 2 hours are granted and 1800 seconds stay.
        wallpaper.EnjoyedUntil += hours * Hour;
        foreach (var module in World.Modules) module.OnWallpaperHours(player, Table<WallpaperCfgs>()[wallpaper.Id]!, hours);
        player.Push(new ApplyWallpaperEffectP(wallpaper.Id, hours));
    }

    /// <summary>
    /// Only moves the mark back, by 7200 seconds for 2 hours; the next GrantBonus then pays them
    /// out.
    /// </summary>
    [Command("grants the wallpaper's bonus for a number of hours")]
    public void WallpaperHours(Player player, int hours) => player.Get<CurrentWallpaper>().EnjoyedUntil -= hours * Hour;

    [Command("sets the wallpaper, even a locked one")]
    public void Wallpaper(Player player, int id)
    {
        if (Table<WallpaperCfgs>()[id] is null) return;
        player.Get<CurrentWallpaper>().Id = id;
        GetCurrent(player, new());
    }

    public void GetCurrent(Player player, GetCurrWallpaperQ _) => player.Push(new GetCurrWallpaperP(player.Get<CurrentWallpaper>().Id));

    static bool IsUnlocked(Player player, WallpaperCfg wallpaper) =>
        wallpaper.IsUnlockedAt(player.Get<PlayerApps>().LevelOf(AppType.Wallpaper));

    public GetWallpaperInfoP GetUnlocked(Player player, GetWallpaperInfoQ _)
    {
        int mask = 0;
        // The bit number is the wallpaper's id, so ids 1 and 3 give 2 + 8 = 10. Ids must stay from
        // 0 to 31, because an int shift wraps at 32.
        foreach (var wallpaper in Table<WallpaperCfgs>().Table)
            if (IsUnlocked(player, wallpaper)) mask |= 1 << wallpaper.Id;
        return new(Hour, new BitVector32(mask));
    }

    public ChangeWallpaperP Change(Player player, ChangeWallpaperQ request)
    {
        var current = player.Get<CurrentWallpaper>();
        if (current.Id == request.WallpaperId) return new(ChangeWallpaperResult.NoChange);
        if (Table<WallpaperCfgs>()[request.WallpaperId] is not { } wallpaper || !IsUnlocked(player, wallpaper))
            return new(ChangeWallpaperResult.Locked);
        current.Id = wallpaper.Id;
        return new(ChangeWallpaperResult.Success);
    }
}
