using Kelvarin.Game;

namespace Kelvarin.Desktop;

/// <summary>The program's command-line options.</summary>
sealed record Options
{
    public const string Usage = """
        Kelvarin [--data DIR] [--size WxH] [--gallery] [--tower] [--port N] [--services-only] [--join ADDRESS]
          --data DIR       keeps all of the player's data in this folder
          --size WxH       opens the window at this size
          --gallery        shows every control of the user interface instead of the game
          --tower          plays the tower at once, run after run
          --port N         runs the services on this port instead of a free one
          --services-only  runs only the services and their console, without a window, until Ctrl+C
          --join ADDRESS   uses running services instead of its own: a port on this machine, or http://HOST:PORT
        """;

    public string DataFolder { get; init; } = Data.DataFolder.Root;

    /// <summary>0 means as large as fits the desktop.</summary>
    public (int Width, int Height) Size { get; init; }

    public bool ShowsGallery { get; init; }
    public bool PlaysTower { get; init; }

    /// <summary>The port of the game's own services; 0 takes a free one.</summary>
    public int Port { get; init; }

    public bool RunsOnlyServices { get; init; }

    /// <summary>The address of the services to join, without a trailing slash; null leaves the choice to settings.json.</summary>
    public string? Join { get; init; }

    public static Options Parse(ReadOnlySpan<string> arguments)
    {
        var options = new Options();
        while (arguments.Length > 0)
        {
            (options, int used) = arguments switch
            {
                ["--gallery", ..] => (options with { ShowsGallery = true }, 1),
                ["--tower", ..] => (options with { PlaysTower = true }, 1),
                ["--services-only", ..] => (options with { RunsOnlyServices = true }, 1),
                ["--data", var folder, ..] => (options with { DataFolder = Path.GetFullPath(folder) }, 2),
                ["--size", var text, ..] when ParseSize(text) is { } size => (options with { Size = size }, 2),
                ["--port", var text, ..] when ParsePort(text) is { } port => (options with { Port = port }, 2),
                ["--join", var text, ..] when MachineSettings.ParseAddress(text) is { } address => (options with { Join = address }, 2),
                _ => throw new ArgumentException($"\"{arguments[0]}\" is unknown, or its value is missing or wrong.\n{Usage}"),
            };
            arguments = arguments[used..];
        }
        if (options.Join is not null && (options.RunsOnlyServices || options.Port != 0))
            throw new ArgumentException("--join starts no services, so it excludes --port and --services-only.");
        return options;
    }

    /// <summary>Parses "540x960"; null for anything else.</summary>
    public static (int Width, int Height)? ParseSize(string text) =>
        text.Split('x') is [var w, var h] && int.TryParse(w, out int width) && int.TryParse(h, out int height) ? (width, height) : null;

    static int? ParsePort(string text) => ushort.TryParse(text, out ushort port) && port > 0 ? port : null;
}
