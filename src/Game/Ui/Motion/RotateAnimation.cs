namespace Kelvarin.Game;

/// <summary>Turns round and round while it is seen: the wheel of something that loads.</summary>
public partial class RotateAnimation : Component
{
    /// <summary>Seconds for one turn.</summary>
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
