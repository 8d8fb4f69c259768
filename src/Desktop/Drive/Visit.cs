using System.Diagnostics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>One script played in one process.</summary>
sealed class Visit : IDisposable
{
    const double Frame = 1 / 60.0;

    /// <summary>Updates between two pictures when the machine can't keep up; more would only make it worse.</summary>
    const int MostUpdates = 30;

    const int HangSeconds = 60;

    readonly VisitOptions _options;
    readonly ManualTime _time = new(DateTimeOffset.Now);
    readonly LocalServices _services;
    readonly App _app;
    readonly Steps _steps;
    readonly ScriptRun _script;
    readonly Timer _watch;
    long _lastFrame = Environment.TickCount64;
    bool _isOver, _hasFailed;

    public Visit(VisitOptions options)
    {
        _options = options;
        _services = new LocalServices(options.DataFolder, options.Speed);
        _app = new App(new Options { DataFolder = options.DataFolder, Size = options.Size }, _time);
        _steps = new Steps(_app.World, _app.Window, _services, options.FirstError);
        _script = new ScriptRun(ScriptFile.Read(options.Files[0]).Where(step => step.Line > options.AfterLine), _steps);
        Log.MessageLogged += _steps.Hear;
        _watch = new Timer(_ => EndHanging(), null, 1000, 1000);
    }

    /// <summary>0 when everything went as the script says, else 1.</summary>
    public int Play()
    {
        try
        {
            _script.Check();
        }
        catch (StepException e)
        {
            Tell(e.Message);
            return 1;
        }
        _app.Open();
        var played = Stopwatch.StartNew();
        double passed = 0;
        _app.Window.Run(queue =>
        {
            _steps.Picture++;
            // The game's clock runs as fast as asked, in even steps, whatever the pictures take.
            double due = played.Elapsed.TotalSeconds * _options.Speed;
            for (int i = 0; i < MostUpdates && passed + Frame <= due; i++, passed += Frame) Update();
            if (passed + Frame <= due) passed = due;
            _app.World.Draw(queue);
            _lastFrame = Environment.TickCount64;
            if (_isOver) _app.Window.Close();
        });
        if (!_isOver) Tell("the window was closed");
        return _hasFailed ? 1 : 0;
    }

    /// <summary>The line of a "restart" that was reached; the script goes on after it in a new process.</summary>
    public VisitOptions? Next =>
        _steps.WantsRestart && !_hasFailed ? _options with { AfterLine = _script.Current!.Line, FirstError = _steps.FirstError } : null;

    public void Dispose()
    {
        _watch.Dispose();
        _app.Dispose();
        _services.Dispose();
        Log.MessageLogged -= _steps.Hear;
    }

    void Update()
    {
        if (_isOver) return;
        _time.Advance(Frame);
        _app.World.NextFrame();
        try
        {
            if (_app.World.WantsToQuit && !_hasFailed) throw new StepException("the game has quit");
            _isOver = !_script.GoOn() || _steps.WantsRestart;
        }
        catch (StepException e) when (_hasFailed)
        {
            // Not even the picture of the failure could be made.
            Console.WriteLine($"  {e.Message}");
            _isOver = true;
        }
        catch (StepException e)
        {
            Tell(e.Message);
            Console.WriteLine(_steps.Describe());
            string picture = Path.Combine(
                _options.Pictures, $"{Path.GetFileNameWithoutExtension(_options.Files[0])}-{_script.Current!.Line}.png");
            Console.WriteLine($"  picture: {picture}");
            _script.EndWith(_steps.Shoot(picture));
        }
    }

    void Tell(string message)
    {
        _hasFailed = true;
        Console.WriteLine($"{_options.Files[0]}:{_script.Current?.Line}: {_script.Current?.Source}\n  {message}");
    }

    /// <summary>A game that hangs would keep everyone waiting.</summary>
    void EndHanging()
    {
        if (Environment.TickCount64 - _lastFrame < HangSeconds * 1000) return;
        Tell($"the game has stood still for {HangSeconds} seconds");
        Environment.Exit(1);
    }
}
