using System.Collections;
using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

/// <summary>What steps work with: the running game, what is visible in it, and ways to wait.</summary>
/// <param name="visit">Null in tests, which have neither a window nor services.</param>
sealed class Driver(World world, Visit? visit = null) : IDisposable
{
    const int MinChecks = 10, MaxStackLines = 10, MaxListed = 40;

    readonly Dictionary<Type, object> _steps = [];

    public World World => world;
    public VisibleObjects Visible { get; } = new(world);
    public Visit Visit => visit ?? throw new StepException("this game has no window and no services");

    /// <summary>A condition to wait for before keys: until then, the loading screen takes them all.</summary>
    public string? IsSceneShown() => World.Part<KeyFocus>().Top is LoadScene ? "a scene is loading" : null;

    /// <summary>What the script carries across a restart.</summary>
    public ScriptState State { get; } = visit?.Options.State ?? new();

    /// <summary>Seconds that a step waits unless it names its own limit.</summary>
    public double Timeout { get; init; } = 10;

    /// <summary>The one instance of a class of steps, so that a feature's steps can build on the general ones.</summary>
    public T Steps<T>() => (T)Steps(typeof(T));

    public object Steps(Type type)
    {
        if (_steps.TryGetValue(type, out object? steps)) return steps;
        return _steps[type] = Activator.CreateInstance(type, type.GetConstructor([]) is null ? [this] : [])!;
    }

    /// <summary>
    /// Ends in the first frame in which the condition is met. Fails when the time is up both in the game and in reality, where the limit
    /// grows with the machine's load.
    /// </summary>
    public IEnumerable Until(Condition condition, double? seconds = null)
    {
        double limit = seconds ?? Timeout, gameEnd = world.Clock.UnscaledTime + limit;
        var waited = Stopwatch.StartNew();
        for (int checks = 1; condition() is { } reason; checks++)
        {
            bool isLate = checks > MinChecks && world.Clock.UnscaledTime > gameEnd;
            if (isLate && waited.Elapsed.TotalSeconds > limit * MachineLoad.Slowdown)
                throw new StepException($"{reason} (waited {waited.Elapsed.TotalSeconds:0} s)");
            yield return ScriptRun.Waiting;
        }
    }

    /// <summary>Lets seconds of the game's time pass.</summary>
    public IEnumerable Delay(double seconds)
    {
        for (double end = world.Clock.UnscaledTime + seconds; world.Clock.UnscaledTime < end;) yield return null;
    }

    /// <summary>Keeps the game's first error for <c>log clean</c>.</summary>
    public void OnLog(LogEntry entry)
    {
        if (entry.Type is not (LogType.Error or LogType.Exception or LogType.Assert)) return;
        State.FirstError ??= string.Join('\n', entry.StackTrace.Split('\n').Take(MaxStackLines).Prepend(entry.Message));
    }

    /// <summary>What can be tapped and read now, for the report of a failure.</summary>
    public string DescribeScreen()
    {
        var tappable = Visible.Tappable.Select(found => found.Object.Name);
        string error = State.FirstError is null ? "" : $"\n  first error of the game: {State.FirstError}";
        return $"  to tap: {List(tappable)}\n  to read: {List(Visible.Texts.Select(text => $"\"{text}\""))}{error}";

        static string List(IEnumerable<string> names) => string.Join(", ", names.Distinct().Take(MaxListed).DefaultIfEmpty("nothing"));
    }

    public void Dispose()
    {
        foreach (var steps in _steps.Values.OfType<IDisposable>()) steps.Dispose();
    }
}
