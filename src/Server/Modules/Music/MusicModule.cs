using System.Collections.Specialized;
using NetMsg.App;
using NetMsg.Music;
using NetMsg.Setting;

namespace Kelvarin.Server;

[StoredName("PlayerMusic", Aliases = ["Jukebox"])]
sealed partial class PlayerMusic
{
    /// <summary>The current track; 0 for silence.</summary>
    [Stored] public int Track = 1;

    /// <summary>True from a paid pinball start until its reward.</summary>
    [Stored] public bool IsPinballPaid;

    /// <summary>The time, in Unix seconds, at which honest play would have earned all rewards that had no paid start.</summary>
    [Stored] public int FreePinballEarnedAt;
}

/// <summary>The home page's music, and the pinball table of each track.</summary>
sealed class MusicModule : Module
{
    // Honest play stays well below these rates; the allowance covers a run of short games.
    const int MinFreeGameSeconds = 30, MaxFreeGoldPerSecond = 10, FreeAllowanceSeconds = 600;

    static readonly Cooldown _longestWait = new(2 * FreeAllowanceSeconds);

    public void GetCurrent(Player player, GetCurrMusicQ _) => player.Push(new GetCurrMusicP(player.Get<PlayerMusic>().Track));

    public GetMusicInfoP GetUnlocked(Player player, GetMusicInfoQ _) => new(new BitVector32(UnlockedMask(player)));

    /// <summary>Returns the mask of the tracks unlocked at the app's level.</summary>
    int UnlockedMask(Player player) =>
        Table<MusicCfgs>()._unlockByLevel
            .Take(player.Get<PlayerApps>().LimitLevelOf(AppType.Music))
            .SelectMany(tracks => tracks)
            .Aggregate(0, (mask, track) => mask | 1 << track);

    public void Play(Player player, PlayMusicQ request)
    {
        if (Table<MusicCfgs>()[request.MusicId] is not null && (UnlockedMask(player) & 1 << request.MusicId) != 0)
            player.Get<PlayerMusic>().Track = request.MusicId;
    }

    public void Stop(Player player, StopMusicQ _) => player.Get<PlayerMusic>().Track = 0;

    public void StartPinball(Player player, StartQ _) =>
        player.Get<PlayerMusic>().IsPinballPaid = World.Module<PlayerModule>().TakeStamina(player, Table<MusicCfgs>().PinballPowerCost);

    public void Revive(Player player, ReStartQ _) =>
        World.Module<PlayerModule>().TakeStamina(player, Table<PinballManagerCfg>().RevivePrice);

    /// <summary>Grants a game's reward, within limits: once for each paid start, and otherwise at a limited rate.</summary>
    public void EndPinball(Player player, GetRewardQ request)
    {
        var music = player.Get<PlayerMusic>();
        int gold = PinballReward.LimitGold(request.Gold), earned = gold;
        var foods = new List<(int Id, int Number)>();
        foreach (var food in request.Foods.DistinctBy(food => food.FoodId))
        {
            int number = PinballReward.LimitFood(food.Number);
            if (PinballReward.CostOf(food.FoodId, number, Table<PinballManagerCfg>(), Table<PinballShopCfgs>()) is not { } cost) continue;
            // Whatever was spent had to be earned in the same round.
            if (earned + cost > PinballReward.LimitGold(int.MaxValue)) continue;
            foods.Add((food.FoodId, number));
            earned += cost;
        }
        if (!music.IsPinballPaid && !TryBookFreeGame(music, earned)) return;
        music.IsPinballPaid = false;

        player.Role.Gold = Balance.Add(player.Role.Gold, gold);
        foreach (var (id, number) in foods) World.Grant(player, new(RewardType.Food, [id], number));
        if (request.IsWin) World.Module<SettingModule>().CountAchievement(player, AchievementType.MusicFightWinTimes);
    }

    public override void LimitWaits(Player player)
    {
        var music = player.Get<PlayerMusic>();
        if (_longestWait.Limit(ref music.FreePinballEarnedAt, World.Now)) music.FreePinballEarnedAt = World.Now;
    }

    /// <summary>A game opened from the diary sends no start. False if such rewards arrive faster than games can be played.</summary>
    /// <param name="earned">All gold that the game has brought, including what was spent on food.</param>
    bool TryBookFreeGame(PlayerMusic music, int earned)
    {
        if (music.FreePinballEarnedAt > World.Now + FreeAllowanceSeconds) return false;
        int playSeconds = Math.Max(MinFreeGameSeconds, earned / MaxFreeGoldPerSecond);
        music.FreePinballEarnedAt = Math.Max(music.FreePinballEarnedAt, World.Now) + playSeconds;
        return true;
    }
}
