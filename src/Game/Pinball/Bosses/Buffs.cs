namespace Kelvarin.Game.Pinball;

/// <summary>A skill's effect on a flipper or a ball. It removes itself after the skill's time, in real seconds.</summary>
public interface IPinballBuff
{
    void Initialize(PinballSkillCfg skillCfg);

    void UnApply();
}

/// <summary>Holds its flipper where it is.</summary>
public sealed partial class FlipperParalysisBuff : AssetNodeWidget, IPinballBuff
{
    readonly TimerValueRef _timer = new();
    Flipper _flipper = null!;
    SceneObject? _effect;

    public void Initialize(PinballSkillCfg skillCfg)
    {
        _effect = skillCfg.BuffEffect.LoadGameObject(AssetRoot).Copy(Object);
        _flipper = Get<Flipper>()!;
        _flipper.IsParalysised = true;
        this.AddTimer(((FlipperParalysis)skillCfg).Time, UnApply, valueRef: _timer);
    }

    public void UnApply()
    {
        _flipper.IsParalysised = false;
        Destroy();
    }

    protected override void OnDestroy()
    {
        _timer.Stop();
        _effect.Live()?.Destroy();
    }
}

/// <summary>
/// Scales its ball and gives its collider the local radius 1, which the effect shows as a shell. The collider grows gradually and only
/// where there is room, or it would press the ball through a wall.
/// </summary>
public sealed partial class ScaleModifyBuff : AssetNodeWidget, IPinballBuff
{
    const float BuffedRadius = 1, GrowthPerFrame = 0.05f;

    readonly TimerValueRef _timer = new();
    readonly List<Collider3D> _nearby = [];
    Ball _ball = null!;
    Vector3 _scale;
    SceneObject? _effect;

    public void Initialize(PinballSkillCfg skillCfg)
    {
        var skill = (ScaleModify)skillCfg;
        _ball = Get<Ball>()!;
        _effect = skill.BuffEffect.LoadGameObject(AssetRoot).Copy(Object);
        float radius = _ball.Radius;
        Transform.LocalScale = _scale = skill.Scale;
        _ball.Collider.Radius = Math.Min(BuffedRadius, radius / skill.Scale.X);
        this.AddTimer(skill.Time, UnApply, valueRef: _timer);
    }

    public void UnApply()
    {
        Transform.LocalScale = Vector3.One;
        _ball.Collider.Radius = Ball.NormalRadius;
        Destroy();
    }

    protected override void OnFrame()
    {
        // Overlapping buffs end with the first.
        if (Transform.LocalScale != _scale)
        {
            UnApply();
            return;
        }
        var collider = _ball.Collider;
        if (collider.Radius < BuffedRadius && HasRoom()) collider.Radius = Math.Min(BuffedRadius, collider.Radius + GrowthPerFrame);
        (_effect!.Transform.LocalScale, _effect.Transform.Rotation) = (new(collider.Radius), Quaternion.Identity);
        _effect.IsActive = _ball.IsShown;
    }

    protected override void OnDestroy()
    {
        _timer.Stop();
        _effect.Live()?.Destroy();
    }

    bool HasRoom()
    {
        int found = World.Part<Physics3D>().OverlapSphere(_ball.Position, _ball.Radius + GrowthPerFrame, _nearby, triggers: false);
        return !_ball.IsFrozen && found <= 1;
    }
}
