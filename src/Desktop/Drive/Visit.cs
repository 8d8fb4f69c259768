using System.Collections;
using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using Kelvarin.Server;

namespace Kelvarin.Desktop.Drive;

/// <summary>One script played in one process, up to its end or its next restart.</summary>
sealed class Visit : IDisposable
{
    const double FrameSeconds = 1 / 60.0;

    /// <summary>The most updates in a row when the machine can't keep up; the rest of the backlog is dropped.</summary>
    const int MaxUpdates = 30;

    const int HangSeconds = 60;

    readonly ManualTime _time;
    readonly App _app;
    readonly SlowNetwork? _network;
    readonly Driver _driver;
    readonly List<Step> _steps;
    readonly ScriptRun _script;
    readonly Timer _watchdog;
    long _lastUpdate = Environment.TickCount64;

    public Visit(VisitOptions options)
    {
        Options = options;
        _time = new(options.State!.Time);
        Services = new LocalServices(options.DataFolder, options.Speed, join: options.Join, start: options.State.Time)
        {
            StartTimeout = TimeSpan.FromSeconds(20 * MachineLoad.Slowdown),
        };
        _app = new App(new Options { DataFolder = options.DataFolder, Size = (options.Width, options.Height) }, Services, _time);
        if (options.Delay > 0)
        {
            _network = new SlowNetwork(TimeSpan.FromMilliseconds(options.Delay));
            Game.Client.Open = _network.Connect;
        }
        _driver = new Driver(_app.World, this);
        _steps = options.Join is null ? ScriptFile.Read(options.Files[0]).FindAll(step => step.Line > _driver.State.Line) : [];
        IEnumerable script = options.Join is null ? _steps : Client.ReceiveSteps();
        _script = new ScriptRun(script, _driver);
        Log.MessageLogged += _driver.OnLog;
        if (options.Join is not null) Log.MessageLogged += LogPipe.Write;
        _watchdog = new Timer(_ => ExitIfHung(), null, 1000, 1000);
    }

    public VisitOptions Options { get; }
    public LocalServices Services { get; }
    public GameWindow Window => _app.Window;

    /// <summary>Ends this process's part of the script after the current step.</summary>
    public bool WantsRestart { get; set; }

    /// <summary>The running step deals with a game that wants to quit.</summary>
    public bool AllowsQuitting { get; set; }

    /// <summary>Drawing is most of a visit's cost, so it is skipped unless the script asks for it or somebody may be watching.</summary>
    bool DrawsEveryFrame => _driver.State.DrawsEveryFrame || Options.Speed <= 1 && !IsDisplayVirtual;

    static bool IsDisplayVirtual { get; } = Environment.GetEnvironmentVariable("KELVARIN_VIRTUAL_DISPLAY") == "1";

    /// <summary>Returns false after a failure, which it has reported.</summary>
    public bool Play()
    {
        try
        {
            _script.Validate(_steps);
        }
        catch (StepException e)
        {
            Report(e.Message);
            return false;
        }
        _app.Open();
        if (_driver.State.Seed is { } seed) _app.World.Random.Seed(seed);
        try
        {
            RunFrames();
            (_driver.State.Line, _driver.State.Time) = (_script.Current?.Line ?? 0, _time.GetLocalNow());
            return true;
        }
        catch (StepException e)
        {
            Report(e.Message);
            Console.WriteLine(_driver.DescribeScreen());
            SaveFailureScreenshot();
            return false;
        }
    }

    /// <summary>Draws the world as it is now.</summary>
    public void Draw()
    {
        bool isOpen = false;
        Window.Step(queue =>
        {
            isOpen = true;
            _app.World.Draw(queue);
        });
        if (!isOpen) throw new StepException("the window was closed");
    }

    public void SaveScreenshot(string file)
    {
        // Effects that read the previous frame need one.
        if (!DrawsEveryFrame) Draw();
        Screenshot? screenshot = null;
        Window.Capture(taken => screenshot = taken);
        Draw();
        try
        {
            screenshot!.Save(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            throw new StepException($"the screenshot can't be saved: {e.Message}");
        }
    }

    public void Dispose()
    {
        _watchdog.Dispose();
        _driver.Dispose();
        _app.Dispose();
        _network?.Dispose();
        Services.Dispose();
        Log.MessageLogged -= _driver.OnLog;
    }

    /// <summary>The game's clock runs at the requested speed in equal steps, however long drawing takes.</summary>
    void RunFrames()
    {
        var played = Stopwatch.StartNew();
        double simulated = 0;
        while (true)
        {
            double due = played.Elapsed.TotalSeconds * Options.Speed;
            if (simulated + FrameSeconds > due)
            {
                Thread.Sleep(4);
                continue;
            }
            for (int i = 0; i < MaxUpdates && simulated + FrameSeconds <= due; i++, simulated += FrameSeconds)
                if (!Update()) return;
            if (simulated + FrameSeconds <= due)
            {
                // The services' clock has gone on, and they refuse a login from another time.
                _time.Skip(due - simulated);
                simulated = due;
            }
            if (DrawsEveryFrame) Draw();
        }
    }

    bool Update()
    {
        _lastUpdate = Environment.TickCount64;
        _time.Advance(FrameSeconds);
        _app.World.NextFrame();
        if (_app.World.WantsToQuit && !AllowsQuitting) throw new StepException("the game has quit");
        return _script.Advance() && !WantsRestart;
    }

    void SaveFailureScreenshot()
    {
        string client = Options.Join is null ? "" : $"-{Path.GetFileName(Options.DataFolder)}";
        string script = Path.GetFileNameWithoutExtension(Options.Files[0]);
        string file = Path.Combine(Options.Pictures, $"{script}-{_script.Current?.Line}{client}.png");
        try
        {
            SaveScreenshot(file);
            Console.WriteLine($"  screenshot: {file}");
        }
        catch (StepException e)
        {
            Console.WriteLine($"  {e.Message}");
        }
    }

    void Report(string message) => Console.WriteLine($"{Options.Files[0]}:{_script.Current?.Line}: {_script.Current?.Source}\n  {message}");

    void ExitIfHung()
    {
        long seconds = (Environment.TickCount64 - _lastUpdate) / 1000;
        if (seconds < HangSeconds || seconds < HangSeconds * MachineLoad.Slowdown) return;
        Report($"the game has hung for {seconds} seconds");
        Environment.Exit(1);
    }
}
