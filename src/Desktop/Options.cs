namespace Kelvarin.Desktop;

/// <summary>What the program was asked for on its command line.</summary>
sealed record Options
{
    public const string Usage = """
        Kelvarin [--data DIR] [--size WxH] [--gallery]
          --data DIR   keeps everything of the player in this folder
          --size WxH   opens the window at this size
          --gallery    shows every control of the user interface instead of the game
        """;

    public string DataFolder { get; init; } = Data.DataFolder.Root;

    /// <summary>0 means as high as the desktop has room for.</summary>
    public (int Width, int Height) Size { get; init; }

    public bool ShowsGallery { get; init; }

    public static Options Parse(ReadOnlySpan<string> arguments)
    {
        var options = new Options();
        while (arguments.Length > 0)
        {
            if (arguments[0] == "--gallery")
            {
                options = options with { ShowsGallery = true };
                arguments = arguments[1..];
                continue;
            }
            options = arguments switch
            {
                ["--data", var folder, ..] => options with { DataFolder = Path.GetFullPath(folder) },
                ["--size", var size, ..] when size.Split('x') is [var width, var height]
                    && int.TryParse(width, out int w) && int.TryParse(height, out int h)
                    => options with { Size = (w, h) },
                _ => throw new ArgumentException($"\"{arguments[0]}\" is unknown or lacks its value.\n{Usage}"),
            };
            arguments = arguments[2..];
        }
        return options;
    }
}
