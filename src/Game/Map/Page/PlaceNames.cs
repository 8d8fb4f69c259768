namespace Kelvarin.Game;

/// <summary>Names some of the town's parks, towers, lanes and rivers.</summary>
public sealed partial class PlaceNames : Graphic
{
    /// <summary>Names are hidden on a map that is smaller than this, and shown in full from the second value on.</summary>
    const float MinEnlargement = 0.55f, FullEnlargement = 0.8f;

    const float FontSize = 32, Outline = 4;

    /// <summary>Makes the names independent of the blocks.</summary>
    const int NameSeed = 7_000_003;

    readonly Dictionary<(Style, uint, uint), TextLayout> _names = [];
    readonly Dictionary<Style, (string[] First, string[] Second)> _words = [];

    [Stored] Color _townColor, _parkColor, _riverColor, _towerColor, _outlineColor;

    enum Style { None, Parks, Pagodas, Squares, Fields, Lanes, Rivers }

    internal MapCamera? Camera { get; set; }

    /// <summary>Takes the words from the page's settings: for each style, first and second halves with a bar between them.</summary>
    internal void Load(IReadOnlyDictionary<string, string> settings)
    {
        for (var style = Style.Parks; style <= Style.Rivers; style++)
        {
            if (!settings.TryGetValue($"{style}".ToLowerInvariant(), out string? words)) continue;
            var halves = words.Split('|', 2).Select(half => half.Split(' ', StringSplitOptions.RemoveEmptyEntries)).ToArray();
            if (halves is [{ Length: > 0 }, { Length: > 0 }]) _words[style] = (halves[0], halves[1]);
        }
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Camera is null || _words.Count == 0) return;
        float alpha = Math.Clamp(((float)Camera.Enlargement - MinEnlargement) / (FullEnlargement - MinEnlargement), 0, 1);
        if (alpha == 0) return;
        var view = new TownView(Camera, RectTransform.Rect);
        foreach (var cell in view)
        {
            uint hash = Town.Hash(cell.Row, cell.Column + NameSeed);
            if (StyleOf(Town.BlockAt(cell.Column, cell.Row), hash) is var style and not Style.None)
                DrawName(queue, style, hash, cell.Corner + (view.Right + view.Down) * (TownView.Cell / 2), view, world, color.A * alpha);
        }
    }

    static Style StyleOf(TownBlock block, uint hash) => block switch
    {
        TownBlock.Park or TownBlock.Wood when hash % 5 < 2 => Style.Parks,
        TownBlock.Pagoda => Style.Pagodas,
        TownBlock.Square when hash % 3 > 0 => Style.Squares,
        TownBlock.Field when hash % 2 == 0 => Style.Fields,
        TownBlock.Lane when hash % 6 == 0 => Style.Lanes,
        TownBlock.River when hash % 5 == 0 => Style.Rivers,
        _ => Style.None,
    };

    void DrawName(DrawQueue queue, Style style, uint hash, Vector2 center, in TownView view, in Matrix4x4 world, float alpha)
    {
        if (!_words.TryGetValue(style, out var words)) return;
        uint first = hash / 64 % (uint)words.First.Length, second = hash / 4096 % (uint)words.Second.Length;
        if (!_names.TryGetValue((style, first, second), out var name))
            name = _names[(style, first, second)] = Arrange(words.First[first] + words.Second[second]);
        // A river's name follows it. The others stand upright, on the lower half of their block.
        var place = style == Style.Rivers
            ? Matrix4x4.CreateRotationZ(MathF.Atan2(view.Right.Y, view.Right.X)) * Matrix4x4.CreateTranslation(center.X, center.Y, 0)
            : Matrix4x4.CreateTranslation(center.X, center.Y + view.Down.Y * 44, 0);
        name.Draw(queue, place * world, ColorOf(style).WithAlpha(alpha));
    }

    TextLayout Arrange(string text) => new()
    {
        Text = text,
        Size = FontSize,
        Style = FontStyle.Bold,
        Wrap = false,
        Alignment = Alignment.Center,
        Area = new(-200, -30, 400, 60),
        OutlineWidth = Outline,
        OutlineColor = _outlineColor,
    };

    Color ColorOf(Style style) => style switch
    {
        Style.Parks => _parkColor,
        Style.Pagodas => _towerColor,
        Style.Rivers => _riverColor,
        _ => _townColor,
    };
}
