using System.Diagnostics;
using System.Globalization;
using System.Reflection;

namespace Kelvarin.Bench;

/// <summary>A speed goal with a name. The method returns one <see cref="Figure"/> and is found by this attribute.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class BenchmarkAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>
/// A part of a benchmark that needs a process of its own, so that no run warms another. It ends with <see cref="Measure.Report"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RunAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>What was measured, what the peer reached in the same run (if there is one) and what was wanted.</summary>
readonly record struct Figure(bool Ok, string Ours, string? Peer, string Wanted);

static class Program
{
    static int Main(string[] args)
    {
        if (args is ["--run", var run, .. var rest]) return Run(run, rest);

        var all = Marked<BenchmarkAttribute>().OrderBy(m => m.Mark.Name, StringComparer.Ordinal).ToList();
        var unknown = args.Except(all.Select(b => b.Mark.Name)).ToList();
        if (unknown.Count > 0)
        {
            Console.Error.WriteLine(
                $"No benchmark named {string.Join(", ", unknown)}. There are: {string.Join(", ", all.Select(b => b.Mark.Name))}");
            return 2;
        }

        var lines = new List<string>();
        foreach (var (mark, method) in all.Where(b => args.Length == 0 || args.Contains(b.Mark.Name)))
        {
            Console.WriteLine($"measuring {mark.Name} ...");
            string line;
            try
            {
                var figure = (Figure)method.Invoke(null, null)!;
                line = $"{mark.Name} {(figure.Ok ? "ok" : "short")}: {figure.Ours}" +
                       (figure.Peer is null ? "" : $"; peer {figure.Peer}") + $"; wanted {figure.Wanted}";
            }
            catch (TargetInvocationException e)
            {
                line = $"{mark.Name} short: failed ({e.InnerException!.Message})";
            }
            lines.Add(line);
        }
        Console.WriteLine();
        lines.ForEach(Console.WriteLine);
        return lines.TrueForAll(l => l.Split(' ')[1] == "ok:") ? 0 : 1;
    }

    static int Run(string name, string[] args)
    {
        var found = Marked<RunAttribute>().First(m => m.Mark.Name == name);
        found.Method.Invoke(null, found.Method.GetParameters().Length == 0 ? null : [args]);
        return 0;
    }

    static IEnumerable<(T Mark, MethodInfo Method)> Marked<T>() where T : Attribute =>
        from type in typeof(Program).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        let mark = method.GetCustomAttribute<T>()
        where mark is not null
        select (mark, method);
}

static class Measure
{
    /// <summary>Runs a method marked <see cref="RunAttribute"/> in a new process and returns the figures that it told.</summary>
    public static double[] InNewProcess(string run, IReadOnlyDictionary<string, string>? environment = null, params string[] args)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        foreach (string arg in (string[])["--run", run, .. args]) start.ArgumentList.Add(arg);
        foreach (var (key, value) in environment ?? new Dictionary<string, string>()) start.Environment[key] = value;
        using var process = Process.Start(start)!;
        string output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"{run} ended with {process.ExitCode}");
        // Libraries may have said something before.
        return [.. output.Trim().Split('\n')[^1].Split(' ').Select(figure => double.Parse(figure, CultureInfo.InvariantCulture))];
    }

    public static void Report(params double[] figures) =>
        Console.WriteLine(string.Join(' ', figures.Select(figure => figure.ToString(CultureInfo.InvariantCulture))));

    /// <summary>The median time of one call in seconds, after a warm-up.</summary>
    public static double Median(int rounds, Action action)
    {
        for (int i = 0; i < Math.Max(3, rounds / 5); i++) action();
        var times = new double[rounds];
        for (int i = 0; i < rounds; i++)
        {
            long start = Stopwatch.GetTimestamp();
            action();
            times[i] = Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
        Array.Sort(times);
        return times[rounds / 2];
    }

    /// <summary>Bytes that one call allocates on this thread in the steady state.</summary>
    public static long Allocated(int rounds, Action action)
    {
        for (int i = 0; i < 50; i++) action();
        long least = long.MaxValue;
        // A collection meanwhile counts the unused rest of the thread's buffer as well, so a figure above 0 is asked for again.
        for (int attempt = 0; attempt < 3 && least > 0; attempt++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int i = 0; i < rounds; i++) action();
            least = Math.Min(least, (GC.GetAllocatedBytesForCurrentThread() - before) / rounds);
        }
        return least;
    }

    /// <summary>Bytes that this one call allocates on this thread. Frames differ, so take the median of many.</summary>
    public static double AllocatedBy(Action action)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
