using System.Diagnostics;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Content;

/// <summary>Shows one template or scene without the game around it, and reloads it whenever a source is saved.</summary>
sealed class PreviewWindow(PreviewOptions options)
{
    /// <summary>The framing grows for so many seconds, while effects unfold and clips play.</summary>
    const double FramingTime = 3;

    PreviewStage? _stage;
    WindowInput? _input;
    volatile bool _isStale = true;

    public int Run()
    {
        using var window = new GameWindow();
        using var watcher = new FileSystemWatcher(options.Content) { IncludeSubdirectories = true, EnableRaisingEvents = true };
        watcher.Changed += (_, _) => _isStale = true;
        watcher.Created += (_, _) => _isStale = true;
        watcher.Renamed += (_, _) => _isStale = true;
        watcher.Deleted += (_, _) => _isStale = true;
        window.Run(queue => Frame(window, queue));
        _input?.Dispose();
        _stage?.Dispose();
        return 0;
    }

    void Frame(GameWindow window, DrawQueue queue)
    {
        try
        {
            if (_isStale) Reload(window);
        }
        catch (IOException) when (_stage is not null)
        {
            // An editor was just replacing a file, which the watcher reports next.
        }
        var world = _stage!.World;
        world.NextFrame();
        if (_stage.Orbit is { } orbit)
        {
            if (world.Clock.UnscaledTime < FramingTime) orbit.Measure();
            orbit.Steer(world.Input);
            orbit.PlaceCamera();
            if (world.Input.WasPressed(Key.Enter)) _isStale = true;
        }
        world.Draw(queue);
    }

    /// <summary>When the tree doesn't compile, the last good one stays. The camera keeps its angle.</summary>
    void Reload(GameWindow window)
    {
        _isStale = false;
        var clock = Stopwatch.StartNew();
        var source = new PreviewSource(options);
        if (source.CanShow || _stage is null)
        {
            var before = _stage?.Orbit;
            _input?.Dispose();
            _stage?.Dispose();
            _stage = source.NewStage();
            _input = new WindowInput(window, _stage.World.Input);
            if (before is not null && _stage.Orbit is { } orbit) (orbit.Angles, orbit.Zoom) = (before.Angles, before.Zoom);
            if (options.Tree) _stage.PrintTree();
        }
        if (source.Report()) Console.WriteLine($"{options.Name}: loaded in {clock.Elapsed.TotalSeconds:0.0} s");
    }
}
