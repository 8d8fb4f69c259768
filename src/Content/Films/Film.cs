using System.Globalization;
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>
/// A picture that moves through a shot. Places count from the middle, upwards; each value goes from its first to its second number. Sway
/// adds a slow swing: how far across and up, and its seconds.
/// </summary>
sealed record FilmLayer(string Picture, Vector2 From, Vector2 To, Vector2 Scale, Vector2 Turn, Vector2 Alpha, Vector3 Sway, Vector2 Time);

sealed record Shot(double Seconds, IReadOnlyList<FilmLayer> Layers);

/// <summary>What "content/films" holds: shots that fade into each other, each with its layers from back to front.</summary>
sealed record Film(int Width, int Height, string Music, IReadOnlyList<Shot> Shots)
{
    public const int Rate = Engine.VideoFile.FrameRate;

    /// <summary>Seconds in which one shot becomes the next; they belong to both.</summary>
    public const double Fade = 0.8;

    public double Seconds => Shots.Sum(shot => shot.Seconds - Fade) + Fade;

    public IEnumerable<string> Pictures => Shots.SelectMany(shot => shot.Layers).Select(layer => layer.Picture).Distinct();

    public static Film Read(Workspace workspace, string file)
    {
        var root = Element.Read(file, workspace.Content.ReadText(file));
        Expect(root, "film", "size", "music");
        if (root["music"] is { } music) workspace.Assets.Find(typeof(SoundClip), music, root.Location);
        var size = Numbers(root, "size", 480, 360);
        if (size.X < 2 || size.Y < 2 || size.X % 2 != 0 || size.Y % 2 != 0)
            throw new ContentException(root.Location, "a film's size must be two even numbers");
        if (root.Children.Count == 0) throw new ContentException(root.Location, "this film is empty: put a <shot> inside");
        return new((int)size.X, (int)size.Y, root["music"] ?? "", [.. root.Children.Select(shot => ReadShot(workspace, shot))]);
    }

    static Shot ReadShot(Workspace workspace, Element shot)
    {
        Expect(shot, "shot", "seconds");
        return new(Numbers(shot, "seconds", 5, 5).X, [.. shot.Children.Select(layer => ReadLayer(workspace, layer))]);
    }

    static FilmLayer ReadLayer(Workspace workspace, Element layer)
    {
        Expect(layer, "layer", "picture", "from", "to", "scale", "turn", "alpha", "time", "sway");
        string picture = layer["picture"] ?? throw new ContentException(layer.Location, "a layer needs a picture");
        workspace.Assets.Find(typeof(Sprite), picture, layer.Location);
        var from = Numbers(layer, "from", 0, 0);
        var sway = (layer["sway"] ?? "0 0 1").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (sway.Length != 3)
            throw new ContentException(
                layer.Location, "sway takes three numbers: horizontal and vertical amplitude, and the period in seconds");
        return new(picture, from, Numbers(layer, "to", from.X, from.Y), Numbers(layer, "scale", 1, null),
            Numbers(layer, "turn", 0, null), Numbers(layer, "alpha", 1, null),
            new(Number(sway[0], layer), Number(sway[1], layer), Number(sway[^1], layer)), Numbers(layer, "time", 0, 1));
    }

    static void Expect(Element element, string name, params string[] attributes)
    {
        if (element.Name != name)
        {
            throw new ContentException(
                element.Location, $"a <{name}> belongs here, not <{element.Name}>: a film holds shots, and they hold layers");
        }
        element.AllowOnly(attributes);
    }

    /// <summary>Two numbers; a single one stands for both where no second is usual.</summary>
    static Vector2 Numbers(Element element, string name, float first, float? second)
    {
        if (element[name] is not { } given) return new(first, second ?? first);
        string[] words = given.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new(Number(words.FirstOrDefault(given), element), Number(words[^1], element));
    }

    static float Number(string word, Element element) =>
        float.TryParse(word, CultureInfo.InvariantCulture, out float number)
            ? number
            : throw new ContentException(element.Location, $"\"{word}\" should be a number");
}
