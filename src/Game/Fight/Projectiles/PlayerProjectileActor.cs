namespace Kelvarin.Game.Fight;

/// <summary>Rushes from the dragon into the line of sight, and then follows the view, so that the player steers it.</summary>
public sealed class PlayerProjectileActor : ProjectileActor, IContactBegin
{
    enum Phase { Begin, Launch, Aimed }

    /// <summary>A point in the line of sight.</summary>
    Vector3 _kickpoint;
    Vector3 _launchDir;
    Phase _phase;
    FightCfg _fightCfg = null!;
    Camera _camera = null!;
    FreeUsedList<PlayerProjectileActor> _freeUsedList = null!;

    public void Initialize(
        FightManager manager, FightActor owner, FreeUsedList<PlayerProjectileActor> freeUsedList, FreeUsedList<SceneObject> explosions)
    {
        SetUp(owner, explosions, Loader.PlayerAttackActorName);
        (_fightCfg, _freeUsedList, _camera) = (manager.FightCfg, freeUsedList, World.Part<Cameras>().Main!);
    }

    public void ReBorn()
    {
        Launch();
        _kickpoint = _camera.Transform.Position + _camera.Transform.Forward * (1 + _fightCfg.LaunchOffset);
        _phase = Phase.Begin;
    }

    public override void Free() => _freeUsedList.Free(this);

    public void OnContactBegin(Contact contact)
    {
        if (!IsInFlight || contact.Other.Object.Name != Loader.MonsterAttackActorName) return;
        if (contact.Other.Get<MonsterProjectileActor>() is not { IsInFlight: true } hostile) return;
        hostile.Free();
        Destroy();
    }

    protected override void OnFrame()
    {
        if (_phase == Phase.Begin)
        {
            _launchDir = Vector3.Normalize(_kickpoint - Transform.Position);
            _phase = Phase.Launch;
        }
        else if (_phase == Phase.Launch && IsAtKickpoint()) _phase = Phase.Aimed;
        else if (_phase == Phase.Aimed && HasFlownOut)
        {
            Free();
            return;
        }
        if (_phase == Phase.Launch) Move(_launchDir, FightActor.AttackSpeed * _fightCfg.Acceleration);
        else Move(_camera.Transform.Forward, FightActor.AttackSpeed);
    }

    /// <summary>After a long frame it may already have passed the point.</summary>
    bool IsAtKickpoint()
    {
        var left = _kickpoint - Transform.Position;
        return left.Length() <= _fightCfg.CheckOffset || Vector3.Dot(left, _launchDir) <= 0;
    }
}
