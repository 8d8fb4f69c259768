using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Tweens of colours, alphas and fills: <c>_img.FadeTo(0, 1).Ease(Ease.InQuart)</c>.</summary>
public static class LookTweens
{
    static readonly TweenProperty<Graphic, Color> _color = new(g => g.Color, (g, v) => g.Color = v);
    static readonly TweenProperty<Graphic, float> _alpha = new(g => g.Color.A, (g, v) => g.Color = g.Color.WithAlpha(v));
    static readonly TweenProperty<CanvasGroup, float> _groupAlpha = new(g => g.Alpha, (g, v) => g.Alpha = v);
    static readonly TweenProperty<Image, float> _fill = new(i => i.FillAmount, (i, v) => i.FillAmount = v);

    /// <summary>All of the colour, its alpha included.</summary>
    public static Tween ColorTo(this Graphic graphic, Color to, float duration) => _color.Tween(graphic, to, duration);

    /// <summary>Alpha alone, from 0 to 1.</summary>
    public static Tween FadeTo(this Graphic graphic, float to, float duration) => _alpha.Tween(graphic, to, duration);
    public static Tween FadeTo(this CanvasGroup group, float to, float duration) => _groupAlpha.Tween(group, to, duration);

    public static Tween FillTo(this Image image, float to, float duration) => _fill.Tween(image, to, duration);
}
