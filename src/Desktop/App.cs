using Kelvarin.Data;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;

namespace Kelvarin.Desktop;

/// <summary>The game in its window: one world, fed by the window and drawn into it.</summary>
sealed class App : IDisposable
{
    readonly WindowInput? _input;
    SoundDevice? _sound;
    readonly bool _showsGallery;

    /// <summary>Runs when a new scene has settled.</summary>
    readonly Timer _tidying = new(_ => Allocator.GiveBack());

    /// <param name="scriptTime">The clock of a script that plays the game; then nobody else touches it.</param>
    public App(Options options, TimeProvider? scriptTime = null)
    {
        DataFolder.Make(options.DataFolder);
        DataFolder.Root = options.DataFolder;
        _showsGallery = options.ShowsGallery;
        Window = new GameWindow(options.Size.Width, options.Size.Height);
        World = new World(scriptTime);
        if (scriptTime is null) _input = new WindowInput(Window, World.Input);
        Window.Hidden += World.SetPaused;
        World.Part<Videos>().Open = FfmpegVideo.Open;
        World.Scenes.Activated += _ => _tidying.Change(5000, Timeout.Infinite);
    }

    public GameWindow Window { get; }
    public World World { get; }

    /// <summary>Shows the first scene.</summary>
    public void Open()
    {
        if (_showsGallery) GalleryScreen.Show();
        else CheckUnZip.Open();
    }

    /// <summary>Until the player closes the window or the game asks to quit.</summary>
    public void Run()
    {
        Window.Step(Frame);
        // Opening the sound takes as long as some pictures, so the first one comes before it.
        _sound = new SoundDevice(Window, World.Part<SoundMixer>());
        Window.Run(Frame);
    }

    public void Dispose()
    {
        _tidying.Dispose();
        _sound?.Dispose();
        World.Dispose();
        _input?.Dispose();
        Window.Dispose();
    }

    public void Frame(DrawQueue queue)
    {
        World.NextFrame();
        World.Draw(queue);
        if (World.WantsToQuit) Window.Close();
    }
}
