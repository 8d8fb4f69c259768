namespace Kelvarin.Game.Pinball;

/// <summary>The visible answer to a hit: a glow that fades, a model that swells, and sparks.</summary>
[StoredName("PinballHitFlash")]
public sealed partial class HitFlash : Component
{
    const float Seconds = 0.35f;

    [Stored] SpriteRenderer? _glow;
    [Stored] Transform? _swelling;
    [Stored] ParticleSystem? _sparks;
    [Stored] float _swell = 0.25f;

    Vector3 _restScale;
    float _level;

    public void Play()
    {
        _level = 1;
        IsEnabled = true;
        _sparks?.Restart();
    }

    protected override void OnWake() => _restScale = _swelling?.LocalScale ?? default;

    protected override void OnLateFrame()
    {
        if (_glow is not null) (_glow.IsEnabled, _glow.Color) = (_level > 0, _glow.Color.WithAlpha(_level));
        _swelling?.LocalScale = _restScale * (1 + _swell * _level * _level);
        IsEnabled = _level > 0;
        _level = Math.Max(0, _level - World.Clock.UnscaledDelta / Seconds);
    }
}
