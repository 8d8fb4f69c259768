using System.Collections.Specialized;
using NetMsg.PrisonBreak;

namespace Kelvarin.Server;

sealed partial class PlayerPrisonBreak
{
    /// <summary>The login password has been solved.</summary>
    [Stored] public bool IsUnlocked;

    /// <summary>Bit n is set once folder n is open.</summary>
    [Stored] public int Folders;
    [Stored] public int RefreshTimes;

    /// <summary>What one exchange of each commodity gives.</summary>
    [Stored] public Dictionary<int, int> Offer = [];
}

/// <summary>The prison-break app: which of its passwords are solved, and the store behind it.</summary>
sealed class PrisonBreakModule : Module
{
    const int RefreshesPerDay = 3, CakeFoodId = 5;

    sealed record OfferRow(CommodityType Type, int Min, int Max);

    static readonly Dictionary<CommodityType, OfferRow> _offers =
        EmbeddedTable.Read<OfferRow>("PrisonOffers").ToDictionary(row => row.Type);

    PrisonCommodityCfgs Commodities => Table<PrisonCommodityCfgs>();

    public override void OnFirstLogin(Player player) => BeginDay(player);

    public override void OnNewDay(Player player)
    {
        BeginDay(player);
        player.PushState(() => GetStore(player, new()));
    }

    /// <summary>Refreshes earned by solving folders are kept.</summary>
    void BeginDay(Player player)
    {
        var prison = player.Get<PlayerPrisonBreak>();
        prison.RefreshTimes = Math.Max(prison.RefreshTimes, RefreshesPerDay);
        DrawOffer(prison);
    }

    void DrawOffer(PlayerPrisonBreak prison)
    {
        foreach (var commodity in Commodities.Table)
            prison.Offer[commodity.Id] = World.Random.Next(_offers[commodity.Type].Min, _offers[commodity.Type].Max + 1);
    }

    public UnLockedP IsUnlocked(Player player, UnLockedQ _) => new(player.Get<PlayerPrisonBreak>().IsUnlocked);

    public GetFoldersStateP GetFolders(Player player, GetFoldersStateQ _) => new(new BitVector32(player.Get<PlayerPrisonBreak>().Folders));

    /// <summary>The client has checked the password. A folder brings a refresh of the store, but only once.</summary>
    public void Unlock(Player player, ReqUnLockQ request)
    {
        var prison = player.Get<PlayerPrisonBreak>();
        if (request.Index == 0) prison.IsUnlocked = true;
        if (Table<PrisonFolderCfgs>()[request.Index] is not { Unlock: false } folder || (prison.Folders & 1 << folder.Id) != 0) return;
        prison.Folders |= 1 << folder.Id;
        prison.RefreshTimes++;
    }

    public GetStoreInfoP GetStore(Player player, GetStoreInfoQ _) => new(player.Get<PlayerPrisonBreak>().RefreshTimes, OfferOf(player));

    List<CommodityInfo> OfferOf(Player player) =>
        [.. Commodities.Table.Select(row => new CommodityInfo(row.Id, player.Get<PlayerPrisonBreak>().Offer.GetValueOrDefault(row.Id)))];

    /// <summary>Without a refresh left, the offer stays.</summary>
    public RefreshStoreP Refresh(Player player, RefreshStoreQ _)
    {
        var prison = player.Get<PlayerPrisonBreak>();
        if (prison.RefreshTimes > 0)
        {
            prison.RefreshTimes--;
            DrawOffer(prison);
        }
        return new(OfferOf(player));
    }

    /// <summary>Exchanges stamina for goods. Refused without enough of it, or without room for the eggs.</summary>
    public void Buy(Player player, BuyCommodityQ request)
    {
        int amount = player.Get<PlayerPrisonBreak>().Offer.GetValueOrDefault(request.CfgId);
        if (Commodities[request.CfgId] is not { } commodity || amount == 0) return;
        bool hasRoom = commodity.Type != CommodityType.Egg || World.Module<HatchModule>().HasRoomFor(player, amount);
        if (!hasRoom || !World.Module<PlayerModule>().TakeStamina(player, commodity.Cost))
        {
            World.Module<PlayerModule>().PushStamina(player);
            return;
        }
        World.Grant(player, commodity.Type switch
        {
            CommodityType.Coin => new(RewardType.Gold, [], amount),
            CommodityType.Diamond => new(RewardType.Diamond, [], amount),
            CommodityType.DuelCoin => new(RewardType.DuelGold, [], amount),
            CommodityType.Egg => new(RewardType.Egg, [EggCfgs.UndefinedCfgId], amount),
            CommodityType.EquipFragment => new(RewardType.Material, [], amount),
            _ => new(RewardType.Food, [CakeFoodId], amount),
        });
    }

    [Command("sets how often the prison's store can still be refreshed")]
    public void PrisonRefreshes(Player player, int count)
    {
        player.Get<PlayerPrisonBreak>().RefreshTimes = count;
        player.Push(GetStore(player, new()));
    }
}
