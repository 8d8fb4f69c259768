using System.Globalization;
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Content;

sealed record PreviewOptions(string Content, string Name)
{
    /// <summary>The options that take a value.</summary>
    public static readonly string[] WithValue = ["--shot", "--open", "--width", "--state", "--at", "--film", "--orbit", "--zoom"];

    static readonly string[] Known = [.. WithValue, "--content", "--boxes", "--tree", "--sides"];

    /// <summary>Saves a picture here instead of opening a window.</summary>
    public string? Shot { get; init; }

    /// <summary>In pixels, of the shot or of each of its tiles.</summary>
    public int Width { get; init; } = 720;

    /// <summary>Outlines the areas of a user interface, and colliders and grids.</summary>
    public bool Boxes { get; init; }

    public bool Tree { get; init; }

    /// <summary>Names of objects that the game would show later, such as a window's second page.</summary>
    public string[] Opened { get; init; } = [];

    /// <summary>The state that animators play.</summary>
    public string? State { get; init; }

    /// <summary>Seconds that pass before the shot; for a film strip, until its last frame.</summary>
    public float? At { get; init; }

    /// <summary>The number of frames in the shot.</summary>
    public int Film { get; init; } = 1;

    /// <summary>Shows the front, both sides and the back.</summary>
    public bool Sides { get; init; }

    /// <summary>Degrees around the subject from its front, and above it.</summary>
    public Vector2? Orbit { get; init; }

    public float Zoom { get; init; } = 1;

    /// <exception cref="FormatException">A value is wrong; the message says what is wanted.</exception>
    public static PreviewOptions From(CommandLine line, string content, string name)
    {
        if (line.Options.Except(Known).FirstOrDefault() is { } unknown)
            throw new FormatException($"There is no option {unknown}.{Spelling.Suggest(unknown, Known)}");
        if (line["--shot"] == "") throw new FormatException("--shot takes the name of a PNG file");
        int film = (int)(Number(line, "--film", 1, 32) ?? 1);
        bool sides = line.Has("--sides");
        if ((film > 1 || sides) && !line.Has("--shot")) throw new FormatException("--film and --sides need --shot FILE.png");
        return new(content, name)
        {
            Shot = line["--shot"],
            Width = (int)(Number(line, "--width", 90, 2160) ?? (film > 1 ? 360 : sides ? 480 : 720)),
            Boxes = line.Has("--boxes"),
            Tree = line.Has("--tree"),
            Opened = line["--open"]?.Split(',') ?? [],
            State = line["--state"],
            At = Number(line, "--at", 0, 600),
            Film = film,
            Sides = sides,
            Orbit = line["--orbit"]?.Split(',') switch
            {
                null => null,
                [var around] => new Vector2(Number("--orbit", around, -360, 360), 0),
                var both => new Vector2(Number("--orbit", both[0], -360, 360), Number("--orbit", both[1], -90, 90)),
            },
            Zoom = Number(line, "--zoom", 0.05f, 20) ?? 1,
        };
    }

    static float? Number(CommandLine line, string option, float min, float max) =>
        line[option] is { } text ? Number(option, text, min, max) : null;

    static float Number(string option, string text, float min, float max) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float number) && number >= min && number <= max
            ? number
            : throw new FormatException($"{option} takes a number from {min} to {max}, not \"{text}\"");
}
