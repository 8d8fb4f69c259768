using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Desktop;

/// <summary>The game in its window: one world, fed by the window and drawn into it.</summary>
sealed class App : IDisposable
{
    readonly WindowInput _input;

    public App(Options options)
    {
        Directory.CreateDirectory(options.DataFolder);
        Window = new GameWindow(options.Size.Width, options.Size.Height);
        World = new World();
        _input = new WindowInput(Window, World.Input);
        Window.Hidden += World.SetPaused;
    }

    public GameWindow Window { get; }
    public World World { get; }

    /// <summary>Until the player closes the window or the game asks to quit.</summary>
    public void Run() => Window.Run(Frame);

    public void Dispose()
    {
        World.Dispose();
        _input.Dispose();
        Window.Dispose();
    }

    public void Frame(DrawQueue queue)
    {
        World.NextFrame();
        World.Draw(queue);
        if (World.WantsToQuit) Window.Close();
    }
}
