using System.Globalization;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>Turns &lt;words text="获得" size="76"/&gt; into the path of its heavy letters, with their middle at 0 0.</summary>
static class TextOutlines
{
    public const string Name = "words";

    /// <summary>Threads share typefaces, and one could dispose a typeface that another is using.</summary>
    static readonly Lock Fonts = new();

    public static Element ToPath(Element element, Scope scope)
    {
        string text = Read("text", ""), size = Read("size", "48");
        if (!float.TryParse(size, CultureInfo.InvariantCulture, out float height))
            throw new ContentException(element.Location, $"size=\"{size}\" is not a number");
        using var turn = Fonts.EnterScope();
        using var face = Face(text) ?? throw new ContentException(element.Location, $"this machine has no font for \"{text}\"");
        using var font = new SKFont(face, height) { Hinting = SKFontHinting.None, Subpixel = true };
        using var letters = font.GetTextPath(text, SKPoint.Empty);
        var area = letters.Bounds;
        letters.Transform(SKMatrix.CreateTranslation(-area.MidX, -area.MidY));
        var attributes = element.Attributes.Where(a => a.Key is not ("text" or "size")).ToDictionary();
        attributes["d"] = new(letters.ToSvgPathData(), element.Location);
        return element with { Name = "path", Attributes = attributes };

        string Read(string name, string usual) => element.Attributes.TryGetValue(name, out var given) ? scope.Fill(given).Text : usual;
    }

    /// <summary>The heaviest letters of the first family that has them.</summary>
    static SKTypeface? Face(string text) => Font.ChineseFamilies
        .Select(family =>
            SKFontManager.Default.MatchFamily(family, new SKFontStyle(900, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright)))
        .FirstOrDefault(face => face is not null && new SKFont(face).ContainsGlyphs(text));
}
