/*
 * Offers a chest by adding it to the Touched of a living player, and takes it out again when the
 * contact ends. Use opens it through OnOpen, which builds the prop in the room of _roomInfo.
 * Initialize must therefore come before the first opening.
 */
namespace Script.UI.BabelTowers;

/// <summary>The chest of a cleared room. It opens once and drops a random prop.</summary>
public sealed partial class TreasuryBox : Component, IKeyTarget, IContactBegin, IContactEnd
{
    const float _dropDistance = 1.5f;

    [Stored] SceneObject _clickHit;
    RoomInfo _roomInfo = null!;

    public bool IsOpened { get; private set; }

    public void Initialize(RoomInfo roomInfo) => _roomInfo = roomInfo;

    public void OnOpen()
    {
        if (IsOpened) return;
        IsOpened = true;
        var tower = BabelTower.Current;
        // The player may still be in contact, so OnContactEnd can't be relied on to have done
        // this.
        tower.Player.Touched.Remove(this);
        Get<Animator>()!.SetTrigger("Open");
        tower.Effects.Play("chest", Transform.Position.AsVector2());

        var cfg = tower.ActorCfgs.Props.RandomOne();
        // A quarter turn, for example, gives the offset (0, 1.5).
        var (sin, cos) = MathF.SinCos(World.Random.Range(0, MathF.Tau));
        var prop = _roomInfo.Room.GenerateActor(cfg, Transform.Position.AsVector2() + new Vector2(cos, sin) * _dropDistance);
        if (cfg.ProType == BabelPropActorCfg.PropType.Weapon) prop.SetAmmoCount(tower.ActorCfgs.WeaponOfProp(cfg.Id).AmmoNumber);
    }

    public void OnContactBegin(Contact contact)
    {
        if (!IsOpened) Player.Living(contact)?.Touched.Add(this);
    }

    public void OnContactEnd(Contact contact) => contact.Other.Get<Player>()?.Touched.Remove(this);

    void IKeyTarget.ShowOffer(bool isShown) => _clickHit.IsActive = isShown;
    void IKeyTarget.Use() => OnOpen();

    protected override void OnCreate() => Object.Classify(Actor.PropTag);
}
