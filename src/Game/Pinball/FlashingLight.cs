namespace Kelvarin.Game.Pinball;

/// <summary>The light of a piece that holds a ball: its material's colour flashes until it is stopped.</summary>
sealed class FlashingLight
{
    readonly Tween _flashTweener;

    /// <param name="interval">The period of the flashing, in seconds.</param>
    public FlashingLight(Renderer renderer, Color bright, Color dark, float interval)
    {
        var material = renderer.OwnMaterial();
        material.Set(Material.MainColor, dark);
        _flashTweener = renderer
            .TweenTo(() => material.GetColor(Material.MainColor), color => material.Set(Material.MainColor, color), bright, interval / 2)
            .BackAndForth().KeepAlive().Pause();
    }

    public void Start() => _flashTweener.Restart();

    public void Stop() => _flashTweener.Rewind();
}
