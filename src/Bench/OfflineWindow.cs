using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Script.AssetManagers;

namespace Kelvarin.Bench;

/// <summary>The game in a window of 540 × 960, without services or a login. Its data folder goes with it.</summary>
sealed class OfflineWindow : IDisposable
{
    public const double FrameBudget = 1 / 60.0;

    readonly ManualTime _time = new();
    readonly GameWindow _window;
    readonly Action<DrawQueue> _frame;

    public OfflineWindow()
    {
        BenchData.Install();
        _window = new(540, 960);
        World = new(_time);
        _frame = queue =>
        {
            _time.Advance(FrameBudget);
            World.NextFrame();
            World.Draw(queue);
        };
        Logic.Initialize();
        AssetManager.InitDatabase();
    }

    public World World { get; }

    /// <summary>Runs and draws a frame.</summary>
    public void Step() => _window.Step(_frame);

    public void Dispose()
    {
        World.Dispose();
        _window.Dispose();
        Directory.Delete(DataFolder.Root, recursive: true);
    }
}
