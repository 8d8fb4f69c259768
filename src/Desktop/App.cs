using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Script.AssetManagers;

namespace Kelvarin.Desktop;

/// <summary>The game in its window: one world, fed by the window and drawn into it.</summary>
sealed class App : IDisposable
{
    readonly WindowInput? _input;
    SoundDevice? _sound;
    readonly Options _options;

    /// <summary>
    /// Since when nothing has changed and nobody has touched anything; none when all memory was given back since the last scene.
    /// </summary>
    long? _restsSince;

    /// <param name="services">Supplies the address of the services; null for the gallery, which has none.</param>
    /// <param name="scriptTime">The clock of a script that plays the game; then nobody else touches it.</param>
    public App(Options options, LocalServices? services, TimeProvider? scriptTime = null)
    {
        CreateDataFolder(options.DataFolder);
        DataFolder.Root = options.DataFolder;
        _options = options;
        Window = new GameWindow(options.Size.Width, options.Size.Height);
        World = new World(scriptTime);
        if (services is not null) LoginConfig.Services = services.Address;
        if (scriptTime is null) _input = new WindowInput(Window, World.Input);
        Window.Hidden += World.SetPaused;
        World.Part<Videos>().Open = FfmpegVideo.Open;
        if (scriptTime is null) World.Part<DeviceCamera>().Source = new SystemCamera();
        World.Scenes.Activated += _ => _restsSince = Stopwatch.GetTimestamp();
    }

    public GameWindow Window { get; }
    public World World { get; }

    static void CreateDataFolder(string folder)
    {
        try
        {
            DataFolder.Create(folder);
        }
        catch (Exception e) when (e is UnauthorizedAccessException or IOException)
        {
            // The database can't be opened either, and the first scene then shows why.
        }
    }

    /// <summary>Shows the first scene.</summary>
    public void Open()
    {
        if (_options.ShowsGallery) GalleryScreen.Show();
        else CheckUnZip.Open(_options.PlaysTower ? OpenTower : null);

        static void OpenTower() => Script.UI.BabelTowers.BabelTower.Open(1, _ => OpenTower());
    }

    /// <summary>Until the player closes the window or the game asks to quit.</summary>
    /// <param name="afterFirstPicture">Starts what the player can wait for.</param>
    public void Run(Action afterFirstPicture)
    {
        Window.Step(Frame);
        afterFirstPicture();
        // Opening the sound takes as long as some pictures, so the first one comes before it.
        _sound = new SoundDevice(Window, World.Part<SoundMixer>());
        Window.Run(Frame);
    }

    public void Dispose()
    {
        _sound?.Dispose();
        World.Dispose();
        _input?.Dispose();
        Window.Dispose();
    }

    public void Frame(DrawQueue queue)
    {
        _sound?.Recover();
        World.NextFrame();
        World.Draw(queue);
        Window.KeepsScreenOn = World.Part<Videos>().KeepsScreenOn && !Window.IsHidden;
        if (_restsSince is { } since) Tidy(since);
        if (World.WantsToQuit) Window.Close();
    }

    /// <summary>Giving memory back may stop the picture for a few frames, which nobody sees while he does nothing.</summary>
    void Tidy(long restsSince)
    {
        if (World.Input.Events.Length > 0) _restsSince = Stopwatch.GetTimestamp();
        else if (Stopwatch.GetElapsedTime(restsSince).TotalSeconds > 5)
        {
            _restsSince = null;
            Task.Run(Allocator.Trim);
        }
    }
}
