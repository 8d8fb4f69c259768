/*
 * Raises dragons in three works: eggs become dragons, dragons are fed and released, and the
 * fighter is equipped until it evolves. Each DoNext tries its steps in a fixed order and stops at
 * the first that returns true, so one call does at most one piece of work, and false means that
 * nothing could be done now. The steps hand results to each other only through the player's state,
 * such as the dragon dictionary, the installed apps, the food and the gold. That is why both
 * dragon works check the synchronization of the dragons before they decide anything.
 */
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Hatch;

namespace Kelvarin.Desktop.Tests;

/// <summary>Keeps the hatcher and the dragons' places full, and sells what doesn't fit.</summary>
sealed class TendEggs(Journey journey) : DayWork(journey)
{
    static EggCfgs Kinds => Table<EggCfgs>();
    /// <summary>
    /// At least 1, so that the limits and prices are not looked up for level 0.
    /// </summary>
    static int AppLevel => Math.Max(1, Player.AppSets.GetAppLevelByCfgId((int)AppType.Egg));

    /// <summary>
    /// The egg ids come from the extra info of the installed Hatch apps, where Install puts them
    /// when an egg starts to hatch.
    /// </summary>
    static IEnumerable<int> Hatching => Player.AppSets.GetApplicationIds()
        .Select(id => Player.AppSets.GetApplication(id)!)
        .Where(app => app.CfgId == (int)AppType.Hatch)
        .Select(app => app.ExtraInfo!.Id);

    protected override bool DoNext()
    {
        Wait(() => Player.Dragons.CheckDragonSynchronized());
        // Selling comes last, so an egg is only sold when none can be opened, identified or
        // hatched at the moment.
        return Open() || Identify() || Hatch() || Sell();
    }

    bool Open()
    {
        int ready = Hatching.FirstOrDefault(id => Wait(() => Player.Hatch.GetHatchingEggAsync(id))!.HatchTime <= Gate.ServerTime);
        // FirstOrDefault gives 0 when no egg has reached its hatch time, so 0 stands for none
        // here.
        if (ready == 0) return false;
        // The ids are copied before the egg is smashed, because the newborn is found by
        // comparison: with 3 and 5 before and 3, 5 and 9 after, it is 9. Single throws unless
        // exactly one dragon is new.
        int[] former = [.. Player.Dragons.DragonDict.Keys];
        Player.Hatch.SmashEggReq(ready);
        Spend(30);
        var born = Player.Dragons.DragonDict.Values.Single(dragon => !former.Contains(dragon.Id));
        // The Hatch app goes and a Breed app with the dragon's own id comes, so the egg no longer
        // counts in HasPlace but the dragon does.
        Player.AppSets.RemoveAppReq(AppType.Hatch, ready);
        Install(AppType.Breed, born.Id, born.CfgId);
        return true;
    }

    void Install(AppType app, int id, int cfgId) =>
        Assert.Equal(InstallResult.Success, Wait(() => Player.AppSets.InstallAsync((int)app, new(id, cfgId))).Result);

    /// <summary>
    /// A hatching egg already takes the place of the dragon that it will become. With a limit of 4,
    /// three dragons and one such egg leave no place.
    /// </summary>
    static bool HasPlace => Player.Dragons.DragonDict.Count + Hatching.Count() < Kinds.GetAppLevelDragonLimit(AppLevel);

    bool Identify()
    {
        var eggs = Wait(Player.Hatch.GetEggsAsync).Values;
        int price = Kinds[EggCfgs.UndefinedCfgId]!.IdentifyGold;
        // Only one identified egg waits at a time: while there is one, Hatch has to use it before
        // more gold is spent. Without a place, nothing is identified either.
        if (!HasPlace || Player.Gold < price || eggs.Any(egg => egg.CfgId != EggCfgs.UndefinedCfgId)) return false;
        if (eggs.FirstOrDefault() is not { } egg) return false;
        // The inner call is an argument and so runs first: the server's reply is there before
        // IdentifyEgg gets it together with the price.
        Player.Hatch.IdentifyEgg(egg.EggId, Wait(() => Player.Hatch.IdentifyEggAsync(egg.EggId)), price);
        Spend(15);
        return true;
    }

    bool Hatch()
    {
        var egg = Wait(Player.Hatch.GetEggsAsync).Values.FirstOrDefault(egg => egg.CfgId != EggCfgs.UndefinedCfgId);
        if (egg is null || !HasPlace) return false;
        var cfg = Table<HatchCfg>();
        Assert.Equal(HatchResult.Success, Wait(() => Player.Hatch.HatchEggReq(egg.EggId, cfg.SlotOpenTime, cfg.InitGrowthExp)).Result);
        // From here on Hatching lists the egg by this id, and Open can find it.
        Install(AppType.Hatch, egg.EggId, egg.CfgId);
        Spend(15);
        return true;
    }

    /// <summary>Leaves room for the eggs of this evening.</summary>
    bool Sell()
    {
        var eggs = Wait(Player.Hatch.GetEggsAsync).Values;
        // Sells one egg per call until half the limit is left: with a limit of 8, the fifth egg is
        // sold and four stay.
        if (eggs.Count <= Kinds.GetAppLevelEggLimit(AppLevel) / 2) return false;
        var egg = eggs.First();
        Player.Hatch.SellEggReq(egg.EggId, Kinds[egg.CfgId]!.GetAppLevelSellGold(AppLevel));
        Spend(10);
        return true;
    }
}

/// <summary>
/// Feeds the fighter and raises its level. The other dragons get what it doesn't need, live under a wallpaper that they like, and are let
/// go once they are happy.
/// </summary>
sealed class TendDragons(Journey journey) : DayWork(journey)
{
    protected override bool DoNext()
    {
        Wait(() => Player.Dragons.CheckDragonSynchronized());
        Wait(Player.Food.GetFoodInfoAsync);
        var fighter = Fighter;
        // The fighter is left out, so it can't be let go. The happiest come first, so Please keeps
        // feeding the dragon that is closest to its release instead of spreading the food.
        List<Dragon> others =
            [.. Player.Dragons.DragonDict.Values.Where(dragon => dragon != fighter).OrderByDescending(dragon => dragon.HappyExp)];
        return RaiseLevel(fighter) || Heal(fighter) || LetGo(others) || Please(others, fighter) || ChooseWallpaper(others);
    }

    bool RaiseLevel(Dragon fighter)
    {
        // Checked before the table is read, since the cost stands in the row of the current level.
        if (fighter.Level >= fighter.MaxLevel) return false;
        int cost = Table<DragonExpCfgs>()[fighter.Level]!.NeedExp;
        if (fighter.NowExp < cost) return false;
        Player.Dragons.UpgradeDragon(fighter.Id, cost);
        Spend(10);
        return true;
    }

    bool Heal(Dragon fighter)
    {
        // Below 60 percent of its health the fighter is fed: with a maximum of 200, at 119 but not
        // at 120.
        if (fighter.NowHp >= fighter.HpMax * 0.6) return false;
        var healing = Table<FoodCfgs>().Table
            .Where(food => Player.Food.GetCount(food.Id) > 0 && food.GetGain(fighter.Cfg.AttrType)?.Property == PropertyType.HP);
        // Of the healing food, the kind that pleases least is eaten first. With none in stock
        // MinBy gives null, and Feed returns false.
        return Feed(fighter, healing.MinBy(food => food.HappyInc));
    }

    /// <summary>Food that a fighter could need is kept.</summary>
    bool Please(List<Dragon> others, Dragon fighter)
    {
        if (others.Find(dragon => dragon.HappyExp < Dragon.MaxPropertyValue) is not { } dragon) return false;
        // What a food does depends on the attribute of the dragon, so it is judged by the
        // fighter's, not by that of the dragon that eats it. Food without any gain for the fighter
        // is spare, unless its effect is a level.
        bool IsSpare(FoodConfig food) => food.GetGain(fighter.Cfg.AttrType)?.Property != PropertyType.HP && food.Effect != FoodEffect.Level;
        return Feed(dragon, Table<FoodCfgs>().Table.FirstOrDefault(food => Player.Food.GetCount(food.Id) > 0 && IsSpare(food)));
    }

    bool Feed(Dragon dragon, FoodConfig? food)
    {
        if (food is null) return false;
        Player.Dragons.EatFoodReq(dragon.Id, food);
        Spend(4);
        return true;
    }

    bool LetGo(List<Dragon> others)
    {
        if (others.Find(dragon => dragon.HappyExp == Dragon.MaxPropertyValue) is not { } happy) return false;
        var reply = Wait(() => Player.Dragons.UninstallReq(happy.Id));
        Assert.Equal(UnInstallDragonResult.Success, reply.Result);
        // The data that the dragon leaves behind is added here from the reply, and RaisePhoneLevel
        // can spend it.
        Player.ModifyDataExp(reply.ExpInc);
        Spend(20);
        return true;
    }

    bool ChooseWallpaper(List<Dragon> others)
    {
        int level = Player.AppSets.GetAppLevelByCfgId((int)AppType.Wallpaper);
        if (others.Count == 0 || level == 0) return false;
        // Counts a paper's gain once for each dragon of its attribute: a gain of 3 with two such
        // dragons makes 6.
        int Pleasure(WallpaperCfg paper) => paper.HappyInc * others.Count(dragon => dragon.Cfg.AttrType == paper.Attribute);
        var best = Table<WallpaperCfgs>().Table.Where(paper => paper.IsUnlockedAt(level)).MaxBy(Pleasure)!;
        // Returns false once the best paper hangs, or else this step would repeat until bedtime. A
        // paper that pleases nobody isn't worth a change.
        if (best.Id == Player.Wallpaper.WallpaperId || Pleasure(best) == 0) return false;
        Wait(() => Player.Wallpaper.ActiveWallpaperAsync(best.Id));
        Spend(15);
        return true;
    }
}

/// <summary>Raises the fighter's piece of equipment until the fighter can evolve.</summary>
sealed class EvolveDragon(Journey journey) : DayWork(journey)
{
    protected override bool DoNext()
    {
        Wait(Player.Equip.GetEquip);
        var fighter = Fighter;
        int wantedLevel = Table<DragonBreedCfg>().EvolutionLvlLimit;
        if (fighter.Equip is not { } piece) return PutOnAPiece(fighter);
        if (piece.Level < wantedLevel)
        {
            var cost = Table<EquipCostCfgs>()[piece.Level]!;
            // Too little material leads to the shop, too little gold to a pause until other works
            // have earned some.
            if (Player.Equip.Materials < cost.UpgradeMatCount) return BuyMaterial();
            if (Player.Gold < cost.UpgradeGold) return false;
            Player.Dragons.UpgradeEquip(fighter.Id);
            Spend(10);
            return true;
        }
        // Reached only with a piece of the wanted level, so the piece always comes before the
        // evolution.
        if (fighter.IsEvolved() || fighter.Level < fighter.Cfg.EvoLv) return false;
        Player.Dragons.EvolveDragon(fighter.Id, fighter.Cfg.EvoId);
        Spend(30);
        return true;
    }

    /// <summary>The shop has some on most days.</summary>
    bool BuyMaterial()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.Buy) is null) return false;
        var store = Player.CrazyShopping.Store;
        var pool = store.Cfg.GoodsPool;
        // Two indexes are at work: GoodsIndex points into the pool, which tells type and currency,
        // while the result is the position among the offers, which SelectGoods takes. It is -1
        // when nothing fits.
        int slot = Wait(store.GetGoodsInfosAsync).FindIndex(offer =>
            offer.Stock > 0 && pool[offer.GoodsIndex] is { Type: GoodsType.EquipmentFragment, MoneyType: MoneyType.Diamond });
        if (slot < 0) return false;
        store.SelectGoods(slot);
        Spend(20);
        return Wait(store.BuyGoods) == PurchaseResult.Success;
    }

    bool PutOnAPiece(Dragon fighter)
    {
        // Tuples compare their first item first, so level 5 with attack 10 beats level 4 with
        // attack 90. Attack only decides between equal levels.
        if (Player.Equip.Equips!.Values.MaxBy(piece => (piece.Level, piece.Attack)) is not { } best) return false;
        Player.Dragons.PutOnEquip(fighter.Id, best.EquipId);
        Spend(10);
        return true;
    }
}
