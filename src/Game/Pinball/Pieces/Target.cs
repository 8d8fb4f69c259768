namespace Kelvarin.Game.Pinball;

/// <summary>Pays for a hit, vanishes and grows back.</summary>
[StoredName("PinballTarget")]
public sealed partial class Target : TablePiece
{
    [Stored] int _gold;

    Routine? _growth;

    protected override void OnBallExit(Ball ball)
    {
        Pay(_gold);
        _growth?.Stop();
        _growth = Run(Grow());
        Play(Cfg.HitTarget);
    }

    IEnumerator<Wait> Grow()
    {
        for (float scale = 0; scale < 0.95f; scale = float.Lerp(scale, 1, 0.3f))
        {
            Transform.LocalScale = new(scale);
            yield return Wait.Frame;
        }
        Transform.LocalScale = Vector3.One;
    }
}
