namespace Kelvarin.Game;

/// <summary>A sound wave: fills the images below it by one curve, each at a phase of its own.</summary>
public partial class MusicWaveAnim : Component
{
    /// <summary>A bar's fill amount over one second, repeated. The bars rest at its first value.</summary>
    [Stored] public Curve Curve;

    List<Image> _images = [];
    float _factor;
    bool _isPlaying;

    public void PlayAnimation() => _isPlaying = true;

    public void StopAnimation()
    {
        _isPlaying = false;
        foreach (var image in _images) image.FillAmount = Curve.At(0);
    }

    protected override void OnCreate()
    {
        _images = Object.GetAllInChildren<Image>();
        _factor = 1f / _images.Count;
    }

    protected override void OnEnable() => _images.Shuffle();

    protected override void OnDisable() => StopAnimation();

    protected override void OnFrame()
    {
        if (!_isPlaying) return;
        for (int i = 0; i < _images.Count; i++)
        {
            float phase = (float)((World.Clock.Time + _factor * i) % 1);
            _images[i].FillAmount = Curve.At(phase);
        }
    }
}
