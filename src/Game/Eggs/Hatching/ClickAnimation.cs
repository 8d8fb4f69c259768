namespace Kelvarin.Game;

/// <summary>The ring that spreads from a tap on the egg.</summary>
public partial class ClickAnimation : Component
{
    /// <summary>Seconds for each of its six steps.</summary>
    [Stored] public float ScaleTime;
    [Stored] Image _img;

    Tween _tween;

    public void Play()
    {
        _tween.Kill();
        (Object.IsActive, Transform.LocalScale, _img.Color) = (true, Vector3.Zero, Color.White);
        _tween = this.Sequence()
            .Append(Grow(0.2f)).Append(Grow(0.3f)).Append(Grow(0.6f)).Append(Grow(0.8f))
            .Append(Grow(0.9f)).Join(Fade(0.5f))
            .Append(Grow(1)).Join(Fade(1))
            .Append(_img.FadeTo(0, 0.2f));
    }

    Tween Grow(float scale) => Transform.ScaleTo(scale, ScaleTime).Ease(Ease.Linear);

    Tween Fade(float alpha) => _img.FadeTo(alpha, ScaleTime).Ease(Ease.Linear);
}
