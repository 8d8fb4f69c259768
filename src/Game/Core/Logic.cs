using System.Globalization;

namespace Kelvarin.Game;

/// <summary>Where the services are that one logs in with.</summary>
public sealed class LoginInfo
{
    /// <summary>The account service names the game server itself; 0 leaves it the choice.</summary>
    public int ServerId { get; set; }
    public string UpdateUrl { get; set; } = "";
    public string LoginUrl { get; set; } = "";

    /// <summary>Takes the addresses; the server stays as it is.</summary>
    public void Initialize(LoginConfig cfg) => (UpdateUrl, LoginUrl) = (cfg.UpdateServerUrl, cfg.LoginServerUrl);
}

/// <summary>
/// The game's root: brings its services up in order, runs them once a frame, and closes them once. It survives every scene.
/// </summary>
public sealed class Logic : Component
{
    public const int InvalidId = 0;
    public const int InvalidValue = -1;

    static Logic? _instance;

    readonly LoginInfo _loginInfo = new();
    GameLogger _logger = null!;
    LocationManager _location = null!;
    MachineSettings _settings = null!;
    bool _inClosing;

    public static Logic Instance => _instance.Live() ?? throw new InvalidOperationException("The game's root has not been made yet");

    public static LoginInfo LoginInfo => Instance._loginInfo;
    public static LocationManager Location => Instance._location;

    /// <summary>The settings of this machine, read once at the start.</summary>
    public static MachineSettings Settings => Instance._settings;

    /// <summary>
    /// Called by the first scene; later calls do nothing. False when the game can't keep any data, which the player is told: then nothing
    /// else may begin, and the game ends when he has read it.
    /// </summary>
    public static bool Initialize()
    {
        if (_instance.Live() is { } running) return !running._inClosing;
        // Numbers and dates on screen follow the main thread.
        CultureInfo.CurrentCulture = new CultureInfo("zh-CN");
        var root = new SceneObject("Logic");
        root.World.Scenes.MakePersistent(root);
        _instance = root.Add<Logic>();
        return !_instance._inClosing;
    }

    /// <summary>Takes over what the update screen has read.</summary>
    public void SetLoginCfg(LoginConfig loginCfg)
    {
        _loginInfo.Initialize(loginCfg);
        _logger.filterLogType = (LogType)loginCfg.LogLevel;
    }

    protected override void OnWake()
    {
        _logger = new GameLogger(DataFolder.Root);
        _settings = MachineSettings.Load(DataFolder.Root);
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

    /// <summary>The data belong to another running game, or can't be kept: they are left alone, the settings too.</summary>
    void Refuse(StoreException e)
    {
        Engine.Log.Exception(e, "The game can't start");
        _inClosing = true;
        _logger.Close();
        PlainMessage.Show(e, () => World.WantsToQuit = true);
    }

    protected override void OnFrame()
    {
        FrameDispatcher.Update();
        TimerManager.Update();
        if (World.Input.WasBackPressed) BackKeyButton.PressBackKey();
        Gate.Update();
        Notifier.Update();
    }

    protected override void OnMinimized() => _logger.Flush(force: true);
    protected override void OnRestored() => _logger.Flush(force: true);
    protected override void OnQuit() => Close();

    /// <summary>
    /// First what must be saved, then the stores, the log last. A step that fails doesn't keep the others from their turn.
    /// </summary>
    public void Close()
    {
        if (_inClosing) return;
        _inClosing = true;
        foreach (var step in (Action[])
        [
            FrameDispatcher.Close,
            _settings.CreateFile,
            Gate.Close,
            Database.Close,
            AssetManager.Close,
            _logger.Close,
        ])
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                Engine.Log.Exception(e, "Closing the game");
            }
        }
    }
}
