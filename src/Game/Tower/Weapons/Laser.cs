/*
 * Collects what enters the beam in a queue and passes it to the tree from OnFrame, so three
 * objects that enter together are hit over three frames.
 */
namespace Script.UI.BabelTowers;

/// <summary>A beam that moves with its weapon. It sends its tree "Hit" for everything that enters it, one a frame.</summary>
[StoredName("TowerLaser")]
public sealed partial class Laser : Ammunition, IContactBegin
{
    readonly Queue<SceneObject> _attackQue = [];

    public override void Initlialize(Vector2 flyDir, BabelAmmunitionActorCfg cfg, Weapon shooter)
    {
        base.Initlialize(flyDir, cfg, shooter);
        // A recycled beam may still hold objects from its last use.
        _attackQue.Clear();
        SetLaserLength(((BabelLaserActorCfg)cfg).LaserLength);
    }

    public void SetLaserLength(float length)
    {
        var (sprite, box) = (Get<SpriteRenderer>()!, Get<BoxCollider2D>()!);
        if (sprite.DrawMode != SpriteDrawMode.Sliced) throw new InvalidOperationException($"The sprite of {Object.Name} must be sliced");
        sprite.Size = sprite.Size with { X = length };
        box.Size = box.Size with { X = length };
        // A length of 6 gives offset 3, so the box covers x from 0 to 6.
        box.Offset = box.Offset with { X = length / 2 };
    }

    public void OnContactBegin(Contact contact) => _attackQue.Enqueue(contact.Other.Object);

    protected override void OnFrame()
    {
        base.OnFrame();
        // Transform.Right follows the turning weapon, while MovingDirection is set at firing.
        if (IsAlive && _attackQue.TryDequeue(out var other)) SendHit(other, Transform.Right.AsVector2());
    }
}
