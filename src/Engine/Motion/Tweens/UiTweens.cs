using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Colour, alpha, fill and scroll tweens: <c>_img.FadeTo(0, 1).Ease(Ease.InQuart)</c>.</summary>
public static class UiTweens
{
    static readonly TweenProperty<Graphic, Color> _color = new(g => g.Color, (g, v) => g.Color = v);
    static readonly TweenProperty<Graphic, float> _alpha = new(g => g.Color.A, (g, v) => g.Color = g.Color.WithAlpha(v));
    static readonly TweenProperty<CanvasGroup, float> _groupAlpha = new(g => g.Alpha, (g, v) => g.Alpha = v);
    static readonly TweenProperty<SpriteRenderer, Color> _spriteColor = new(s => s.Color, (s, v) => s.Color = v);
    static readonly TweenProperty<SpriteRenderer, float> _spriteAlpha = new(s => s.Color.A, (s, v) => s.Color = s.Color.WithAlpha(v));
    static readonly TweenProperty<ScrollView, Vector2> _scroll = new(s => s.NormalizedPosition, (s, v) => s.NormalizedPosition = v);
    static readonly TweenProperty<ScrollView, float> _scrollX =
        new(s => s.HorizontalNormalizedPosition, (s, v) => s.HorizontalNormalizedPosition = v);
    static readonly TweenProperty<Image, float> _fill = new(i => i.FillAmount, (i, v) => i.FillAmount = v);

    /// <summary>Tweens the whole colour, including alpha.</summary>
    public static Tween ColorTo(this Graphic graphic, Color to, float duration) => _color.Tween(graphic, to, duration);

    public static Tween ColorTo(this SpriteRenderer sprite, Color to, float duration) => _spriteColor.Tween(sprite, to, duration);

    /// <summary>Tweens only the alpha, from 0 to 1.</summary>
    public static Tween FadeTo(this Graphic graphic, float to, float duration) => _alpha.Tween(graphic, to, duration);
    public static Tween FadeTo(this CanvasGroup group, float to, float duration) => _groupAlpha.Tween(group, to, duration);
    public static Tween FadeTo(this SpriteRenderer sprite, float to, float duration) => _spriteAlpha.Tween(sprite, to, duration);

    public static Tween FillTo(this Image image, float to, float duration) => _fill.Tween(image, to, duration);

    /// <summary>Tweens the normalized position: 0,0 is the lower left, 1,1 the upper right.</summary>
    public static Tween ScrollTo(this ScrollView view, Vector2 to, float duration) => _scroll.Tween(view, to, duration);
    public static Tween ScrollXTo(this ScrollView view, float to, float duration) => _scrollX.Tween(view, to, duration);
}
