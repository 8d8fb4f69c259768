using NetMsg.App;
using NetMsg.Hatch;

namespace Kelvarin.Game;

partial class Player
{
    public Hatch Hatch { get; } = new();
}

/// <summary>The player's eggs, and those in the hatcher. Callers check prices and limits.</summary>
public sealed class Hatch() : ServerModule(ModuleEnum.Hatch)
{
    public enum SpeedUpType { Ad, Diamond }

    const int NotLoaded = -1;

    readonly Dictionary<int, HatchEggInfo> _hatchEggs = [];
    OrderedDictionary<int, EggInfo>? _eggs;

    /// <summary>Speed-ups by advert that are left today.</summary>
    int _adSpeedTimes = NotLoaded;

    public override void DayRefresh() => _adSpeedTimes = Player.Current.Cfg<HatchCfg>().AdTimes;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetHatchInfoP list when _eggs is null:
                _eggs = [];
                list.Eggs.ForEach(Add);
                break;
            case NoticeNewEggsP notice:
                notice.News.ForEach(Add);
                break;
            case GetHatchEggInfoP { HatchEgg: { EggId: not 0 } egg }:
                _hatchEggs[egg.EggId] = egg;
                break;
            case GetAdSpeedTimesP left:
                _adSpeedTimes = left.Times;
                break;
        }
    }

    /// <summary>Does nothing before the list has been loaded, since the load will bring the egg.</summary>
    void Add(EggInfo egg) => _eggs?[egg.EggId] = egg;

    /// <summary>Returns the live list of the eggs outside the hatcher, by id, loading it first if needed.</summary>
    public async CoroutineTask<OrderedDictionary<int, EggInfo>> GetEggsAsync()
    {
        if (_eggs is null) await Gate.SendAsync(new GetHatchInfoQ());
        return _eggs!;
    }

    /// <summary>Whether so many more eggs fit next to those outside the hatcher.</summary>
    public async CoroutineTask<bool> HasRoomForAsync(int eggs)
    {
        int level = Math.Max(App.DefaultLevel, Player.Current.AppSets.GetAppLevelByCfgId((int)AppType.Egg));
        return (await GetEggsAsync()).Count + eggs <= Player.Current.Cfg<EggCfgs>().GetAppLevelEggLimit(level);
    }

    /// <summary>Null if the server has no such egg in the hatcher.</summary>
    public async CoroutineTask<HatchEggInfo?> GetHatchingEggAsync(int eggId)
    {
        if (!_hatchEggs.ContainsKey(eggId)) await Gate.SendAsync(new GetHatchEggInfoQ(eggId));
        return _hatchEggs.GetValueOrDefault(eggId);
    }

    /// <summary>Pass a successful reply to <see cref="IdentifyEgg"/>.</summary>
    public async CoroutineTask<IdentifyP> IdentifyEggAsync(int eggId) => await Gate.SendAsync(new IdentifyQ(eggId));

    public void IdentifyEgg(int eggId, IdentifyP reply, int needGold)
    {
        var egg = _eggs![eggId];
        (egg.CfgId, egg.Slot) = (reply.CfgId, reply.Slot);
        Player.Current.ModifyGold(-needGold);
    }

    /// <summary>Follow a successful reply with <see cref="Analyzed"/>.</summary>
    public async CoroutineTask<AnalyzeP> AnalyzeEggAsync(int eggId) => await Gate.SendAsync(new AnalyzeQ(eggId));

    public void Analyzed(int eggId, int needDiamond)
    {
        _eggs![eggId].Analyzed = true;
        Player.Current.ModifyDiamond(-needDiamond);
    }

    public void SellEggReq(int eggId, int gold)
    {
        if (_eggs?.Remove(eggId) is not true) return;
        Gate.Send(new SellQ(eggId));
        Player.Current.ModifyGold(gold);
    }

    /// <summary>Moves an egg into the hatcher. On success the caller installs its app.</summary>
    /// <param name="slotOpenTime">Seconds of waiting for each slot.</param>
    public async CoroutineTask<HatchP> HatchEggReq(int eggId, int slotOpenTime, int initGrowthExp)
    {
        var reply = await Gate.SendAsync(new HatchQ(eggId));
        if (reply.Result != HatchResult.Success || _eggs is null || !_eggs.Remove(eggId, out var egg)) return reply;
        int readyAt = Gate.ServerTime + slotOpenTime * egg.Slot.Count;
        _hatchEggs[eggId] = new(eggId, egg.CfgId, egg.Analyzed, egg.Slot, [.. new int[egg.Slot.Count]], readyAt, initGrowthExp);
        return reply;
    }

    /// <summary>Puts another egg into an empty slot of a hatching egg.</summary>
    /// <param name="cfgId">The victim's kind.</param>
    public void SacrificeEggReq(int slotIdx, int eggId, int victimId, int cfgId, int growInc)
    {
        var egg = _hatchEggs[eggId];
        if (egg.Sacrifices[slotIdx] != 0 || _eggs?.Remove(victimId) is not true) return;
        Gate.Send(new SacrificeQ(slotIdx, eggId, victimId));
        egg.Sacrifices[slotIdx] = cfgId;
        egg.GrowthExp += growInc;
    }

    /// <summary>Opens a ready egg. The server pushes the newborn dragon, or the egg's true state if it refuses.</summary>
    public void SmashEggReq(int eggId) => Gate.Send(new SmashEggQ(eggId));

    /// <summary>Ends the waiting. The caller has deducted the diamonds, or shown the advert.</summary>
    public void SpeedUp(int eggId, SpeedUpType type)
    {
        Gate.Send(type == SpeedUpType.Ad ? new AdSpeedUpQ(eggId) : new SpeedUpQ(eggId));
        if (type == SpeedUpType.Ad && _adSpeedTimes > 0) _adSpeedTimes--;
        _hatchEggs[eggId].HatchTime = Gate.ServerTime;
    }

    /// <summary>Returns the speed-ups by advert that are left today.</summary>
    public async CoroutineTask<int> GetAdSpeedTimes()
    {
        if (_adSpeedTimes == NotLoaded) await Gate.SendAsync(new GetAdSpeedTimesQ());
        return _adSpeedTimes;
    }
}
