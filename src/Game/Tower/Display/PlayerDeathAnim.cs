namespace Script.UI.BabelTowers;

/// <summary>The death banner, with a broken heart that sways for as long as it is shown.</summary>
public sealed partial class PlayerDeathAnim : Component
{
    [Stored] public Transform RayLine;

    Tween _sway;

    public void StartAnim()
    {
        _sway.Kill();
        (RayLine.LocalRotation, RayLine.LocalScale) = (Quaternion.Identity, Vector3.One);
        _sway = this.Sequence()
            .Append(RayLine.TurnBy(8, 0.6f))
            .Append(RayLine.ShakeScale(0.05f, 0.6f, perSecond: 10, randomness: 1, fadesOut: false))
            .Append(RayLine.TurnBy(-8, 0.3f))
            .Repeat();
    }

    /// <summary>Hides the banner, which the next death shows again.</summary>
    public void CloseAnim() => Object.IsActive = false;

    protected override void OnEnable() => StartAnim();
    protected override void OnDisable() => _sway.Kill();
}
