using NetMsg.App;
using NetMsg.Map;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>
/// The monsters around the player, trips to them, and the fights' rewards. The client places the monsters and plays the fights; a request
/// that the tables or the player's possessions don't allow is dropped.
/// </summary>
sealed partial class MapModule : Module
{
    MapCfg Cfg => Table<MapCfg>();

    static int AppLevel(Player player) => player.Get<PlayerApps>().LimitLevelOf(AppType.Map);

    /// <summary>Saves of former versions contain trips to monsters that a search has replaced.</summary>
    public override void OnBeforeLogin(Player player)
    {
        var map = player.Get<PlayerMap>();
        if (map.TripTarget != 0 && !map.Targets.Exists(target => target.Id == map.TripTarget)) EndTrip(map);
    }

    /// <summary>An unfinished fight ends with the connection.</summary>
    public override void OnLogout(Player player) => player.Get<PlayerMap>().Fight = null;

    public override void LimitWaits(Player player)
    {
        var map = player.Get<PlayerMap>();
        if (new Cooldown(map.TripSeconds).Limit(ref map.TripEnd, World.Now)) player.Push(Get(player, new()));
    }

    public override void OnNewDay(Player player) => player.Get<PlayerMap>().Quest = null;

    public GetMapInfoP Get(Player player, GetMapInfoQ _) => new(player.Get<PlayerMap>().ToMessage());

    public void UpdateLocation(Player player, UpdateLocationQ request)
    {
        if (!IsPlace(request.Longitude, request.Latitude)) return;
        var map = player.Get<PlayerMap>();
        (map.Longitude, map.Latitude) = (request.Longitude, request.Latitude);
    }

    static bool IsPlace(float longitude, float latitude) => Math.Abs(longitude) <= 360 && Math.Abs(latitude) <= 90;

    public void Search(Player player, SearchQ request)
    {
        var search = Cfg.GetSearchInfo(AppLevel(player));
        if (!World.Module<PlayerModule>().TakeStamina(player, Cfg.SearchPrice)) return;
        var map = player.Get<PlayerMap>();
        var finds = request.Targets
            .Where(target => search.SearchIds.Contains(target.Id) && IsPlace(target.Longitude, target.Latitude))
            .DistinctBy(target => target.Id)
            .Take(search.SearchNums)
            .ToList();
        var tripTarget = map.ToMessage().TripTarget;
        map.Targets = [.. MapCfg.GetTargetsAfterSearch(finds, tripTarget).Select(StoredTarget.Of)];
    }

    /// <summary>Starts a paid trip. The client computes the same price and end.</summary>
    public void Roam(Player player, RoamToTargetQ request)
    {
        var map = player.Get<PlayerMap>();
        int price = Cfg.GetRoamPrice(request.Distance);
        if (request.Distance < 0 || player.Role.Gold < price || !map.Targets.Exists(target => target.Id == request.TargetId)) return;
        player.Role.Gold -= price;
        (map.TripTarget, map.TripSeconds) = (request.TargetId, Cfg.GetRoamTime(request.Distance));
        map.TripEnd = Balance.Add(World.Now, map.TripSeconds);
    }

    public void CancelRoam(Player player, CancelRoamQ _) => EndTrip(player.Get<PlayerMap>());

    static void EndTrip(PlayerMap map) => (map.TripTarget, map.TripEnd) = (0, 0);

    /// <summary>
    /// Starts a fight, which is lost unless its reward is claimed. The tutorial's monster isn't on the map; it can be fought until the
    /// player has won a fight.
    /// </summary>
    public void BeginFight(Player player, FightWithTargetQ request)
    {
        var map = player.Get<PlayerMap>();
        int index = map.Targets.FindIndex(target => target.Id == request.TargetId);
        if (index >= 0)
        {
            map.Fight = map.Targets[index];
            map.Targets.RemoveAt(index);
            EndTrip(map);
        }
        else if (request.TargetId == Cfg.GuideMonsterId && !player.Role.HasSeen(GuideNameEnum.FirstWin))
        {
            map.Fight = new(request.TargetId, 0, 0, TargetReward.None);
        }
    }

    /// <summary>Pays for the fight that was started: once, and at most what the monster and the fighters' characters can bring.</summary>
    public void GetReward(Player player, GetMonsterRewardQ request)
    {
        var map = player.Get<PlayerMap>();
        if (map.Fight is not { } fight || fight.Id != request.MonsterId) return;
        map.Fight = null;
        // The client says so a little later, and may be closed before that.
        player.Role.MarkSeen(GuideNameEnum.ClickMap, GuideNameEnum.EnterMap, GuideNameEnum.FirstWin);

        var most = GetHighestReward(map, fight, player);
        World.Grant(player, new(RewardType.Gold, [], Math.Clamp(request.Gold, 0, most.Gold)));
        foreach (var pair in request.Exps.DistinctBy(pair => pair.DragonId))
            World.Module<DragonModule>().Find(player, pair.DragonId)?.ModifyExp(Math.Clamp(pair.Exp, 0, most.GetExp(pair.DragonId)));
        if (request.Type == most.Extra.Type) GrantExtra(player, most.Extra, Math.Clamp(request.Number, 0, most.Extra.Number));

        World.Module<SettingModule>().CountAchievement(player, AchievementType.MapFightWinTimes);
        GetQuest(player).MarkBeaten(fight.Id);
    }

    FightReward GetHighestReward(PlayerMap map, StoredTarget fight, Player player)
    {
        var monster = Table<MonsterCfgs>()[fight.Id]!;
        var most = new FightReward(monster, fight.Reward);
        for (var pos = FighterPos.Left; pos <= FighterPos.Right; pos++)
        {
            if (World.Module<DragonModule>().Find(player, map.Fighters[(int)pos]) is not { } dragon) continue;
            var character = Table<CharacterCfgs>()[dragon.CharacterId]!;
            most.Apply(character, pos, monster, map.Fighters, Table<DragonExpCfgs>()[dragon.Level]!.NeedExp);
        }
        most.AddExp(map.Fighters[(int)FighterPos.Centre], most.Exp);
        return most;
    }

    void GrantExtra(Player player, MonsterExtraReward extra, int number)
    {
        RewardType? type = extra.Type switch
        {
            MonsterExtraRawardType.Food => RewardType.Food,
            MonsterExtraRawardType.Diamond => RewardType.Diamond,
            MonsterExtraRawardType.Egg => RewardType.Egg,
            _ => null,
        };
        if (type is { } kind) World.Grant(player, new(kind, [extra.Param], number));
    }

    /// <summary>Puts a dragon into a slot. The centre one is never empty, and no dragon takes two.</summary>
    public void SelectFighter(Player player, SelectFighterQ request)
    {
        var fighters = player.Get<PlayerMap>().Fighters;
        if (request.Pos < 0 || request.Pos >= fighters.Count) return;
        if (request.DragonId == 0)
        {
            RemoveFighter(player, new((FighterPos)request.Pos));
            return;
        }
        if (World.Module<DragonModule>().Find(player, request.DragonId) is null || fighters.Contains(request.DragonId)) return;
        fighters[request.Pos] = request.DragonId;
    }

    public void RemoveFighter(Player player, FighterLeaveQ request)
    {
        if (request.Pos is FighterPos.Left or FighterPos.Right) player.Get<PlayerMap>().Fighters[(int)request.Pos] = 0;
    }

    public GetDiaryQuestP GetQuest(Player player, GetDiaryQuestQ _)
    {
        var quest = GetQuest(player);
        return new(quest.State, [.. quest.Dragons]);
    }

    /// <summary>Returns the day's quest. A monster that the app's new level doesn't find any more is replaced.</summary>
    QuestInfo GetQuest(Player player)
    {
        var quest = player.Get<PlayerMap>().Quest ??= new() { Dragons = [.. new int[QuestInfo.Size]] };
        var ids = Cfg.GetSearchInfo(AppLevel(player)).SearchIds;
        for (int i = 0; i < quest.Dragons.Count; i++)
        {
            if (quest.IsBeaten(i) || ids.Contains(quest.Dragons[i])) continue;
            int[] others = [.. ids.Except(quest.Dragons)];
            quest.Dragons[i] = others[World.Random.Next(others.Length)];
        }
        return quest;
    }

    public void GetQuestReward(Player player, GetDiaryQuestRewardQ _)
    {
        var quest = GetQuest(player);
        if (quest.GetState() != DailyQuestState.Completed) return;
        quest.MarkRewarded();
        var reward = Cfg.GetQuestReward(AppLevel(player));
        World.Grant(player, new(RewardType.Food, [reward.FoodCfgId], reward.Amount));
    }
}
