using System.Collections.Specialized;
using NetMsg.PrisonBreak;

namespace Kelvarin.Game;

partial class Player
{
    public PrisonBreak PrisonBreak { get; } = new();
}

/// <summary>
/// Which passwords of the prison-break app are solved, and its store. Everything is loaded on first use. Unlocking and exchanging apply at
/// once, and the server applies the same.
/// </summary>
public sealed class PrisonBreak() : ServerModule(ModuleEnum.PrisonBreak)
{
    static class SyncFlag
    {
        public const int UnLocked = 2, Folders = 4;
    }

    bool _isUnlocked;
    int _refreshTimes;
    Dictionary<int, int>? _commodities;
    BitVector32 _folders;

    /// <summary>Which values have been loaded.</summary>
    BitVector32 _syncFlags;

    /// <summary>A view of the store that always shows the current values.</summary>
    public readonly struct StoreInfo(PrisonBreak prisonBreak)
    {
        public int RefreshTimes { get => prisonBreak._refreshTimes; set => prisonBreak._refreshTimes = value; }

        /// <summary>What one exchange gives, by the commodity's id.</summary>
        public IReadOnlyDictionary<int, int> Commodities => prisonBreak._commodities!;
    }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is not GetStoreInfoP store) return;
        (_refreshTimes, _commodities) = (store.RefreshTimes, []);
        SetOffer(store.Infos);
    }

    void SetOffer(List<CommodityInfo> infos)
    {
        foreach (var info in infos) _commodities![info.CfgId] = info.Number;
    }

    /// <summary>Whether the login password has been solved.</summary>
    public async CoroutineTask<bool> IsUnLockedAsync()
    {
        if (_syncFlags[SyncFlag.UnLocked]) return _isUnlocked;
        bool isUnlocked = (await Gate.SendAsync(new UnLockedQ())).UnLocked;
        _syncFlags[SyncFlag.UnLocked] = true;
        return _isUnlocked = isUnlocked;
    }

    /// <summary>Bit n is set once folder n is open.</summary>
    public async CoroutineTask<BitVector32> GetFolderStateAsync()
    {
        if (_syncFlags[SyncFlag.Folders]) return _folders;
        var folders = (await Gate.SendAsync(new GetFoldersStateQ())).LockState;
        _syncFlags[SyncFlag.Folders] = true;
        return _folders = folders;
    }

    public async CoroutineTask<StoreInfo> GetStoreInfoAsync()
    {
        if (_commodities is null) await Gate.SendAsync(new GetStoreInfoQ());
        return new(this);
    }

    /// <summary>Spends a refresh on a new offer, if one is left. The store must have been loaded.</summary>
    public async CoroutineTask<StoreInfo> RefreshStoreAsync()
    {
        if (_refreshTimes <= 0) return new(this);
        _refreshTimes--;
        var reply = await Gate.SendAsync(new RefreshStoreQ());
        _commodities!.Clear();
        SetOffer(reply.Infos);
        return new(this);
    }

    /// <summary>Pays a commodity's price in stamina. Eggs and cakes arrive from the server. The caller checks stamina and room.</summary>
    public void BuyCommodity(PrisonCommodityCfg commodityCfg, int num)
    {
        var player = Player.Current;
        switch (commodityCfg.Type)
        {
            case CommodityType.Coin: player.ModifyGold(num); break;
            case CommodityType.Diamond: player.ModifyDiamond(num); break;
            case CommodityType.DuelCoin: player.Card.ModifyDuelCoin(num); break;
            case CommodityType.EquipFragment: player.Equip.ModifyMaterial(num, noticeSvr: false); break;
        }
        player.ModifyStamina(-commodityCfg.Cost);
        Gate.Send(new BuyCommodityQ(commodityCfg.Id));
    }

    /// <summary>Records that a password has been solved: 0 is the login, any other number that folder, which brings a refresh.</summary>
    public void ReqUnLock(int index)
    {
        if (index == 0) _isUnlocked = true;
        else
        {
            _refreshTimes++;
            _folders[1 << index] = true;
        }
        Gate.Send(new ReqUnLockQ(index));
    }
}
