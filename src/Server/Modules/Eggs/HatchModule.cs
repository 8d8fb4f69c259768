using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Hatch;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>A player's eggs, from the reward to the newborn dragon.</summary>
sealed class HatchModule : Module
{
    const int IceEgg = 2, FireEgg = 3;

    EggCfgs Kinds => Table<EggCfgs>();
    HatchCfg Cfg => Table<HatchCfg>();

    static int EggAppLevel(Player player) => player.Get<PlayerApps>().LimitLevelOf(AppType.Egg);

    /// <summary>Gives one egg in each state. The analysed one has a slot for the identified one.</summary>
    public override void OnFirstLogin(Player player)
    {
        Add(player, EggCfgs.UndefinedCfgId);
        Add(player, IceEgg);
        var analyzed = Add(player, FireEgg);
        (analyzed.IsAnalyzed, analyzed.Slots) = (true, [EggType.Ice, EggType.Fire, EggType.Storm, EggType.Poison]);
    }

    /// <summary>Repairs the apps: a client that stopped right after putting an egg into the hatcher left one missing.</summary>
    public override void OnBeforeLogin(Player player) =>
        AppModule.MatchApps(player, AppType.Hatch, [.. player.Get<PlayerEggs>().Hatching.Select(egg => (egg.Id, egg.CfgId, ""))]);

    public override void LimitWaits(Player player)
    {
        foreach (var egg in player.Get<PlayerEggs>().Hatching)
            if (Cfg.GetHatchWait(egg.Slots.Count).Limit(ref egg.ReadyAt, World.Now))
                player.Push(new GetHatchEggInfoP(egg.ToHatchingMessage()));
    }

    public override void OnNewDay(Player player)
    {
        player.Get<PlayerEggs>().AdvertsWatched = 0;
        // An open hatching app shows the number.
        player.PushState(() => GetAdvertsLeft(player, new()));
    }

    public override bool OwnsAppOf(Player player, AppType app, AppExtraInfo extra) =>
        app == AppType.Hatch && player.Get<PlayerEggs>().FindHatching(extra.Id)?.CfgId == extra.CfgId;

    /// <summary>Whether so many more eggs fit next to those outside the hatcher.</summary>
    public bool HasRoomFor(Player player, int eggs) =>
        player.Get<PlayerEggs>().Eggs.Count + eggs <= Kinds.GetAppLevelEggLimit(EggAppLevel(player));

    /// <summary>A reward that names no valid kind gives unidentified eggs.</summary>
    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Egg) return false;
        int cfgId = Kinds[reward.Args.FirstOrDefault()]?.Id ?? EggCfgs.UndefinedCfgId;
        List<EggInfo> eggs = [];
        for (int i = 0; i < reward.Amount; i++)
        {
            eggs.Add(Add(player, cfgId).ToMessage());
            World.Module<SettingModule>().CountAchievement(player, AchievementType.GetedEggTimes);
        }
        if (eggs.Count > 0) player.Push(new NoticeNewEggsP(eggs));
        return true;
    }

    Egg Add(Player player, int cfgId)
    {
        var eggs = player.Get<PlayerEggs>();
        var egg = new Egg { Id = eggs.NextId++ };
        if (cfgId != EggCfgs.UndefinedCfgId) Reveal(egg, EggOdds.Of(cfgId));
        eggs.Eggs.Add(egg);
        return egg;
    }

    void Reveal(Egg egg, EggOdds kind)
    {
        int slots = World.Random.Next(kind.MinSlots, kind.MaxSlots + 1);
        egg.CfgId = kind.CfgId;
        egg.Slots = [.. World.Random.GetItems([EggType.Ice, EggType.Fire, EggType.Storm, EggType.Poison], slots)];
    }

    public GetHatchInfoP GetAll(Player player, GetHatchInfoQ _) => new([.. player.Get<PlayerEggs>().Eggs.Select(egg => egg.ToMessage())]);

    /// <summary>An unknown egg is answered with the id 0.</summary>
    public GetHatchEggInfoP GetHatching(Player player, GetHatchEggInfoQ request) =>
        new((player.Get<PlayerEggs>().FindHatching(request.EggId) ?? new()).ToHatchingMessage());

    public IdentifyP Identify(Player player, IdentifyQ request)
    {
        if (player.Get<PlayerEggs>().Find(request.EggId) is not { CfgId: EggCfgs.UndefinedCfgId } egg)
            return new(0, [], IdentifyResult.Other);
        int cost = Kinds[egg.CfgId]!.IdentifyGold;
        if (player.Role.Gold < cost) return new(0, [], IdentifyResult.NeedMoreGold);
        player.Role.Gold -= cost;
        Reveal(egg, EggOdds.Draw(World.Random));
        return new(egg.CfgId, [.. egg.Slots], IdentifyResult.Succ);
    }

    /// <summary>The reply has only one refusal, so an egg that can't be analysed gets it too.</summary>
    public AnalyzeP Analyze(Player player, AnalyzeQ request)
    {
        if (player.Get<PlayerEggs>().Find(request.EggId) is not { CfgId: not EggCfgs.UndefinedCfgId, IsAnalyzed: false } egg)
            return new(AnalyzeResult.NeedMoreDiamon);
        int cost = Kinds[egg.CfgId]!.AnalyzeDiamond;
        if (player.Role.Diamond < cost) return new(AnalyzeResult.NeedMoreDiamon);
        player.Role.Diamond -= cost;
        egg.IsAnalyzed = true;
        return new(AnalyzeResult.Succ);
    }

    public void Sell(Player player, SellQ request)
    {
        var eggs = player.Get<PlayerEggs>();
        if (eggs.Find(request.EggId) is not { } egg) return;
        eggs.Eggs.Remove(egg);
        World.Grant(player, new(RewardType.Gold, [], Kinds[egg.CfgId]!.GetAppLevelSellGold(EggAppLevel(player))));
    }

    public HatchP Hatch(Player player, HatchQ request)
    {
        var eggs = player.Get<PlayerEggs>();
        if (eggs.Find(request.EggId) is not { } egg) return new(HatchResult.None);
        if (egg.CfgId == EggCfgs.UndefinedCfgId) return new(HatchResult.Undefined);
        int occupied = eggs.Hatching.Count + player.Get<PlayerDragons>().Dragons.Count;
        if (occupied >= Kinds.GetAppLevelDragonLimit(EggAppLevel(player))) return new(HatchResult.Limit);

        egg.Sacrifices = [.. new int[egg.Slots.Count]];
        egg.ReadyAt = Cfg.GetHatchTime(World.Now, egg.Slots.Count);
        egg.Growth = Cfg.InitGrowthExp;
        eggs.Eggs.Remove(egg);
        eggs.Hatching.Add(egg);
        return new(HatchResult.Success);
    }

    public void Sacrifice(Player player, SacrificeQ request)
    {
        var eggs = player.Get<PlayerEggs>();
        if (eggs.FindHatching(request.EggId) is not { } egg || eggs.Find(request.Victim) is not { } victim) return;
        if (request.Slot < 0 || request.Slot >= egg.Slots.Count || egg.Sacrifices[request.Slot] != 0) return;
        eggs.Eggs.Remove(victim);
        egg.Sacrifices[request.Slot] = victim.CfgId;
        egg.Growth += Cfg.GetGrowth(egg.Slots[request.Slot], Kinds[victim.CfgId]!.EggType);
    }

    /// <summary>Charges even if the egg has just become ready, as the client did.</summary>
    public void SpeedUp(Player player, SpeedUpQ request)
    {
        int cost = Cfg.GetSystemLvlSpeedUpCost(player.Get<PlayerApps>().Find(AppType.Hatch, request.EggId)?.Level ?? 1);
        if (FindWaiting(player, request.EggId) is not { } egg || player.Role.Diamond < cost) return;
        player.Role.Diamond -= cost;
        egg.IsSpedUp = true;
        egg.ReadyAt = World.Now;
    }

    public void SpeedUpByAdvert(Player player, AdSpeedUpQ request)
    {
        var eggs = player.Get<PlayerEggs>();
        if (FindWaiting(player, request.EggId) is not { } egg || eggs.AdvertsWatched >= Cfg.AdTimes) return;
        eggs.AdvertsWatched++;
        egg.IsSpedUp = true;
        egg.ReadyAt = World.Now;
    }

    /// <summary>Null for an egg that was sped up before, so that a repeated request costs nothing.</summary>
    static Egg? FindWaiting(Player player, int eggId) =>
        player.Get<PlayerEggs>().FindHatching(eggId) is { IsSpedUp: false } egg ? egg : null;

    public GetAdSpeedTimesP GetAdvertsLeft(Player player, GetAdSpeedTimesQ _) =>
        new(Math.Max(0, Cfg.AdTimes - player.Get<PlayerEggs>().AdvertsWatched));

    public void Smash(Player player, SmashEggQ request)
    {
        var eggs = player.Get<PlayerEggs>();
        if (eggs.FindHatching(request.EggId) is not { } egg || !Cooldown.IsOver(egg.ReadyAt, World.Now))
        {
            // The client waits behind an animation that blocks the back key, so it must get an answer.
            player.Push(GetHatching(player, new(request.EggId)));
            return;
        }
        eggs.Hatching.Remove(egg);
        player.Get<PlayerApps>().Remove(AppType.Hatch, egg.Id);
        var dragon = World.Module<DragonModule>().Create(player, Kinds[egg.CfgId]!.DragonId, egg.Growth);
        player.Push(new NewDragonP(dragon.ToMessage()));
    }

    [Command("makes every egg in the hatcher ready after a number of seconds")]
    public void HatchIn(Player player, int seconds)
    {
        foreach (var egg in player.Get<PlayerEggs>().Hatching)
        {
            egg.ReadyAt = World.Now + seconds;
            player.Push(new GetHatchEggInfoP(egg.ToHatchingMessage()));
        }
    }
}
