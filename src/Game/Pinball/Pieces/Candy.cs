namespace Kelvarin.Game.Pinball;

/// <summary>A food that lies on the table until a ball collects it.</summary>
[StoredName("PinballCandy")]
public sealed partial class Candy : TablePiece
{
    int _candyId;
    Vector3 _rotateSpeed;

    public void Initialize(Vector3 position, PinballManagerCfg.CandyInfo candyInfo)
    {
        _candyId = candyInfo.CandyId;
        (Transform.LocalScale, Transform.LocalPosition) = (candyInfo.Scale, position);
        _rotateSpeed = new(0, candyInfo.RotateSpeed, 0);
        // A body of its own keeps the turning collider from being rebuilt in every frame.
        Object.Require<Body3D>().IsKinematic = true;
    }

    protected override void OnFrame() => Transform.Rotate(_rotateSpeed * World.Clock.Delta);

    protected override async void OnBallEnter(Ball ball)
    {
        // Its own source would fall silent with the object.
        Round.Play(Cfg.HitCandy);
        Object.IsActive = false;
        var effect = Cfg.HitCandyEffect.LoadGameObject(AssetRoot).Copy(Object.Parent).Transform;
        (effect.Position, effect.LocalAngles) = (Transform.Position, default);
        await this.Delay(Cfg.HitCandyEffectTime);
        Round.GetCandy(_candyId, 1);
        Object.Destroy();
    }
}
