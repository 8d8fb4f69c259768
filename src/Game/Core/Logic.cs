using System.Globalization;

namespace Kelvarin.Game;

/// <summary>The addresses of the login and update services.</summary>
public sealed class LoginInfo
{
    /// <summary>The requested game server; 0 lets the account service choose.</summary>
    public int ServerId { get; set; }
    public string UpdateUrl { get; set; } = "";
    public string LoginUrl { get; set; } = "";

    /// <summary>Copies the addresses from the configuration and keeps the server id.</summary>
    public void Initialize(LoginConfig cfg) => (UpdateUrl, LoginUrl) = (cfg.UpdateServerUrl, cfg.LoginServerUrl);
}

/// <summary>
/// The game's root object: starts its services in order, updates them every frame and shuts them down. It survives all scene switches.
/// </summary>
public sealed class Logic : Component
{
    public const int InvalidId = 0;
    public const int InvalidValue = -1;

    static readonly WorldLocal<Logic?> _instance = new();

    readonly LoginInfo _loginInfo = new();
    GameLogger _logger = null!;
    LocationManager _location = null!;
    MachineSettings _settings = null!;
    bool _inClosing;

    public static Logic Instance => _instance.Value.Live() ?? throw new InvalidOperationException("The game's root has not been made yet");

    public static LoginInfo LoginInfo => Instance._loginInfo;
    public static LocationManager Location => Instance._location;

    /// <summary>The settings of this machine, read once at the start.</summary>
    public static MachineSettings Settings => Instance._settings;

    /// <summary>
    /// Called by the first scene; later calls do nothing. Returns false if the data folder is unusable. The player is then told, nothing
    /// else may start, and the game quits after the message.
    /// </summary>
    public static bool Initialize()
    {
        if (_instance.Value.Live() is { } running) return !running._inClosing;
        // Numbers and dates on screen follow the main thread. Without ICU, .NET writes them as in English.
        var chinese = new CultureInfo("zh-CN");
        var dates = chinese.DateTimeFormat;
        dates.ShortDatePattern = "yyyy/M/d";
        dates.DayNames = ["星期日", "星期一", "星期二", "星期三", "星期四", "星期五", "星期六"];
        dates.MonthNames = dates.MonthGenitiveNames =
            ["一月", "二月", "三月", "四月", "五月", "六月", "七月", "八月", "九月", "十月", "十一月", "十二月", ""];
        CultureInfo.CurrentCulture = chinese;
        var root = new SceneObject("Logic");
        root.World.Scenes.MakePersistent(root);
        _instance.Value = root.Add<Logic>();
        return !_instance.Value._inClosing;
    }

    /// <summary>Applies the configuration that the update screen has loaded.</summary>
    public void SetLoginCfg(LoginConfig loginCfg)
    {
        _loginInfo.Initialize(loginCfg);
        _logger.filterLogType = (LogType)loginCfg.LogLevel;
    }

    protected override void OnWake()
    {
        _logger = new GameLogger(GameFolder.Root);
        _settings = MachineSettings.Load(GameFolder.Root);
        TimerManager.Initialize();
        AssetManager.Initialize();
        try
        {
            Database.Initialize();
        }
        catch (StoreException e)
        {
            Refuse(e);
            return;
        }
        TimerManager.AddTimer(500, DynamicCaches.Persistent, cycle: true);
        AudioManager.Initialize();
        World.Random.Seed((int)TimerManager.UtcTimeStamp);
        World.Input.MultiTouch = false;
        _location = Object.Add<LocationManager>();
        _location.Device = new DeviceLocation(_settings);
    }

    /// <summary>Reports that the data folder is in use or not writable, and leaves it untouched, including the settings.</summary>
    void Refuse(StoreException e)
    {
        _inClosing = true;
        if (e.Error == StoreError.InUse)
        {
            // The log file is the running game's.
            _logger.Close();
            Data.Log.Warning($"The game can't start: {e.Message}");
        }
        else
        {
            Data.Log.Exception(e, "The game can't start");
            _logger.Close();
        }
        PlainMessage.Show(e, () => World.WantsToQuit = true);
    }

    protected override void OnFrame()
    {
        FrameDispatcher.Update();
        TimerManager.Update();
        Gate.Update();
        Notifier.Update();
    }

    protected override void OnMinimized() => _logger.Flush(force: true);
    protected override void OnRestored() => _logger.Flush(force: true);
    protected override void OnQuit() => Close();

    /// <summary>Saves, then closes the stores, and the log last. A failing step doesn't stop the others.</summary>
    public void Close()
    {
        if (_inClosing) return;
        _inClosing = true;
        Action[] steps =
        [
            // A text field that is being edited reports its end, and its handlers may need the assets and the player.
            World.Part<PointerEvents>().AbandonGestures,
            FrameDispatcher.Close,
            _settings.CreateFile,
            Gate.Close,
            Database.Close,
            AssetManager.Close,
            _logger.Close,
        ];
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                Data.Log.Exception(e, "Closing the game");
            }
        }
    }
}
