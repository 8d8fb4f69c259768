namespace Kelvarin.Game;

/// <summary>The typing indicator: dots that pulse one after another, once a second, while it is visible.</summary>
public sealed partial class VopiceInputAnimation : Component
{
    /// <summary>A dot's scale over one second.</summary>
    [Stored] Curve _curve = new();
    [Stored] Transform[] _animationChilds = [];

    public void PlayAnimation() => IsEnabled = true;
    public void Stop() => IsEnabled = false;

    protected override void OnWake() => _curve.Before = CurveWrap.Repeat;

    protected override void OnFrame()
    {
        float time = (float)(World.Clock.Time % 1);
        for (int i = 0; i < _animationChilds.Length; i++)
            _animationChilds[i].LocalScale = new(_curve.At(time - (float)i / _animationChilds.Length));
    }
}
