using System.Diagnostics;
using System.Reflection;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The time from opening an app to the first drawn frame of its window. Each app is measured in a new process.</summary>
static class AppWindows
{
    const double Limit = 0.15;

    /// <summary>Every app with a window of its own; apps that are scenes have their own benchmarks.</summary>
    static IEnumerable<AppType> Apps =>
        from window in typeof(AppWindow).Assembly.GetTypes()
        let mark = window.GetCustomAttribute<WindowOfAttribute>()
        where mark is not null && !window.IsSubclassOf(typeof(SceneWindow))
        orderby mark.Type
        select mark.Type;

    [Benchmark("apps")]
    static Figure Measured()
    {
        var times = Apps.Select(app => (App: app, Seconds: Measure.InNewProcess("app-window", null, $"{app}")[0])).ToList();
        string ours = string.Join(", ", times.Select(time => $"{time.App} {time.Seconds * 1000:0} ms"));
        return new(times.TrueForAll(time => time.Seconds <= Limit), ours, null, $"each app's first window within {Limit * 1000:0} ms");
    }

    [Run("app-window")]
    static void Run(string[] args)
    {
        using var phone = new LoggedInPhone();
        long start = Stopwatch.GetTimestamp();
        var window = WindowManager.Show(Enum.Parse<AppType>(args[0])) ?? throw new InvalidOperationException($"{args[0]} doesn't open");
        while (!window.IsVisible) phone.Step();
        phone.Step();
        Measure.Report(Stopwatch.GetElapsedTime(start).TotalSeconds);
    }
}
