namespace Kelvarin.Game.Fight;

/// <summary>Flies straight to where the dragon was. It can be shot down.</summary>
public sealed class MonsterProjectileActor : ProjectileActor
{
    Vector3 _dir;
    FightActor _target = null!;
    FreeUsedList<MonsterProjectileActor> _freeUsedList = null!;
    bool _hasMoved;

    public void Initialize(
        FightActor owner, FightActor target, FreeUsedList<MonsterProjectileActor> freeUsedList, FreeUsedList<SceneObject> explosions)
    {
        SetUp(owner, explosions, Loader.MonsterAttackActorName);
        (_target, _freeUsedList) = (target, freeUsedList);
    }

    public void ReBorn()
    {
        Launch();
        _dir = Vector3.Normalize(_target.Transform.Position - FightActor.Transform.Position);
        _hasMoved = false;
    }

    public override void Free() => _freeUsedList.Free(this);

    protected override void OnFrame()
    {
        if (_hasMoved && HasFlownOut) Free();
        else Move(_dir, FightActor.AttackSpeed);
        _hasMoved = true;
    }
}
