using System.Text.Json;
using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Kelvarin.Server;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Hatch;
using NetMsg.Player;
using Script.AOT.JsonFormatters;
using Player = Kelvarin.Game.Player;

namespace Kelvarin.Tests;

/// <summary>Plays random actions through the client's models, as the screens call them, and compares the result with a new login.</summary>
public sealed class DragonSoakTests : IDisposable
{
    const string Account = "keeper";

    static readonly JsonSerializerOptions Json = new() { IncludeFields = true };

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();
    readonly Random _random = new(Soak.Seed);
    readonly HashSet<string> _done = [];
    readonly Func<bool>[] _actions;

    /// <summary>The hatching apps' eggs, by id.</summary>
    readonly Dictionary<int, HatchEggInfo> _hatching = [];

    static Player Me => HeadlessClient.Player;
    static T Table<T>() where T : class => Tables.All.Get<T>();

    public DragonSoakTests() => _actions =
    [
        Receive, Receive, Identify, Analyze, Sell, Hatch, Hatch, Sacrifice, Sacrifice, Smash, Rename, LevelUp, LevelUp, Feed, Feed,
        Fight, Wear, Wear, TakeOff, UpgradePiece, UpgradePiece, Resolve, Evolve, Break, Fuse, Release, Wallpaper, Midnight,
    ];

    [Fact, Trait("soak", "dragons")]
    public void Any_sequence_of_actions_leaves_what_a_new_login_shows()
    {
        _server.Register(Account, "geheim");
        _server.Command($"seed {Soak.Seed}");
        LogIn();
        _server.Command($"applevel {Account} Egg 3");
        for (int round = 0; round < Soak.Count(12, 400); round++)
        {
            LogIn();
            for (int step = 0; step < 150; step++) Act();
            string[] played = Snapshot();
            LogIn();
            Assert.Equal(played, Snapshot());
        }
        Assert.Empty(_actions.Select(action => action.Method.Name).Except(_done));
    }

    void Act()
    {
        var action = Pick(_actions)!;
        if (action()) _done.Add(action.Method.Name);
    }

    void LogIn()
    {
        HeadlessClient.LogOut(_server);
        HeadlessClient.LogIn(Account, (LoginSuccess)_server.SignIn(Account, "geheim"), Account);
        HeadlessClient.Wait(() => Me.Dragons.CheckDragonSynchronized());
        HeadlessClient.Wait(Me.Equip.GetEquip);
        HeadlessClient.Wait(Me.Food.GetFoodInfoAsync);
        _hatching.Clear();
        foreach (int id in Apps().Where(app => app.CfgId == (int)AppType.Hatch).Select(app => app.ExtraInfo!.Id))
            _hatching[id] = HeadlessClient.Wait(() => Me.Hatch.GetHatchingEggAsync(id))!;
    }

    GameWorld World => _server.Services.World;

    static IEnumerable<App> Apps() => Me.AppSets.GetApplicationIds().Order().Select(id => Me.AppSets.GetApplication(id)!);

    static ICollection<EggInfo> Eggs => HeadlessClient.Wait(Me.Hatch.GetEggsAsync).Values;

    /// <summary>Returns once the server has handled everything sent so far, and its pushes have arrived.</summary>
    static void Sync() => HeadlessClient.Wait(async CoroutineTask () => await Gate.SendAsync(new GetPayFlagsQ()));

    string[] Snapshot()
    {
        Sync();
        object[] parts =
        [
            (Me.Gold, Me.Diamond, Me.DataExp, Me.Equip.Materials, HeadlessClient.Wait(Me.Hatch.GetAdSpeedTimes)),
            .. Me.Dragons.DragonDict.Values.Select(dragon => dragon.ToMessage()),
            .. Me.Equip.Equips!.Values.OrderBy(piece => piece.EquipId),
            .. HeadlessClient.Wait(Me.Food.GetFoodInfoAsync).Values.OrderBy(food => food.CfgId),
            .. Eggs,
            .. _hatching.Values.OrderBy(egg => egg.EggId).Select(egg => (egg.EggId, egg.CfgId, egg.Slot, egg.Sacrifices, egg.GrowthExp)),
            .. Apps().Select(app => (app.AppId, app.CfgId, app.Name ?? "", app.ExtraInfo)),
        ];
        return [.. parts.Select(part => JsonSerializer.Serialize(part, Json))];
    }

    T? Pick<T>(IEnumerable<T> items) where T : class => items.ToList() is { Count: > 0 } list ? list[_random.Next(list.Count)] : null;

    Dragon? AnyDragon(Func<Dragon, bool>? fits = null) => Pick(Me.Dragons.DragonDict.Values.Where(fits ?? (_ => true)));

    void OnServer(Action<Server.Player> change)
    {
        Sync();
        long id = Me.PlayerId;
        Task.Run(() => World.Run(() => change(World.FindPlayer(id)!))).Wait();
        Sync();
    }

    /// <summary>
    /// The push of the healed dragons crosses what the player does next. For a moment, the phone then shows them without that action.
    /// Nobody acts again so soon, so the robot waits until the corrected dragons have arrived.
    /// </summary>
    bool Midnight()
    {
        long id = Me.PlayerId;
        _server.Run(() =>
        {
            var player = World.FindPlayer(id)!;
            player.Get<PlayerDragons>().Dragons.ForEach(dragon => dragon.NowHp = 1);
            player.Role.Day--;
        });
        _server.Tick();
        Act();
        Sync();
        return true;
    }

    bool Receive()
    {
        CompoundReward[] rewards =
        [
            new(RewardType.Gold, [], 4000), new(RewardType.Diamond, [], 30), new(RewardType.Material, [], 60),
            new(RewardType.Egg, [_random.Next(1, 3)], 2), new(RewardType.Food, [_random.Next(1, 13)], 6),
            new(RewardType.Equip, [_random.Next(1, 9), _random.Next(1, 11)], 1),
        ];
        OnServer(player => Array.ForEach(rewards, reward => World.Grant(player, reward)));
        foreach (var reward in rewards) Me.AddReward(reward);
        return true;
    }

    bool Identify()
    {
        if (Pick(Eggs.Where(egg => egg.CfgId == EggCfgs.UndefinedCfgId)) is not { } egg) return false;
        var reply = HeadlessClient.Wait(() => Me.Hatch.IdentifyEggAsync(egg.EggId));
        if (reply.Result == IdentifyResult.Succ) Me.Hatch.IdentifyEgg(egg.EggId, reply, Table<EggCfgs>()[egg.CfgId]!.IdentifyGold);
        return reply.Result == IdentifyResult.Succ;
    }

    bool Analyze()
    {
        if (Pick(Eggs) is not { } egg) return false;
        if (HeadlessClient.Wait(() => Me.Hatch.AnalyzeEggAsync(egg.EggId)).Result != AnalyzeResult.Succ) return false;
        Me.Hatch.Analyzed(egg.EggId, Table<EggCfgs>()[egg.CfgId]!.AnalyzeDiamond);
        return true;
    }

    bool Sell()
    {
        if (Pick(Eggs) is not { } egg) return false;
        Me.Hatch.SellEggReq(egg.EggId, Table<EggCfgs>()[egg.CfgId]!.GetAppLevelSellGold(Me.AppSets.GetAppLevelByCfgId((int)AppType.Egg)));
        return true;
    }

    bool Hatch()
    {
        var cfg = Table<HatchCfg>();
        if (Pick(Eggs) is not { } egg) return false;
        var reply = HeadlessClient.Wait(() => Me.Hatch.HatchEggReq(egg.EggId, cfg.SlotOpenTime, cfg.InitGrowthExp));
        if (reply.Result != HatchResult.Success) return false;
        Install(AppType.Hatch, egg.EggId, egg.CfgId);
        _hatching[egg.EggId] = HeadlessClient.Wait(() => Me.Hatch.GetHatchingEggAsync(egg.EggId))!;
        return true;
    }

    static void Install(AppType app, int id, int cfgId) =>
        Assert.Equal(InstallResult.Success, HeadlessClient.Wait(() => Me.AppSets.InstallAsync((int)app, new(id, cfgId))).Result);

    bool Sacrifice()
    {
        if (Pick(_hatching.Values) is not { } egg || Pick(Eggs) is not { } victim) return false;
        int slot = _random.Next(egg.Slot.Count);
        int growth = Table<HatchCfg>().GetGrowth(egg.Slot[slot], Table<EggCfgs>()[victim.CfgId]!.EggType);
        Me.Hatch.SacrificeEggReq(slot, egg.EggId, victim.EggId, victim.CfgId, growth);
        return true;
    }

    bool Smash()
    {
        if (Pick(_hatching.Values) is not { } egg) return false;
        if (HeadlessClient.Wait(Me.Hatch.GetAdSpeedTimes) > 0) Me.Hatch.SpeedUp(egg.EggId, Game.Hatch.SpeedUpType.Ad);
        else if (!Me.CheckDeductDiamond(Table<HatchCfg>().GetSystemLvlSpeedUpCost(1))) return false;
        else Me.Hatch.SpeedUp(egg.EggId, Game.Hatch.SpeedUpType.Diamond);
        int before = Me.Dragons.DragonDict.Count;
        Me.Hatch.SmashEggReq(egg.EggId);
        Sync();
        var born = Me.Dragons.DragonDict.GetAt(before).Value;
        Assert.Equal(egg.GrowthExp, born.GrowthExp);
        _hatching.Remove(egg.EggId);
        Me.AppSets.RemoveAppReq(AppType.Hatch, egg.EggId);
        Install(AppType.Breed, born.Id, born.CfgId);
        return true;
    }

    bool Rename()
    {
        Me.Dragons.ChangeName(AnyDragon()!.Id, Pick(["团子", "", " 有空格 ", "名字实在是太长了所以会被截断", "看\u200b不见", "<b>🐉</b>"])!);
        return true;
    }

    bool LevelUp()
    {
        var dragon = AnyDragon()!;
        int before = dragon.Level;
        for (int i = 0; i < 4 && dragon.Level < dragon.MaxLevel; i++)
            if (Table<DragonExpCfgs>()[dragon.Level]!.NeedExp is var cost && dragon.NowExp >= cost)
                Me.Dragons.UpgradeDragon(dragon.Id, cost);
        return dragon.Level > before;
    }

    bool Feed()
    {
        var (dragon, food) = (AnyDragon()!, Pick(Table<FoodCfgs>().Table)!);
        for (int i = 0; i < 5; i++) Me.Dragons.EatFoodReq(dragon.Id, food);
        return true;
    }

    bool Fight()
    {
        int id = AnyDragon()!.Id, experience = _random.Next(60_000);
        // The phone books first, as after a real fight: a push that already holds the experience may arrive at any time.
        Me.Dragons.AddExperience(id, experience);
        OnServer(player => World.Module<DragonModule>().Find(player, id)!.ModifyExp(experience));
        Me.Dragons.UpdateHealthByRatio(id, _random.NextSingle());
        return true;
    }

    bool Wear()
    {
        if (Pick(Me.Equip.Equips!.Values) is not { } piece) return false;
        Me.Dragons.PutOnEquip(AnyDragon()!.Id, piece.EquipId);
        return true;
    }

    bool TakeOff()
    {
        Me.Dragons.UnWieldEquip(AnyDragon()!.Id, sync: true);
        return true;
    }

    /// <summary>Several replies are under way at once, and a fully upgraded piece is refused by the server.</summary>
    bool UpgradePiece()
    {
        Me.Dragons.UpgradeEquip(AnyDragon()!.Id);
        for (int i = 0; i < 3; i++) Me.Equip.UpgradeReq(Pick(Me.Equip.Equips!.Values)?.EquipId ?? 0);
        Sync();
        return true;
    }

    bool Resolve()
    {
        var wearer = _random.Next(4) == 0 ? AnyDragon(dragon => dragon.IsEquiped()) : null;
        if ((wearer?.Equip ?? Pick(Me.Equip.Equips!.Values)) is not { } piece) return false;
        if (wearer is null) Me.Equip.ResolveReq(piece.EquipId);
        else Me.Dragons.ResolveEquip(wearer.Id);
        Me.Equip.ModifyMaterial(Table<EquipCostCfgs>()[piece.Level]!.ResolveCount, noticeSvr: false);
        return true;
    }

    bool Evolve()
    {
        int pieceLevel = Table<DragonBreedCfg>().EvolutionLvlLimit;
        if (AnyDragon(one => !one.IsEvolved() && one.Level >= one.Cfg.EvoLv && one.Equip?.Level >= pieceLevel) is not { } dragon)
            return false;
        Me.Dragons.EvolveDragon(dragon.Id, dragon.Cfg.EvoId);
        return true;
    }

    bool Break()
    {
        if (AnyDragon(one => !one.IsBreaked && one.FriendExp == Dragon.MaxPropertyValue) is not { } dragon) return false;
        Me.Dragons.BreakDragon(dragon.Id);
        return true;
    }

    bool Fuse()
    {
        // Make room first, since pieces come in faster than they are used.
        while (Me.Equip.Equips!.Count > 20) Resolve();
        int level = Table<DragonBreedCfg>().FuseLvlLimit;
        int first = (AnyDragon(one => one.IsEvolved() && one.Level >= level) ?? AnyDragon())!.Id;
        int second = (AnyDragon(one => one.Id != first && one.Level >= level) ?? AnyDragon())!.Id;
        if (HeadlessClient.Wait(() => Me.Dragons.MergeDragonAsync(first, second)) != DragonFuseResult.Success) return false;
        Me.Dragons.OnMergeSuccess(first, second);
        return true;
    }

    bool Release()
    {
        if (AnyDragon(one => one.Level < 5) is not { } dragon) return false;
        var reply = HeadlessClient.Wait(() => Me.Dragons.UninstallReq(dragon.Id));
        Me.ModifyDataExp(reply.ExpInc);
        return reply.Result == UnInstallDragonResult.Success;
    }

    bool Wallpaper()
    {
        OnServer(player =>
        {
            player.Get<CurrentWallpaper>().Id = _random.Next(Table<WallpaperCfgs>().Length) + 1;
            World.Module<WallpaperModule>().WallpaperHours(player, 2);
            World.Module<WallpaperModule>().OnTick(player);
        });
        return true;
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }
}
