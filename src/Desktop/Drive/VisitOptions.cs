using System.Globalization;

namespace Kelvarin.Desktop.Drive;

/// <summary>How to play scripts. It travels from process to process as command-line arguments.</summary>
sealed record VisitOptions
{
    public const string Usage = """
        ./drive [--data DIR] [--speed N] [--size WxH] [--jobs N] [--pictures DIR] FILE...
          --data DIR      plays with the player's data in this folder and keeps them; else each script starts afresh
          --speed N       lets the game's clock run N times as fast as the real one (1)
          --size WxH      opens the window at this size (540x960)
          --jobs N        plays so many scripts at once (half of the processors)
          --pictures DIR  keeps the pictures of failures here (artifacts/visits)
        The steps are in docs/drive.md.
        """;

    public string[] Files { get; init; } = [];
    public string DataFolder { get; init; } = "";
    public double Speed { get; init; } = 1;
    public (int Width, int Height) Size { get; init; } = (540, 960);
    public int Jobs { get; init; } = Math.Max(1, Environment.ProcessorCount / 2);
    public string Pictures { get; init; } = Path.Combine("artifacts", "visits");

    /// <summary>Set for the process that plays one script: goes on after this line, at first after line 0.</summary>
    public int? AfterLine { get; init; }

    /// <summary>What went wrong in the game before a restart.</summary>
    public string? FirstError { get; init; }

    public static VisitOptions Parse(ReadOnlySpan<string> arguments)
    {
        var options = new VisitOptions();
        while (arguments is [['-', '-', ..], ..])
        {
            options = arguments switch
            {
                ["--data", var folder, ..] => options with { DataFolder = Path.GetFullPath(folder) },
                ["--speed", var speed, ..] when Number(speed) is > 0 and <= 100 and var times => options with { Speed = times },
                ["--size", var size, ..] when size.Split('x') is [var width, var height]
                    && Number(width) is >= 1 and var w && Number(height) is >= 1 and var h
                    => options with { Size = ((int)w, (int)h) },
                ["--jobs", var jobs, ..] when Number(jobs) is >= 1 and var count => options with { Jobs = (int)count },
                ["--pictures", var folder, ..] => options with { Pictures = folder },
                ["--after", var line, ..] when Number(line) is >= 0 and var number => options with { AfterLine = (int)number },
                ["--error", var message, ..] => options with { FirstError = message },
                _ => throw new ArgumentException($"\"{arguments[0]}\" is unknown or lacks its value.\n{Usage}"),
            };
            arguments = arguments[2..];
        }
        if (arguments.IsEmpty) throw new ArgumentException(Usage);
        foreach (string file in arguments)
            if (!File.Exists(file)) throw new ArgumentException($"There is no script {file}");
        return options with { Files = arguments.ToArray() };
    }

    public string[] ToArguments() =>
    [
        "--data", DataFolder, "--speed", Speed.ToString(CultureInfo.InvariantCulture), "--size",
        $"{Size.Width}x{Size.Height}", "--pictures", Pictures,
        .. AfterLine is { } line ? ["--after", $"{line}"] : Array.Empty<string>(),
        .. FirstError is { } error ? ["--error", error] : Array.Empty<string>(),
        .. Files,
    ];

    static double? Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out double number) ? number : null;
}
