using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Equip;
using NetMsg.Wallpaper;

namespace Kelvarin.Game;

partial class Player
{
    public Dragons Dragons { get; } = new();
}

/// <summary>
/// The player's dragons, and their apps on the phone. Except for release and fusion, an action is applied at once and sent without waiting;
/// the caller checks its costs and conditions.
/// </summary>
public sealed class Dragons() : ServerModule(ModuleEnum.Dragon)
{
    /// <summary>The dragons by id, in the order of their birth.</summary>
    public OrderedDictionary<int, Dragon> DragonDict { get; } = [];

    /// <summary>Set after a fusion, until the home page has announced its dragon ball.</summary>
    public bool HasFuseDragonBall { get; set; }

    static ApplicationSets Apps => Player.Current.AppSets;
    static Equip Bag => Player.Current.Equip;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is GetDragonsP list) list.Dragons.ForEach(Store);
        else if (msg is NewDragonP born) Store(born.Info);
    }

    /// <summary>
    /// A known dragon and its piece keep their objects, so that an open screen doesn't hold a stale copy. The dragon moves to the end,
    /// which gives a list the server's order even if a newborn arrived before it.
    /// </summary>
    void Store(DragonInfo info)
    {
        if (!DragonDict.Remove(info.DragonId, out var dragon)) dragon = new(info, Player.Current.Cfg<DragonExpCfgs>().Length);
        var worn = dragon.Equip;
        dragon.Load(info);
        if (worn is not null && info.Equip is { } sent && StoredPiece.Of(worn) == StoredPiece.Of(sent)) dragon.Equip = worn;
        DragonDict[info.DragonId] = dragon;
    }

    /// <summary>Loads the dragons unless this one is known.</summary>
    public async CoroutineTask CheckDragonSynchronized(int dragonId)
    {
        if (!DragonDict.ContainsKey(dragonId)) await Gate.SendAsync(new GetDragonsQ());
    }

    /// <summary>Loads the dragons unless there is one for each dragon app.</summary>
    public async CoroutineTask CheckDragonSynchronized()
    {
        if (Apps.GetAppNumByType(AppType.Breed) != DragonDict.Count) await Gate.SendAsync(new GetDragonsQ());
    }

    public Dragon? GetDragon(int dragonId) => DragonDict.GetValueOrDefault(dragonId);

    /// <summary>Books a reward that the server grants too; sends nothing.</summary>
    public void AddExperience(int dragonId, int val) => GetDragon(dragonId)?.ModifyExp(val);

    public void ChangeName(int dragonId, string newName)
    {
        string name = Player.Current.Cfg<DragonBreedCfg>().CleanName(newName);
        if (GetDragon(dragonId) is not { } dragon || dragon.Name == name) return;
        dragon.ModifyName(name);
        Apps.ChangeDragonAppName(dragonId, name);
        Gate.Send(new ModifyNameQ(dragonId, name));
    }

    public void UpgradeDragon(int dragonId, int costExp)
    {
        if (GetDragon(dragonId) is not { } dragon) return;
        Gate.Send(new DragonUpgradeQ(dragonId));
        dragon.Upgrade(costExp);
    }

    /// <summary>Consumes the worn piece. The server pushes the card that the dragon gives.</summary>
    public void EvolveDragon(int dragonId, int evolveId)
    {
        if (GetDragon(dragonId) is not { Equip: { } piece } dragon) return;
        dragon.Evolve(evolveId);
        Gate.Send(new DragonEvolutionQ(dragonId, piece.EquipId));
        Apps.DragonAppEvolve(dragonId, evolveId);
    }

    /// <summary>The server pushes the card that the dragon gives.</summary>
    public void BreakDragon(int dragonId)
    {
        if (GetDragon(dragonId) is not { } dragon) return;
        Gate.Send(new DragonBreakQ(dragonId));
        dragon.Break();
    }

    /// <summary>Does nothing unless the food is in stock.</summary>
    public void EatFoodReq(int dragonId, FoodConfig foodCfg)
    {
        var food = Player.Current.Food;
        if (GetDragon(dragonId) is not { } dragon || food.GetCount(foodCfg.Id) == 0) return;
        dragon.Eat(foodCfg, dragon.Cfg.AttrType, Player.Current.Cfg<DragonExpCfgs>());
        Gate.Send(new EatFoodQ(dragonId, foodCfg.Id));
        food.RemoveFood(foodCfg.Id);
    }

    /// <summary>Stores the share of its health that a dragon has after a fight; at least 1 point remains.</summary>
    public void UpdateHealthByRatio(int dragonId, float ratio)
    {
        if (GetDragon(dragonId) is not { } dragon) return;
        int health = DragonGrowth.GetHealthAfterFight(dragon.HpMax, ratio);
        if (health == dragon.NowHp) return;
        dragon.ModifyHealth(health - dragon.NowHp);
        Gate.Send(new UpdateHpQ(dragonId, health));
    }

    /// <summary>Applies the wallpaper's bonus to the dragons that are loaded; the others arrive with it.</summary>
    public void ApplyWallpaperEffect(ApplyWallpaperEffectP msg)
    {
        if (DragonDict.Count == 0 || Player.Current.Cfg<WallpaperCfgs>()[msg.WallpaperId] is not { } wallpaper) return;
        foreach (var dragon in DragonDict.Values) dragon.Enjoy(wallpaper, msg.Times, dragon.Cfg.AttrType);
    }

    /// <summary>Wears a piece from the bag; the piece worn before goes into the bag.</summary>
    public void PutOnEquip(int dragonId, int equipId)
    {
        if (GetDragon(dragonId) is not { } dragon || Bag.Equips?.GetValueOrDefault(equipId) is not { } piece) return;
        UnWieldEquip(dragonId, sync: false);
        dragon.PutOnEquip(piece);
        Bag.RemoveItem(equipId);
        Gate.Send(new PutEquipOnQ(dragonId, equipId));
    }

    /// <param name="sync">False when the server takes the piece off as part of another request.</param>
    public void UnWieldEquip(int dragonId, bool sync)
    {
        if (GetDragon(dragonId)?.TakeOffEquip() is not { } piece) return;
        Bag.AddItem(piece);
        if (sync) Gate.Send(new UnwieldEquipQ(dragonId));
    }

    /// <summary>Like <see cref="Equip.UpgradeReq"/>, for the worn piece.</summary>
    public void UpgradeEquip(int dragonId)
    {
        if (GetDragon(dragonId)?.Equip is { } piece && Bag.BeginUpgrade(piece)) Gate.Send(new DragonEquipUpgradeQ(dragonId));
    }

    /// <summary>Destroys the worn piece. The caller books its material.</summary>
    public void ResolveEquip(int dragonId)
    {
        if (GetDragon(dragonId) is not { } dragon) return;
        dragon.ResolveEquip();
        Gate.Send(new DragonEquipResolveQ(dragonId));
    }

    public void OnEquipUpgradeMsg(int dragonId, UpgradeIncInfo inc) => GetDragon(dragonId)?.OnEquipUpgradeMsg(inc);

    /// <summary>Removes a dragon that the server no longer has, and its app.</summary>
    public void RemoveDragon(int dragonId)
    {
        DragonDict.Remove(dragonId);
        Apps.RemoveAppReq(AppType.Breed, dragonId);
    }

    /// <summary>Releases a dragon; its piece goes into the bag. The caller books the reply's data experience.</summary>
    public async CoroutineTask<UnInstallDragonP> UninstallReq(int dragonId)
    {
        var reply = await Gate.SendAsync(new UnInstallDragonQ(dragonId));
        if (reply.Result != UnInstallDragonResult.Success) return reply;
        UnWieldEquip(dragonId, sync: false);
        RemoveDragon(dragonId);
        return reply;
    }

    /// <summary>Fuses two dragons; their pieces go into the bag. Their apps stay until <see cref="OnMergeSuccess"/>.</summary>
    public async CoroutineTask<DragonFuseResult> MergeDragonAsync(int dragonId, int sacrificeId)
    {
        var reply = await Gate.SendAsync(new DragonFuseQ(dragonId, sacrificeId));
        if (reply.Result != DragonFuseResult.Success) return reply.Result;
        UnWieldEquip(dragonId, sync: true);
        UnWieldEquip(sacrificeId, sync: true);
        DragonDict.Remove(dragonId);
        DragonDict.Remove(sacrificeId);
        return reply.Result;
    }

    /// <summary>Called when the fusion's animation has ended.</summary>
    public void OnMergeSuccess(int dragonId, int sacrificeId)
    {
        RemoveDragon(dragonId);
        RemoveDragon(sacrificeId);
        HasFuseDragonBall = true;
    }
}
