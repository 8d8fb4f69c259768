/*
 * Carries the settings of a drive run from the command line to the processes that play the
 * scripts. Parse reads the user's arguments, and Visits then makes a copy for each script with its
 * own file, folder and State. ToStartInfo writes that copy as JSON behind ChildArgument, and Parse
 * in the new process reads it back. A set State is what tells Visits to play one script instead of
 * starting others, so a property that the child needs must survive the trip through JSON.
 */
using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Desktop.Drive;

/// <summary>How to play scripts. Passed to the process of each visit as JSON.</summary>
sealed record VisitOptions
{
    const string ChildArgument = "--child";

    const string Usage = """
        ./drive [--data DIR] [--speed N] [--delay MS] [--size WxH] [--jobs N] [--pictures DIR] FILE...
          --data DIR      plays with the player's data in this folder and keeps them; otherwise each script starts afresh
          --speed N       runs the game's clock N times as fast as the real one (1)
          --delay MS      delays the game's messages by so many real milliseconds in each direction (0)
          --size WxH      opens the window at this size (540x960)
          --jobs N        plays at most N scripts at once (the machine-wide limit: KELVARIN_JOBS, or 3/4 of the processors)
          --pictures DIR  saves the screenshots of failures here (artifacts/visits)
        """;

    public string[] Files { get; init; } = [];
    /// <summary>
    /// Empty means that each script gets a temporary folder of its own. A set folder is shared, so
    /// the scripts then run one at a time, whatever Jobs says.
    /// </summary>
    public string DataFolder { get; init; } = "";
    public double Speed { get; init; } = 1;

    /// <summary>Real milliseconds that each of the game's messages takes, in either direction.</summary>
    public double Delay { get; init; }

    public int Width { get; init; } = 540;
    public int Height { get; init; } = 960;
    public int Jobs { get; init; } = JobSlots.Count;
    public string Pictures { get; init; } = Path.Combine("artifacts", "visits");

    /// <summary>Set only in the process that plays one script.</summary>
    public ScriptState? State { get; init; }

    /// <summary>Set for a further client: the address of the services that it joins. It reads its steps from standard input.</summary>
    public string? Join { get; init; }

    public static VisitOptions Parse(ReadOnlySpan<string> arguments)
    {
        // Values in the JSON skip the range and file checks below, which the parent process has
        // already made.
        if (arguments is [ChildArgument, var json]) return JsonSerializer.Deserialize<VisitOptions>(json)!;
        var options = new VisitOptions();
        // Options must come before the files: in "a.txt --speed 2" the loop ends at once, and
        // "--speed" is then looked up as a file.
        while (arguments is [['-', '-', ..], ..])
        {
            // A number out of range fails its guard and ends in the last case, just like an
            // unknown name or a missing value: "--speed 0" throws.
            options = arguments switch
            {
                ["--data", var folder, ..] => options with { DataFolder = Path.GetFullPath(folder) },
                ["--speed", var speed, ..] when Number(speed) is > 0 and <= 100 and var times => options with { Speed = times },
                ["--delay", var delay, ..] when Number(delay) is >= 0 and <= 10_000 and var time => options with { Delay = time },
                ["--size", var size, ..] when Options.ParseSize(size) is ( > 0 and var w, > 0 and var h)
                    => options with { Width = w, Height = h },
                ["--jobs", var jobs, ..] when Number(jobs) is >= 1 and var count => options with { Jobs = (int)count },
                ["--pictures", var folder, ..] => options with { Pictures = folder },
                _ => throw new ArgumentException($"\"{arguments[0]}\" is unknown or lacks its value.\n{Usage}"),
            };
            // A matched case has proved that a name and a value are there, so two can be cut off.
            arguments = arguments[2..];
        }
        if (arguments.IsEmpty) throw new ArgumentException($"{Usage}\n\nSteps (more in docs/drive.md):\n{StepRegistry.Help()}");
        foreach (string file in arguments)
            if (!File.Exists(file)) throw new ArgumentException($"There is no script {file}");
        return options with { Files = arguments.ToArray() };
    }

    /// <summary>Describes a process that plays with these options.</summary>
    public ProcessStartInfo ToStartInfo() =>
        new(Environment.ProcessPath!, [Visits.Argument, ChildArgument, JsonSerializer.Serialize(this)])
        {
            Environment = { [StateComparison.Switch] = "1" },
        };

    /// <summary>
    /// Null satisfies none of the range patterns in Parse, so text that isn't a number is refused
    /// there. The decimal separator is a point in any locale.
    /// </summary>
    static double? Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out double number) ? number : null;
}
