using System.Diagnostics;
using System.Reflection;
using Kelvarin.Game;
using Logics.Gates;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The time from opening an app to the first drawn frame of its window. Each round runs in a new process.</summary>
static class AppWindows
{
    const int Rounds = 3;

    /// <summary>Every app with a window of its own; apps that are scenes have their own benchmarks.</summary>
    static IEnumerable<AppType> Apps =>
        from window in typeof(AppWindow).Assembly.GetTypes()
        let mark = window.GetCustomAttribute<WindowOfAttribute>()
        where mark is not null && !window.IsSubclassOf(typeof(SceneWindow))
        orderby mark.Type
        select mark.Type;

    public static List<(AppType App, double Seconds)> MeasureAll() => [.. Apps.Select(app => (app, MedianOf(app)))];

    public static double MedianOf(AppType app) =>
        Enumerable.Range(0, Rounds).Select(_ => Measure.InNewProcess("app-window", null, $"{app}")[0]).Order().ElementAt(Rounds / 2);

    /// <summary>The hatching app needs an egg in the hatcher; it gets one of the starting eggs.</summary>
    static App Prepare(LoggedInPhone phone, AppType type)
    {
        if (type != AppType.Hatch) return new(0, (int)type, null);
        AppExtraInfo egg = new(Id: 3, CfgId: 3);
        Gate.Send(new NetMsg.Hatch.HatchQ(egg.Id));
        phone.Step();
        return new(0, (int)type, egg);
    }

    [Run("app-window")]
    static void Run(string[] args)
    {
        using var phone = new LoggedInPhone();
        var app = Prepare(phone, Enum.Parse<AppType>(args[0]));
        long start = Stopwatch.GetTimestamp();
        var window = WindowManager.Show(app) ?? throw new InvalidOperationException($"{args[0]} doesn't open");
        while (!window.IsVisible) phone.Step();
        phone.Step();
        Measure.Report(Stopwatch.GetElapsedTime(start).TotalSeconds);
    }
}
