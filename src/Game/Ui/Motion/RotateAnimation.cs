namespace Kelvarin.Game;

/// <summary>Spins its object while it is active; used for loading spinners.</summary>
public partial class RotateAnimation : Component
{
    /// <summary>Seconds per revolution.</summary>
    [Stored] public float RotateTime = 1;

    Tween _tweener;

    protected override void OnEnable()
    {
        if (!_tweener.Exists) _tweener = Transform.TurnTo(360, RotateTime).Ease(Ease.Linear).Repeat().KeepAlive();
        _tweener.Play();
    }

    public void OnStopAnim() => _tweener.Pause();

    protected override void OnDisable() => OnStopAnim();
}
