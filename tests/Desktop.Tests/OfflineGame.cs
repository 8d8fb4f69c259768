using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>The real game without a window, a login or services. Any logged error fails the test.</summary>
public abstract class OfflineGame : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-offline-").FullName;
    readonly ManualTime _time = new(ManualTime.Evening);
    readonly List<string> _errors = [];

    protected OfflineGame()
    {
        World = new(_time);
        GameFolder.Root = _folder;
        // A frame always has time left, however slow the machine is.
        FrameDispatcher.Time = _time;
        string built = AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop");
        ZipFile.ExtractToDirectory(Path.Combine(built, "BuiltIn", "assets"), Path.Combine(_folder, "Assets"));
        Log.MessageLogged += Hear;
        Logic.Initialize();
        AssetManager.InitDatabase();
    }

    public World World { get; }

    /// <summary>Named by failures.</summary>
    protected int Seed { get; set; }

    public void Frame(double seconds = 1 / 60.0)
    {
        _time.Advance(seconds);
        World.NextFrame();
        if (_errors.Count > 0) Assert.Fail($"Seed {Seed}: {_errors[0]}");
    }

    public void Run(double seconds, double frame = 1 / 60.0)
    {
        for (double passed = 0; passed < seconds; passed += frame) Frame(frame);
    }

    /// <summary>Waits, in no game time, until a scene has been built.</summary>
    protected void WaitUntil(Func<bool> isReady, string failure)
    {
        for (int frames = 0; !isReady(); frames++, Thread.Sleep(1))
        {
            Assert.True(frames < 60_000, failure);
            Frame(0);
        }
    }

    public void Press(Key key)
    {
        World.Input.Feed(InputEvent.KeyDown(key));
        World.Input.Feed(InputEvent.KeyUp(key));
        Frame();
    }

    public virtual void Dispose()
    {
        Log.MessageLogged -= Hear;
        World.Dispose();
        Directory.Delete(_folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    void Hear(LogEntry entry)
    {
        // Other tests also log outside any game.
        if (Log.CurrentGame() != World) return;
        if (entry.Type is LogType.Exception or LogType.Error) _errors.Add($"{entry.Message}\n{entry.StackTrace}");
    }
}
