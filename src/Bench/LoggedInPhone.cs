using System.IO.Compression;
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Kelvarin.Server;
using Script.AssetManagers;

namespace Kelvarin.Bench;

/// <summary>A new player on the home page, in a window of 540 × 960, with real services and a data folder of its own.</summary>
sealed class LoggedInPhone : IDisposable
{
    readonly Services _services;
    readonly Action<DrawQueue> _frame;

    public LoggedInPhone()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin-bench").FullName;
        Log.MessageLogged += entry => Console.Error.WriteLine(entry.Message);
        string builtIn = Path.Combine(AppContext.BaseDirectory, "../../Desktop/release/BuiltIn");
        ZipFile.ExtractToDirectory(Path.Combine(builtIn, "assets"), Path.Combine(DataFolder.Root, "Assets"));
        string data = Path.Combine(DataFolder.Root, "Services"), updates = Path.Combine(builtIn, "updates");
        _services = Task.Run(() => Services.Start(Tables.All, data, updates, TimeProvider.System)).Result;
        LoginConfig.Services = () => _services.Address;
        Font.Preload();
        Window = new GameWindow(540, 960);
        World = new World();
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
        Task.Run(async () => await _services.DisposeAsync()).Wait();
        Directory.Delete(DataFolder.Root, recursive: true);
    }
}
