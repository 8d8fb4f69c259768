using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.UI.DiaryStandalone;
using Script.UI.Login;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Plays at random: rounds of careless gestures through every screen, while the services fail now and then. After each round it must find
/// back to the home page with the back key and the buttons that it sees. It goes on after a fault and reports them all at the end.
/// </summary>
sealed class Monkey : IDisposable
{
    /// <summary>In the game's time.</summary>
    const double RoundSeconds = 20, WayOutSeconds = 180, LongestTry = 5;

    /// <summary>In so much time all places are seen.</summary>
    const double TourMinutes = 15;

    const int ShownSteps = 12, MaxMegabytes = 600;

    /// <summary>
    /// Of the memory after all places have been seen once. The managed heap is flat then, but native memory still grows a little.
    /// </summary>
    const double MaxGrowth = 1.2;

    readonly Driver _driver;
    readonly Random _dice;
    readonly MonkeyHand _hand;
    readonly MonkeyPlaces _places;
    readonly List<MemoryUse> _memory = [];
    readonly string _player;

    /// <summary>Everything since the last login, which repeats the faults that don't depend on what came before.</summary>
    readonly List<string> _steps = [];

    readonly ConcurrentQueue<string> _errors = [];
    readonly Dictionary<string, int> _faults = [];
    readonly HashSet<Type> _seen = [];

    /// <summary>The step that ends the current trouble.</summary>
    string? _cure;
    int _round;

    public Monkey(Driver driver, int seed, string player)
    {
        _driver = driver;
        _dice = new Random(seed);
        _hand = new MonkeyHand(driver, _dice);
        _places = new MonkeyPlaces(_dice);
        _player = player;
        driver.Visit.AllowsQuitting = true;
        Log.MessageLogged += OnLog;
    }

    double Now => _driver.World.Clock.UnscaledTime;

    public void Dispose()
    {
        Log.MessageLogged -= OnLog;
        _driver.Visit.AllowsQuitting = false;
    }

    public IEnumerable Play(double minutes)
    {
        for (double end = Now + minutes * 60; Now < end; _round++)
        {
            yield return PlayRound();
            if (_places.IsTourOver) yield return MeasureMemory();
        }
        if (minutes > TourMinutes) PrintUnseen();
        if (_faults.Count == 0) yield break;
        var list = _faults.OrderByDescending(fault => fault.Value).Select(fault => $"  {fault.Value} × {fault.Key}");
        throw new StepException($"{_faults.Count} faults in {_round} rounds:\n{string.Join('\n', list)}");
    }

    IEnumerable PlayRound()
    {
        string place = _places.Next();
        var watch = Stopwatch.StartNew();
        if (!IsAtHome())
        {
            _steps.Clear();
            bool isNewcomer = _dice.Next(6) == 0;
            yield return Do(isNewcomer ? $"newcomer 新手{_round}" : $"player {_player}");
            if (!isNewcomer) yield return Do("wait App1 60");
        }
        string[] steps = place.Split("; ");
        yield return Do(steps[0]);
        // What follows may be locked, or closed since the last time.
        foreach (string step in steps[1..]) yield return Do(step, mayFail: true);
        string? trouble = _dice.Next(2) == 0 ? _places.Trouble() : null;
        double start = Now, troubleAt = start + _dice.NextDouble() * RoundSeconds;
        while (Now < start + RoundSeconds)
        {
            if (trouble is not null && Now > troubleAt)
            {
                yield return Do(trouble);
                _cure = MonkeyPlaces.CureOf(trouble);
                trouble = null;
            }
            if (_cure is not null && _dice.Next(6) == 0) yield return Cure();
            foreach (string step in _hand.Gesture()) yield return Do(step);
            Look();
            if (place != MonkeyPlaces.Home && _dice.Next(3) == 0 && IsAtHome()) yield return Do(steps[0]);
        }
        yield return Cure();
        yield return LeaveForHome();
        var memory = MemoryUse.Measure(_driver);
        if (memory.Megabytes > MaxMegabytes) Report($"more than {MaxMegabytes} MB of memory");
        Console.Error.WriteLine($"round {_round}: {place}, {Now - start:0} s in {watch.Elapsed.TotalSeconds:0} s, {memory}");
    }

    /// <summary>On a new home page, whose apps have not been opened yet.</summary>
    IEnumerable MeasureMemory()
    {
        yield return Do($"player {_player}");
        yield return Do("wait App1 60");
        _memory.Add(MemoryUse.Measure(_driver));
        Console.Error.WriteLine($"tour {_memory.Count}: {_memory[^1]}");
        if (_memory[^1].Megabytes > _memory[0].Megabytes * MaxGrowth) Report("the memory grows from tour to tour");
    }

    void Look()
    {
        foreach (var root in _driver.World.Scenes.All.SelectMany(scene => scene.Roots))
            foreach (var widget in root.GetAllInChildren<Widget>(onlyActive: true)) _seen.Add(widget.GetType());
    }

    /// <summary>Shows which places are still missing in <see cref="MonkeyPlaces"/>.</summary>
    void PrintUnseen()
    {
        var all = typeof(Widget).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Widget)) && !type.IsAbstract);
        Console.WriteLine($"not seen: {string.Join(", ", all.Where(type => !_seen.Contains(type)).Select(type => type.Name).Order())}");
    }

    IEnumerable Cure()
    {
        if (_cure is null) yield break;
        yield return Do(_cure);
        _cure = null;
    }

    /// <summary>The phone's home page, or a screen from which the player logs in.</summary>
    IEnumerable LeaveForHome()
    {
        _hand.ForgetTaps();
        for (double end = Now + WayOutSeconds; !IsAtHome() && !IsAtLogin();)
        {
            if (Now > end)
            {
                Report($"no way out of {_driver.World.Scenes.Active.Name}");
                LoadScene.Load(LoadScene.Login);
                yield return _driver.Delay(5);
                yield break;
            }
            yield return Do(_dice.Next(2) == 0 ? "key back" : _hand.TapNewest());
            yield return Do("sleep 0.5");
        }
    }

    /// <summary>Runs one step. A failure is a fault of its own unless it may fail.</summary>
    IEnumerable Do(string line, bool mayFail = false)
    {
        _steps.Add(line);
        // The services may be down.
        mayFail |= line.StartsWith("server ", StringComparison.Ordinal);
        var run = new ScriptRun(new[] { new Step(0, line) }, _driver);
        var watch = Stopwatch.StartNew();
        double end = Now + (mayFail ? LongestTry : double.MaxValue);
        for (bool isSlow = false; Now < end && Advance(run, line, mayFail);)
        {
            yield return null;
            if (isSlow || watch.Elapsed.TotalSeconds < 20) continue;
            isSlow = true;
            Console.Error.WriteLine($"still waiting: {line}");
        }
        while (_errors.TryDequeue(out string? error)) Report(error);
    }

    bool Advance(ScriptRun run, string line, bool mayFail)
    {
        if (_driver.World.WantsToQuit)
        {
            // The player agreed to leave after a failure; he comes back at once.
            _driver.World.WantsToQuit = false;
            LoadScene.Load(LoadScene.Login);
        }
        try
        {
            return run.Advance();
        }
        catch (StepException e)
        {
            if (!mayFail) Report($"{line}: {e.Message}");
            return false;
        }
    }

    bool IsAtHome() => HomePage.Instance is { IsVisible: true } home && _hand.Reaches(home.Object);

    bool IsAtLogin() => Player.Instance is null && (AccountLogin.Instance is { } login && _hand.Reaches(login.Object)
        || DiaryLaunch.Instance is { } launcher && _hand.Reaches(launcher.Object));

    void OnLog(LogEntry entry)
    {
        // The start-up screens log this when the services are down, and tell the player.
        if (entry.Message.StartsWith("网络请求失败", StringComparison.Ordinal)) return;
        if (entry.Type is LogType.Error or LogType.Exception or LogType.Assert) _errors.Enqueue($"{entry.Message}\n{entry.StackTrace}");
    }

    void Report(string fault)
    {
        string[] lines = fault.Split('\n');
        string name = string.Join(" ", lines.Take(2).Select(line => line.Trim()));
        int times = _faults[name] = _faults.GetValueOrDefault(name) + 1;
        if (times > 1) return;
        string file = Path.Combine(_driver.Visit.Options.Pictures, $"monkey-{_faults.Count}");
        Directory.CreateDirectory(_driver.Visit.Options.Pictures);
        File.WriteAllLines($"{file}.drive", _steps);
        File.WriteAllText($"{file}.txt", string.Concat(
            _driver.World.Scenes.All.SelectMany(scene => scene.Roots).Select(root => TreeDump.Of(root))));
        _driver.Visit.SaveScreenshot($"{file}.png");
        Console.Error.WriteLine($"""
            fault {_faults.Count} in round {_round}: {string.Join("\n  ", lines.Take(14))}
              after: {string.Join("; ", _steps.TakeLast(ShownSteps))}
              {_driver.DescribeScreen().Trim()}
              to repeat it: ./drive {file}.drive (objects: {file}.txt, screenshot: {file}.png)
            """);
    }
}
