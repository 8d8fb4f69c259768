using System.Text;
using Kelvarin.Data;

namespace Kelvarin.Content;

enum EffectKind { Shadow, Blur }

/// <summary>What is done to a group as a whole, in units of the picture.</summary>
readonly record struct Effect(EffectKind Kind, float Below, float Softness, Color Color)
{
    /// <summary>A shadow ("10 14 45%": how far below, how soft, how dark), a glow ("Lamp 12") or a blur ("8").</summary>
    public static Effect? Read(string kind, string text, Palette palette, SourceLocation place)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return (kind, words) switch
        {
            (_, ["none"]) => null,
            ("shadow", [var below, var soft, [.. var dark, '%']]) =>
                new(EffectKind.Shadow, SvgDefinitions.Number(below, place), SvgDefinitions.Number(soft, place),
                    Color.Parse("#070A1C").WithAlpha(SvgDefinitions.Number(dark, place) / 100)),
            ("glow", [var color, var soft]) =>
                new(EffectKind.Shadow, 0, SvgDefinitions.Number(soft, place), ColorExpression.Read(color, palette, place)),
            ("blur", [var soft]) => new(EffectKind.Blur, 0, SvgDefinitions.Number(soft, place), default),
            _ => throw new ContentException(
                place, $"{kind}=\"{text}\": write shadow=\"10 14 45%\" (below, softness, darkness), glow=\"Lamp 12\" or blur=\"8\""),
        };
    }
}

/// <summary>A piece of a drawing in painting order: some SVG, or the begin or the end of an effect on all that lies between.</summary>
readonly record struct Layer(string Svg, Effect? Begin, bool IsEnd);

/// <summary>
/// Splits a drawing where effects begin and end. The SVG library ignores clips inside filters, so the renderer applies the effects and each
/// piece is a separate drawing.
/// </summary>
sealed class LayerStack
{
    readonly record struct Tag(string Name, string Text, bool HasEffect, float Scale);

    readonly List<Tag> _open = [];
    readonly List<Layer> _done = [];
    StringBuilder _text = new();
    (StringBuilder Text, int Open)? _outside;

    /// <summary>Whether something was written since the last cut that isn't only the opening of groups.</summary>
    bool _isDrawn;

    public void Open(string name, string text, Effect? effect, float scale)
    {
        scale *= _open.Count > 0 ? _open[^1].Scale : 1;
        if (effect is { } e)
        {
            if (_outside is not null) effect = null;
            else Cut(new("", e with { Below = e.Below * scale, Softness = e.Softness * scale }, false));
        }
        _open.Add(new(name, text, effect is not null, scale));
        _text.Append(text);
        _isDrawn |= name != "g";
    }

    public void Close()
    {
        var tag = _open[^1];
        _open.RemoveAt(_open.Count - 1);
        _text.Append($"</{tag.Name}>");
        if (tag.HasEffect) Cut(new("", null, true));
    }

    public void BeginDefinition()
    {
        _outside ??= (_text, _open.Count);
        if (_open.Count == _outside.Value.Open) _text = new();
    }

    /// <summary>Empty inside of another definition, which has it all.</summary>
    public string EndDefinition()
    {
        if (_outside is not { } outside || _open.Count != outside.Open) return "";
        string text = _text.ToString();
        (_text, _outside) = (outside.Text, null);
        return text;
    }

    public Layer[] Finish(SvgDefinitions definitions)
    {
        Cut(default);
        return [.. _done.Where(layer => layer != default).Select(layer =>
            layer.Svg.Length > 0 ? layer with { Svg = definitions.For(layer.Svg) + layer.Svg } : layer)];
    }

    void Cut(Layer next)
    {
        if (_isDrawn)
        {
            for (int i = _open.Count - 1; i >= 0; i--) _text.Append($"</{_open[i].Name}>");
            _done.Add(new(_text.ToString(), null, false));
        }
        _done.Add(next);
        _text.Clear();
        foreach (var tag in _open) _text.Append(tag.Text);
        _isDrawn = false;
    }
}
