using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

partial class Player
{
    public CrazyShopping CrazyShopping { get; } = new();
}

/// <summary>
/// The player's half of the shop: post money and tickets, orders and addresses, the store and its gift packs. Each part is loaded on first
/// use; after that only pushes and the player's own actions change it.
/// </summary>
public sealed partial class CrazyShopping() : ServerModule(ModuleEnum.CrazyShopping)
{
    /// <summary>A number of the server's that is requested on first use.</summary>
    public sealed class SyncValue
    {
        int? _value;

        public async CoroutineTask<int> Get()
        {
            // The reply sets the numbers of all SyncValues before this resumes.
            if (_value is null) await Gate.SendAsync(new GetPostInfoQ());
            return _value!.Value;
        }

        /// <summary>Does nothing while the number is unknown: the server will send the new one.</summary>
        public void Modify(int value) => _value = Balance.Add(_value, value);

        /// <param name="force">Sets an unknown number too.</param>
        public void Set(int value, bool force = false)
        {
            if (force || _value is not null) _value = value;
        }
    }

    /// <summary>Pays for mailing cards, as <see cref="Ticket"/> does.</summary>
    public SyncValue PostMoney { get; } = new();
    public SyncValue Ticket { get; } = new();

    /// <summary>The server time from which the quick sign-in can be used again.</summary>
    public SyncValue QuickSignTime { get; } = new();

    /// <summary>The server time from which adverts for post money can be watched again, and how many are left until then.</summary>
    public SyncValue AdSignTime { get; } = new();
    public SyncValue AdTimes { get; } = new();

    /// <summary>Adverts for stamina that are left today.</summary>
    public SyncValue AdBatteryTimes { get; } = new();

    static BuyCfg Cfg => Player.Current.Cfg<BuyCfg>();

    /// <summary>Replies are booked here and not after an await, which never resumes if the player leaves the scene meanwhile.</summary>
    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetPostInfoP post: OnPostInfo(post); break;
            case MakeOrderP reply when request is MakeOrderQ order: OnOrderMade(order, reply); break;
            case AddAddressP reply when request is AddAddressQ added: OnAddressAdded(added, reply.Result); break;
            case BuyGiftPackageP reply when request is BuyGiftPackageQ pack: OnPackBought(pack, reply.Result); break;
            case GetStoreInfoP store: Store.OnOffers(store.RefreshTimes, store.Infos.Select(ToOffer)); break;
            case RefreshStoreP redrawn: Store.OnNewOffers(redrawn.Infos.Select(ToOffer)); break;
            case BuyCommodityP reply when request is BuyCommodityQ buy: Store.OnPurchase(buy.CfgId, (PurchaseResult)reply.Result); break;
        }
    }

    static StoreOffer ToOffer(CommodityInfo info) => new(info.CfgId, info.Number);

    void OnPostInfo(GetPostInfoP post)
    {
        PostMoney.Set(post.Gold, force: true);
        Ticket.Set(post.Ticket, force: true);
        QuickSignTime.Set(post.SignTime, force: true);
        AdSignTime.Set(post.AdSignTime, force: true);
        AdTimes.Set(post.AdTimes, force: true);
        AdBatteryTimes.Set(post.AdStaminaTimes, force: true);
    }

    /// <summary>The new day brings new goods and new adverts.</summary>
    public override void DayRefresh()
    {
        Gate.Send(new GetStoreInfoQ());
        AdBatteryTimes.Set(Cfg.AdBatteryTimes, force: true);
    }

    /// <summary>Signs in for post money. The caller checks <see cref="QuickSignTime"/>.</summary>
    public void SignQuick()
    {
        Gate.Send(new SignQ());
        PostMoney.Modify(Cfg.QuickSignRwdNum);
        QuickSignTime.Set(Cfg.QuickSignWait.Begin(Gate.ServerTime));
    }

    /// <summary>Returns whether an advert can be watched for post money. Starts the next round of them if it is time.</summary>
    public async CoroutineTask<bool> CheckAdTimes()
    {
        if (await AdTimes.Get() > 0) return true;
        if (Gate.ServerTime < await AdSignTime.Get()) return false;
        Gate.Send(new AdSignQ());
        AdTimes.Set(Cfg.AdSignTimesPerCoolDown);
        return true;
    }

    /// <summary>Takes the post money for an advert that was watched; returns false if none is left.</summary>
    public async CoroutineTask<bool> WatchAd()
    {
        int left = await AdTimes.Get();
        if (left <= 0) return false;
        Gate.Send(new WatchAdQ());
        AdTimes.Modify(-1);
        PostMoney.Modify(Cfg.AdSignRwdNum);
        if (left == 1) AdSignTime.Set(Cfg.AdSignWait.Begin(Gate.ServerTime));
        return true;
    }

    /// <summary>
    /// Takes the stamina for an advert that was watched. The caller checks <see cref="AdBatteryTimes"/> and whether there is room for it.
    /// </summary>
    public void GetAdBatteryReward()
    {
        Gate.Send(new WatchAdStaminaQ());
        AdBatteryTimes.Modify(-1);
        Player.Current.AddReward(Cfg.AdBatteryReward);
    }
}
