using System.Globalization;
using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Content;

/// <summary>A drawing that becomes a sprite of the game, or a texture for materials.</summary>
sealed class Picture
{
    /// <summary>The element name of a texture: untrimmed, without a margin, and tiled.</summary>
    public const string Texture = "texture";

    /// <summary>The element of a light map: a texture whose name begins with that of its scene.</summary>
    public const string LightMap = "lightmap";

    /// <summary>The default margin for shadows and glows. Transparent borders are trimmed.</summary>
    const float UsualRoom = 72;

    readonly Lazy<(Layer[] Layers, string[] Sources)> _drawn;

    /// <param name="files">The file that declares the picture, then those of the enclosing parts.</param>
    public Picture(ArtLibrary art, Palette palette, Element source, Scope scope, string[] files)
    {
        File = files[0];
        Location = source.Location;
        Name = Given("name") ?? throw new ContentException(source.Location, "a picture needs a name");
        if (Name.Any(c => c is not ((>= 'a' and <= 'z') or (>= '0' and <= '9') or '_')))
            throw new ContentException(source.Location, $"name=\"{Name}\": use lower-case letters, digits and \"_\"");
        Size = Numbers("size") is [var width, var height] && width > 0 && height > 0
            ? new(width, height)
            : throw new ContentException(source.Location, $"\"{Name}\" needs a size, as in size=\"192 192\"");
        Border = Given("border") is { } border ? Insets.Read(border, source.Location) : default;
        IsSliced = Border != default;
        Pivot = Numbers("pivot") is [var x, var y] ? new(x, y) : new(0.5f);
        Density = Numbers("density") is [var density] ? density : 1.25f;
        IsLightMap = source.Name == LightMap;
        IsTexture = source.Name == Texture || IsLightMap;
        Unit = Numbers("unit") is [var unit] ? unit : Engine.SpriteData.DefaultUnit;
        if (!(Unit > 0))
            throw new ContentException(source.Location, "unit is how much of the drawing makes one world unit: write more than 0");
        Filter = Choice("filter", Engine.TextureFilter.Mipmapped);
        Wrap = Choice("wrap", IsLightMap ? Engine.TextureWrap.Edge : Engine.TextureWrap.Repeat);
        Margin = IsTexture ? 0 : Numbers("room") is [var room] ? room : UsualRoom;
        if (!(Density > 0 && Margin >= 0 && (Math.Max(Size.X, Size.Y) + 2 * Margin) * Density <= Engine.Pictures.LargestSide))
            throw new ContentException(source.Location, $"\"{Name}\" can't be drawn: size and room, times density, "
                + $"must come to between 1 and {Engine.Pictures.LargestSide} pixels");
        string[] allowed = ["name", "size", "border", "pivot", "density", "room", .. IsTexture ? ["filter", "wrap"] : (string[])["unit"]];
        foreach (var (name, given) in source.Attributes)
            if (!allowed.Contains(name) && name is not ("if" or "times" or "each"))
                throw new ContentException(
                    given.Location, $"a {source.Name} has no attribute \"{name}\": it takes {string.Join(", ", allowed)}");

        _drawn = new(() =>
        {
            var drawing = new Drawing(art, palette);
            drawing.Add(source.Children, scope);
            return (drawing.Finish(), [.. drawing.Files.Union(files).Append(Palette.File)]);
        });

        string? Given(string name) => source.Attributes.TryGetValue(name, out var given) ? scope.Fill(given).Text : null;
        T Choice<T>(string name, T fallback) =>
            Given(name) is { } text ? (T)new ValueReader(palette).Read(typeof(T), text, source.Location)! : fallback;
        float[]? Numbers(string name) => Given(name)?.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(word => float.TryParse(word, CultureInfo.InvariantCulture, out float number)
                ? number
                : throw new ContentException(source.Location, $"{name}=\"{Given(name)}\" must consist of numbers")).ToArray();
    }

    public bool IsTexture { get; }
    public bool IsLightMap { get; }
    public Engine.TextureFilter Filter { get; }
    public Engine.TextureWrap Wrap { get; }

    /// <summary>Logical units for one world unit.</summary>
    public float Unit { get; }

    public string Name { get; }
    public SourceLocation Location { get; }

    /// <summary>The file that declares it; a part that produces several pictures may be in another.</summary>
    public string File { get; }

    /// <summary>The size without the margin, in logical units.</summary>
    public Vector2 Size { get; }

    /// <summary>Edges that keep their size when it is stretched.</summary>
    public Insets Border { get; }
    public bool IsSliced { get; }

    /// <summary>From the lower left corner, 0 to 1.</summary>
    public Vector2 Pivot { get; }

    /// <summary>Pixels for one logical unit.</summary>
    public float Density { get; }

    /// <summary>How far the drawing is kept outside its size.</summary>
    public float Margin { get; }

    public IReadOnlyList<Layer> Layers => _drawn.Value.Layers;

    /// <summary>All files that affect its appearance.</summary>
    public IEnumerable<string> Sources => _drawn.Value.Sources;

    /// <summary>Equal for drawings that look the same.</summary>
    public string Hash
    {
        get
        {
            string all = string.Join('\n', Layers.Select(layer => layer.ToString())
                .Append(FormattableString.Invariant($"{Size} {Border} {Pivot} {Density} {Margin}")));
            return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(all)));
        }
    }
}
