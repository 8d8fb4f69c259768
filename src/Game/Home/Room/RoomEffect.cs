namespace Kelvarin.Game;

/// <summary>A replayable effect over a thing on the wallpaper. The spot that it lies in provides its picture and its sound.</summary>
public abstract partial class RoomEffect : AssetNodeWidget
{
    protected const float FadeDuration = 1;

    protected Image _img = null!;
    Tween _tween;

    protected override void OnCreate() => _img = Get<Image>()!;

    /// <summary>Plays the effect from the beginning, unless it is playing.</summary>
    public void Show()
    {
        if (_tween.IsPlaying) return;
        if (Object.GetInParents<WallpaperSpot>() is { } spot)
        {
            _img.Sprite = spot.Light;
            spot.PlaySound();
        }
        OnBegin();
        _tween.Restart();
    }

    /// <summary>Skips to the end of a running effect.</summary>
    public void Stop()
    {
        if (_tween.IsPlaying) _tween.Complete();
    }

    /// <summary>Keeps the tween that <see cref="Show"/> plays.</summary>
    protected void Keep(Tween tween) => _tween = tween.OnComplete(OnEnd).KeepAlive().Pause();

    /// <summary>A sequence in which the lit picture bounces and fades out.</summary>
    protected Tween Glow() => this.Sequence()
        .Insert(0, FadeOut(_img))
        .Insert(0, Transform.ScaleTo(1.07f, 0.14f).Ease(Ease.OutQuad).BackAndForth(2));

    protected static Tween FadeOut(Graphic graphic) => graphic.FadeTo(0, FadeDuration).Ease(Ease.InQuart);

    protected static Tween Rattle(Transform padlock, float shakesPerSecond) =>
        padlock.ShakeAngles(new(0, 0, 60), FadeDuration, shakesPerSecond, randomness: 60).Ease(Ease.OutQuart);

    protected virtual void OnBegin() => _img.IsEnabled = true;

    protected virtual void OnEnd() => _img.IsEnabled = false;
}
