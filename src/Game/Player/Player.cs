using System.Collections;
using System.Reflection;
using Logics.Players;
using NetMsg.App;
using NetMsg.Gate;
using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>
/// The logged-in player: balances, guides, and the features' models, each of which declares its own property of this class. Actions are
/// applied here at once, and the server applies the same changes.
/// </summary>
public sealed partial class Player
{
    /// <summary>Players have ids from here on; smaller ones belong to the characters of the story.</summary>
    public const long MiniPlayerId = 10_000_000_000;

    static readonly PropertyInfo[] _modelProperties =
        [.. typeof(Player).GetProperties().Where(property => property.PropertyType.IsSubclassOf(typeof(ServerModule)))];

    readonly Dictionary<ModuleEnum, ServerModule> _models;
    readonly VirtualAssetRoot _assets = new();
    Stamina _stamina;
    PlayerPersistent? _persistent;

    Player() =>
        _models = _modelProperties.Select(property => (ServerModule)property.GetValue(this)!).ToDictionary(model => model.ModuleEnum);

    /// <summary>Null before the login and after the link has closed.</summary>
    public static Player? Instance { get => _instance.Value; private set => _instance.Value = value; }
    static readonly WorldLocal<Player?> _instance = new();

    /// <summary>The player, for screens and models that exist only after the login; throws when nobody is logged in.</summary>
    public static Player Current => Instance ?? throw new InvalidOperationException("nobody is logged in");

    public long PlayerId { get; private set; }
    public Sex Sex { get; private set; }
    public int Age { get; private set; }

    /// <summary>Seconds before this login.</summary>
    public int TodayOnLineTime { get; private set; }

    public Guide Guides { get; } = new();

    /// <summary>The player's settings on this machine; available from <see cref="NotifierEventType.PlayerInitFinish"/> on.</summary>
    public PlayerPersistent Persistent =>
        _persistent ?? throw new InvalidOperationException("the server has not told yet who the player is");

    /// <summary>False until the server has sent the player's data; earlier messages are ignored.</summary>
    public bool IsInitialized => _persistent is not null;

    public int Gold
    {
        get;
        set
        {
            field = value;
            Notifier.Dispatch(NotifierEventType.UpdateGold);
        }
    }

    public int Diamond
    {
        get;
        set
        {
            field = value;
            Notifier.Dispatch(NotifierEventType.UpdateDiamond);
        }
    }

    /// <summary>The phone's battery. It never recovers locally: the server pushes each increase.</summary>
    public int Stamina
    {
        get => _stamina.Value;
        set
        {
            _stamina = _stamina.Change(value, Gate.ServerTime, Cfg<PlayerCfg>());
            Notifier.Dispatch(NotifierEventType.UpdateStamina);
        }
    }

    /// <summary>The server time, in seconds, at which the current recovery began; 0 while none is running.</summary>
    public int RecoveryStaminaStartTime => _stamina.Since;

    /// <summary>Data experience, for the phone's levels.</summary>
    public int DataExp { get; private set; }

    /// <summary>Called after a successful login, before the player's data arrives.</summary>
    public static void StartPlayer()
    {
        if (Instance is not null) OnClose();
        Instance = new();
    }

    public static void OnClose()
    {
        if (Instance is not { } player) return;
        player._persistent?.Clear();
        player.Drafts.Save();
        AssetManager.Release(player._assets);
        Database.PlayerId = 0;
        Instance = null;
    }

    /// <summary>A table, held as long as the player is logged in.</summary>
    internal T Cfg<T>() where T : class => Helper.getCfg<T>(_assets);

    internal DialogueTree LoadDialogue(string name) => DialogueTree.Load(name, _assets);

    void Initialize(LoginInfoP info)
    {
        (PlayerId, Sex, Age, TodayOnLineTime) = (info.PlayerId, info.Sex, info.Age, info.TodayOnlineTime);
        AppSets.Initialize(info.Apps);
        (Gold, DataExp, Diamond) = (info.Gold, info.DataExp, info.Diamond);
        _stamina = new(info.Stamina, info.RecoveryStaminaStartTime);
        Guides.Initialize(info.Guides);
        Database.PlayerId = PlayerId;
        _persistent = PlayerPersistent.Load();
        foreach (var model in _models.Values) model.OnLogin();
        Notifier.Dispatch(NotifierEventType.PlayerInitFinish);
    }

    internal void Dispatch(ModuleEnum module, IUnPackable msg, IServerCallbackable? request)
    {
        if (module == ModuleEnum.Player) Dispatch(msg);
        else if (IsInitialized) _models.GetValueOrDefault(module)?.Dispatch(msg, request);
    }

    internal void OnAppUpgraded(AppType app, int newLevel)
    {
        foreach (var model in _models.Values)
            if (model.AppType == app) model.OnUpgrade(newLevel);
    }

    /// <summary>These models come first, in this order, because some of them send requests; the order of the others is open.</summary>
    void RefreshDay()
    {
        ServerModule[] first = [CrazyShopping, Chat, Card, Map, Hatch, Mail];
        foreach (var model in first.Union(_models.Values)) model.DayRefresh();
    }

    void Dispatch(IUnPackable msg)
    {
        switch (msg)
        {
            case LoginInfoP info:
                Initialize(info);
                break;
            case DayRefreshP:
                RefreshDay();
                break;
            case RecoveryStaminaP recovery:
                _stamina = _stamina with { Since = Gate.ServerTime };
                Stamina = recovery.Stamina;
                break;
            case GetPlayerDynamicP dynamics:
                DynamicCaches.UpdatePlayerCache(dynamics);
                break;
            case GetPayNotifyUrlP or GetPayFlagsP:
                break;
            default:
                Log.Warning($"未处理的Player消息类型:{msg.GetType().Name}");
                break;
        }
    }

    public int GetMaxStamina() => Cfg<PlayerCfg>().StaminaMax;

    /// <summary>Doesn't wait for a reply: the server validates the name.</summary>
    public void ChangeName(string name) => Gate.Send(new ChangeNameQ(name));

    /// <summary>The guides that were shown.</summary>
    public sealed class Guide
    {
        readonly BitArray _flags = new((int)GuideNameEnum.End);

        internal void Initialize(BitArray flags)
        {
            for (int i = 0; i < _flags.Length; i++) _flags[i] = i < flags.Length && flags[i];
        }

        public bool this[GuideNameEnum flag]
        {
            get => _flags[(int)flag];
            set
            {
                _flags[(int)flag] = value;
                Gate.Send(new SetGuideQ((int)flag));
            }
        }
    }
}
