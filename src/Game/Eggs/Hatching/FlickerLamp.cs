namespace Kelvarin.Game;

/// <summary>The light of the lamp above the egg. Each time it is shown it comes on slowly, and a star flashes once.</summary>
public partial class FlickerLamp : Component
{
    const float _time = 0.8f, _time01 = 0.5f, _time02 = 0.2f;

    [Stored] Image _lampImg, _starImg;

    Tween _tween;

    public void Show(bool show) => Object.IsActive = show;

    protected override void OnEnable()
    {
        _lampImg.Color = _starImg.Color = Color.White with { A = 0 };
        _tween = this.Sequence()
            .Append(_lampImg.FadeTo(0.5f, _time))
            .Append(_lampImg.FadeTo(1, _time01))
            .Append(_starImg.FadeTo(1, _time02))
            .Append(_starImg.FadeTo(0, _time02));
    }

    protected override void OnDisable() => _tween.Kill();
}
