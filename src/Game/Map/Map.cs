using NetMsg.App;
using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

partial class Player
{
    public Map Map { get; } = new();
}

/// <summary>
/// The monsters around the player, the trip to one of them, the three fighters and the daily quest. An action is applied at once and sent
/// without waiting; the caller checks prices and conditions.
/// </summary>
public sealed class Map() : ServerModule(ModuleEnum.Map, AppType.Map)
{
    const int Centre = (int)FighterPos.Centre;

    QuestInfo? _diaryQuestInfo;

    /// <summary>Null until <see cref="CheckSynchronized"/> has completed.</summary>
    public MapInfo? Info { get; private set; }

    /// <summary>The monster of the fight that is being opened; null once the fight has set itself up.</summary>
    public TargetInfo? TargetInfo { get; private set; }

    /// <summary>The reply becomes the new quest.</summary>
    public override void DayRefresh() => Gate.Send(new GetDiaryQuestQ());

    /// <summary>The next reader loads the new level's quest.</summary>
    public override void OnUpgrade(int newLevel) => _diaryQuestInfo = null;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is GetMapInfoP map) Info = map.Info;
        else if (msg is GetDiaryQuestP quest) _diaryQuestInfo = new() { Dragons = quest.Targets, State = quest.State };
    }

    /// <summary>Loads the map's state, once.</summary>
    public async CoroutineTask CheckSynchronized()
    {
        if (Info is null) await Gate.SendAsync(new GetMapInfoQ());
    }

    /// <summary>Returns the live list of the fighters' dragon ids, by <see cref="FighterPos"/>; 0 is an empty slot.</summary>
    public async CoroutineTask<List<int>> GetMapFightersAsync()
    {
        await CheckSynchronized();
        return Info!.Fighters;
    }

    /// <summary>Loads the map's state and the fighters' dragons.</summary>
    public async CoroutineTask LoadFightersAsync()
    {
        int[] fighters = [.. await GetMapFightersAsync()];
        foreach (int dragon in fighters)
            if (dragon != 0) await Player.Current.Dragons.CheckDragonSynchronized(dragon);
    }

    /// <summary>The dragon in a slot; null if the slot is empty or the dragons aren't loaded.</summary>
    public Dragon? GetFighter(int slot) =>
        Info is { } info && slot < info.Fighters.Count ? Player.Current.Dragons.GetDragon(info.Fighters[slot]) : null;

    /// <summary>Replaces the monsters on the map, except the one that the player travels to.</summary>
    public void SearchReq(List<TargetInfo> finds)
    {
        Info!.Targets = MapCfg.GetTargetsAfterSearch(finds, Info.TripTarget);
        Gate.Send(new SearchQ(finds));
    }

    public void UpdateLocationReq(LngLat position)
    {
        (Info!.Longitude, Info.Latitude) = (position.x, position.y);
        Gate.Send(new UpdateLocationQ(position.x, position.y));
    }

    /// <summary>Starts a trip. The caller has deducted its price.</summary>
    /// <param name="endTime">In the server's time; the server computes the same from the distance.</param>
    /// <param name="distance">Metres.</param>
    public void ConfirmRoam(int monsterId, int endTime, int distance)
    {
        (Info!.CurrentTarget, Info.RoamTimeStamp) = (monsterId, endTime);
        Gate.Send(new RoamToTargetQ(monsterId, distance));
    }

    public void CancelRoamReq()
    {
        (Info!.CurrentTarget, Info.RoamTimeStamp) = (0, 0);
        Gate.Send(new CancelRoamQ());
    }

    /// <summary>Puts a dragon into a slot; 0 empties it, which the centre slot refuses.</summary>
    public void PutOnFighter(int slot, int dragonId)
    {
        if (slot == Centre && dragonId == 0) return;
        Info!.Fighters[slot] = dragonId;
        Gate.Send(new SelectFighterQ(slot, dragonId));
    }

    /// <summary>Empties a slot other than the centre one.</summary>
    public void FighterLeave(int slot)
    {
        if (slot == Centre) return;
        Info!.Fighters[slot] = 0;
        Gate.Send(new FighterLeaveQ((FighterPos)slot));
    }

    /// <summary>Ends any trip and opens the fight with a monster of the map; does nothing if it is gone.</summary>
    public void BeginFight(int monsterId)
    {
        if (Info!.Targets.Find(target => target.Id == monsterId) is not { } found) return;
        (Info.CurrentTarget, Info.RoamTimeStamp) = (0, 0);
        BeginFight(found);
    }

    /// <summary>Opens the fight with a monster, which needn't be on the map.</summary>
    public void BeginFight(TargetInfo target)
    {
        TargetInfo = target;
        Info!.Targets.Remove(target);
        Gate.Send(new FightWithTargetQ(target.Id));
        LoadScene.Load(LoadScene.Fight);
    }

    /// <summary>Called by the fight when it has read <see cref="TargetInfo"/>.</summary>
    public void ClearFightCache() => TargetInfo = null;

    /// <summary>Books a won fight. Foods and eggs arrive by push.</summary>
    public void GetReward(FightReward reward)
    {
        reward.AddExp(Info!.Fighters[Centre], reward.Exp);
        var extra = reward.Extra;
        Gate.Send(new GetMonsterRewardQ(reward.MonsterId, reward.Gold, reward.Exps, extra.Type, extra.Param, extra.Number));
        var player = Player.Current;
        player.ModifyGold(reward.Gold);
        foreach (var pair in reward.Exps) player.Dragons.AddExperience(pair.DragonId, pair.Exp);
        if (extra.Type == MonsterExtraRawardType.Diamond) player.ModifyDiamond(extra.Number);
        ModifyQuestProcess(reward.MonsterId);
    }

    /// <summary>Returns the day's quest, loading it first if needed.</summary>
    public async CoroutineTask<QuestInfo> GetQuestAsync()
    {
        if (_diaryQuestInfo is null) await Gate.SendAsync(new GetDiaryQuestQ());
        return _diaryQuestInfo!;
    }

    public async CoroutineTask<DailyQuestState> GetQuestStateAsync() => (await GetQuestAsync()).GetState();

    /// <summary>Marks a monster as beaten, if the quest is loaded and asks for it.</summary>
    public void ModifyQuestProcess(int monsterId) => _diaryQuestInfo?.MarkBeaten(monsterId);

    /// <summary>Claims the quest's reward, once. The food arrives by push.</summary>
    public void GetQuestReward()
    {
        if (_diaryQuestInfo is not { IsRewarded: false } quest) return;
        Gate.Send(new GetDiaryQuestRewardQ());
        quest.MarkRewarded();
    }
}
