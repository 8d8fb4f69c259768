using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Script.AssetManagers;

namespace Kelvarin.Bench;

/// <summary>A new player on the home page, in a window of 540 × 960, with real services and a data folder of its own.</summary>
sealed class LoggedInPhone : IDisposable
{
    readonly ServicesProcess _services;
    readonly Action<DrawQueue> _frame;

    public LoggedInPhone()
    {
        BenchData.Install();
        _services = new();
        Font.Preload();
        Window = new GameWindow(540, 960);
        World = new World();
        LoginConfig.Services = () => _services.Address;
        _frame = Frame;
        Logic.Initialize();
        AssetManager.InitDatabase();
        var login = new QuickLogin("小灯").Run();
        while (!login.IsCompleted) Step();
        // The icons appear over the first frames, the weather a moment later.
        for (int i = 0; i < 200; i++) Step();
    }

    public GameWindow Window { get; }
    public World World { get; }

    public void Frame(DrawQueue queue)
    {
        World.NextFrame();
        World.Draw(queue);
    }

    /// <summary>Runs and draws one frame without waiting.</summary>
    public void Step() => Window.Step(_frame);

    public void Dispose()
    {
        World.Dispose();
        Window.Dispose();
        _services.Dispose();
        Directory.Delete(DataFolder.Root, recursive: true);
    }
}
