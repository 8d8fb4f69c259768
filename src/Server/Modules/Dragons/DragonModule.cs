/*
 * Takes a player's dragons from birth through feeding, upgrades, evolution and friendship break to
 * release or fusion. Requests look their dragon up with Find and check their conditions before
 * they change it. Logout and the next login share RestingSince, which measures the healing for the
 * time away. Other player data refers to a dragon by its id: its app, and the fighter slots, which
 * keep a dragon from being released or fused.
 */
using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Map;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>A player's dragons. A request that doesn't meet its conditions is dropped, so repeats and late ones do no harm.</summary>
sealed partial class DragonModule : Module
{
    const int StartingKind = 3, BirthHappiness = 20, FusedBallLevel = 5;

    /// <summary>While the player is away, dragons regain a tenth of their health in this time.</summary>
    const int RestSeconds = 360;

    DragonBreedCfg Cfg => Table<DragonBreedCfg>();

    DragonCfg KindOf(Dragon dragon) => Table<DragonCfgs>()[dragon.CfgId]!;

    /// <summary>Null if the player has no such dragon.</summary>
    public Dragon? Find(Player player, int dragonId)
    {
        var dragon = player.Get<PlayerDragons>().Dragons.Find(own => own.Id == dragonId);
        // Set on each lookup, so the level checks after Find follow the current table and not the
        // length it had at birth.
        dragon?.MaxLevel = Table<DragonExpCfgs>().Length;
        return dragon;
    }

    /// <summary>Adds a dragon of level 1 with a random character. The client installs its app.</summary>
    public Dragon Create(Player player, int cfgId, int growth)
    {
        // Birth.Of throws unless the kind has exactly one birth row, which happens before an id is
        // used up.
        var (dragons, birth) = (player.Get<PlayerDragons>(), Birth.Of(cfgId));
        var element = Table<DragonCfgs>()[cfgId]!.AttrType;
        // A dragon resists only its own element: a fire kind with 20 percent gets FireDef 20 and 0
        // for the rest.
        int Defense(DragonAttribute against) => against == element ? birth.Defense : 0;
        var dragon = new Dragon
        {
            Id = dragons.NextId++,
            CfgId = cfgId,
            CharacterId = World.Random.Next(Table<CharacterCfgs>().Length) + 1,
            MaxLevel = Table<DragonExpCfgs>().Length,
            GrowthExp = growth,
            HappyExp = BirthHappiness,
            HpBase = birth.Health,
            AttackBase = birth.Attack,
            NowSp = birth.Energy,
            SpMax = birth.Energy,
            IceDef = Defense(DragonAttribute.Ice),
            FireDef = Defense(DragonAttribute.Fire),
            StormDef = Defense(DragonAttribute.Storm),
            PoisonDef = Defense(DragonAttribute.Poison),
        };
        dragon.ModifyLevel(0);
        dragon.NowHp = dragon.HpMax;
        dragons.Dragons.Add(dragon);
        return dragon;
    }

    /// <summary>Gives the first dragon, with food and equipment for it.</summary>
    public override void OnFirstLogin(Player player)
    {
        var dragon = Create(player, StartingKind, Dragon.MaxPropertyValue);
        // In this slot the dragon counts as a fighter, so Release and Fuse refuse it while it
        // stays there.
        player.Get<PlayerMap>().Fighters[(int)FighterPos.Centre] = dragon.Id;
        foreach (var food in Table<FoodCfgs>().Table)
        {
            bool isOwnFruit = food.FoodType == FoodType.Fruit && food.GetGain(KindOf(dragon).AttrType) is not null;
            player.Get<PlayerFoods>().Add(food.Id, isOwnFruit ? 9 : 1);
        }
        World.Module<EquipModule>().GiveStartingGoods(player, KindOf(dragon).AttrType);
    }

    /// <summary>Heals for the time away, and repairs the apps: a client that stopped right after a birth left one missing.</summary>
    public override void OnBeforeLogin(Player player)
    {
        var dragons = player.Get<PlayerDragons>();
        // Away for 1500 seconds gives 4 tenths, which is 100 of 250 health; an hour or more gives
        // all 10. The lower bound covers a clock that was set back, and an unknown logout time
        // heals nothing.
        int tenths = dragons.RestingSince == 0 ? 0 : Math.Clamp((World.Now - dragons.RestingSince) / RestSeconds, 0, 10);
        // Cleared so that one rest can't heal twice when no logout follows.
        dragons.RestingSince = 0;
        foreach (var dragon in dragons.Dragons)
        {
            dragon.Repair();
            dragon.ModifyHealth(dragon.HpMax * tenths / 10);
        }
        AppModule.MatchApps(player, AppType.Breed, [.. dragons.Dragons.Select(dragon => (dragon.Id, dragon.CfgId, dragon.Name))]);
    }

    public override void OnLogout(Player player) => player.Get<PlayerDragons>().RestingSince = World.Now;

    public override void OnNewDay(Player player)
    {
        var hurt = player.Get<PlayerDragons>().Dragons.FindAll(dragon => dragon.NowHp < dragon.HpMax);
        foreach (var dragon in hurt) dragon.NowHp = dragon.HpMax;
        if (hurt.Count > 0) player.PushState(() => GetAll(player, new()));
    }

    public override void OnWallpaperHours(Player player, WallpaperCfg wallpaper, int hours)
    {
        foreach (var dragon in player.Get<PlayerDragons>().Dragons) dragon.Enjoy(wallpaper, hours, KindOf(dragon).AttrType);
    }

    public override bool OwnsAppOf(Player player, AppType app, AppExtraInfo extra) =>
        app == AppType.Breed && Find(player, extra.Id)?.CfgId == extra.CfgId;

    public GetDragonsP GetAll(Player player, GetDragonsQ _) =>
        new([.. player.Get<PlayerDragons>().Dragons.Select(dragon => dragon.ToMessage())]);

    public void Rename(Player player, ModifyNameQ request)
    {
        if (Find(player, request.DragonId) is not { } dragon) return;
        dragon.ModifyName(Cfg.CleanName(request.Name));
        // Copies the dragon's name after the change, not the request's, so app and dragon agree on
        // the cleaned one.
        player.Get<PlayerApps>().Find(AppType.Breed, dragon.Id)?.Name = dragon.Name;
    }

    public void Upgrade(Player player, DragonUpgradeQ request)
    {
        if (Find(player, request.DragonId) is not { } dragon || dragon.Level >= dragon.MaxLevel) return;
        // The row of the current level holds the price of the next: going from 4 to 5 costs row 4.
        // One request buys one level.
        int cost = Table<DragonExpCfgs>()[dragon.Level]!.NeedExp;
        if (dragon.NowExp >= cost) dragon.Upgrade(cost);
    }

    public void Feed(Player player, EatFoodQ request)
    {
        if (Find(player, request.DragonId) is not { } dragon || Table<FoodCfgs>()[request.FoodId] is not { } food) return;
        // TryTake comes last because it uses the food up; an unknown dragon or food costs nothing.
        if (player.Get<PlayerFoods>().TryTake(food.Id)) dragon.Eat(food, KindOf(dragon).AttrType, Table<DragonExpCfgs>());
    }

    public void UpdateHealth(Player player, UpdateHpQ request)
    {
        // The client reports the health, and it is kept from 1 to HpMax: of 250, a report of 0
        // becomes 1 and 300 becomes 250.
        if (Find(player, request.DragonId) is { } dragon) dragon.NowHp = Math.Max(1, Math.Min(request.Health, dragon.HpMax));
    }

    public void Evolve(Player player, DragonEvolutionQ request)
    {
        if (Find(player, request.DragonId) is not { Equip: { } piece } dragon) return;
        // Read before Evolve changes the kind, so the card below comes from the old form.
        var kind = KindOf(dragon);
        // An EvoId of 0 marks a last form. The request must name the piece the dragon wears, and
        // that piece needs a level of its own.
        if (kind.EvoId == 0 || dragon.Level < kind.EvoLv || piece.EquipId != request.EquipId || piece.Level < Cfg.EvolutionLvlLimit) return;
        dragon.Evolve(kind.EvoId);
        player.Get<PlayerApps>().Find(AppType.Breed, dragon.Id)?.ExtraCfgId = dragon.CfgId;
        World.Module<SettingModule>().CountAchievement(player, AchievementType.DragonEvolutionTimes);
        // A kind's last card is the one for the friendship break.
        GiveCard(player, kind.Cards.Length > 1 ? kind.Cards[..^1] : kind.Cards);
    }

    public void Break(Player player, DragonBreakQ request)
    {
        if (Find(player, request.DragonId) is not { IsBreaked: false, FriendExp: >= Dragon.MaxPropertyValue } dragon) return;
        dragon.Break();
        GiveCard(player, KindOf(dragon).Cards[^1..]);
    }

    /// <summary>
    /// Needs at least one card, and a mailable card for the drawn skin, or First throws.
    /// </summary>
    void GiveCard(Player player, DragonCfg.Card[] cards)
    {
        int skin = cards[World.Random.Next(cards.Length)].SkinId;
        int id = Table<MailableCardCfgs>().Mailables.First(row => row.Value.Type == MailableCardType.Skin && row.Value.CfgId == skin).Key;
        World.Grant(player, new(RewardType.MailableCard, [id], 1));
    }

    /// <summary>The reply has only one refusal, so a dragon that is gone gets it too.</summary>
    public UnInstallDragonP Release(Player player, UnInstallDragonQ request)
    {
        if (Find(player, request.DragonId) is not { } dragon || IsFighter(player, dragon)) return new(UnInstallDragonResult.IsFighter, 0);
        Remove(player, dragon);
        int reward = DragonGrowth.GetReleaseReward(dragon.HappyExp);
        World.Grant(player, new(RewardType.DataExp, [], reward));
        return new(UnInstallDragonResult.Success, reward);
    }

    /// <summary>Turns two dragons into a dragon ball of the first one's element.</summary>
    public DragonFuseP Fuse(Player player, DragonFuseQ request)
    {
        // Naming the same dragon twice is refused, or one dragon would pay for both.
        if (Find(player, request.DragonId) is not { } dragon || Find(player, request.SacrificeId) is not { } other || other == dragon)
            return new(DragonFuseResult.NotExists);
        if (IsFighter(player, dragon) || IsFighter(player, other)) return new(DragonFuseResult.InFight);
        var equips = Table<EquipCfgs>();
        int appLevel = player.Get<PlayerApps>().Find(AppType.Breed, dragon.Id)?.Level ?? 1;
        if (player.Get<PlayerEquipment>().Bag.Count >= equips.GetCapacity(appLevel)) return new(DragonFuseResult.EquipFull);
        // Only the first dragon has to be a last form; each needs the merge level of its own kind.
        if (KindOf(dragon).EvoId != 0 || dragon.Level < KindOf(dragon).MergeLv || other.Level < KindOf(other).MergeLv)
            return new(DragonFuseResult.NeedLevel);

        Remove(player, dragon);
        Remove(player, other);
        // The removed dragon's object still gives its element. The grant's arguments are kind and
        // level, in the order GrantPieces reads them.
        var ball = equips._table.First(piece => piece.IsDragonBall && piece.ElementType == KindOf(dragon).AttrType);
        World.Grant(player, new(RewardType.Equip, [ball.Id, FusedBallLevel], 1));
        return new(DragonFuseResult.Success);
    }

    static bool IsFighter(Player player, Dragon dragon) => player.Get<PlayerMap>().Fighters.Contains(dragon.Id);

    static void Remove(Player player, Dragon dragon)
    {
        // The worn piece goes back to the bag first, or it would vanish with the dragon. Fighter
        // slots aren't cleared here, so callers check IsFighter beforehand.
        player.Get<PlayerEquipment>().TakeOff(dragon);
        player.Get<PlayerDragons>().Dragons.Remove(dragon);
        player.Get<PlayerApps>().Remove(AppType.Breed, dragon.Id);
    }
}
