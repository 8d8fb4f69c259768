namespace Script.UI.BabelTowers;

/// <summary>Something to pick up: a supply by touching it, a weapon or an ornament with the action key. Its tree grants it.</summary>
[StoredName("TowerProp")]
public sealed partial class Prop : Actor, IKeyTarget, IContactBegin, IContactEnd
{
    [Stored] SceneObject _highlight;

    BabelPropActorCfg _cfg = null!;
    int _ammoCount;

    public override BabelActorCfg ActorCfg => _cfg;
    public BabelPropActorCfg Cfg => _cfg;

    public void Initlialize(BabelPropActorCfg cfg)
    {
        (_cfg, _ammoCount) = (cfg, Player.FullAmmo);
        OnInitlialize();
    }

    /// <summary>Only weapons have a count.</summary>
    public void SetAmmoCount(int count)
    {
        if (_cfg.ProType == BabelPropActorCfg.PropType.Weapon) _ammoCount = count;
    }

    public void OnTouch()
    {
        if (!IsAlive) return;
        if (_cfg.ProType == BabelPropActorCfg.PropType.Supply) Use();
        else Tower.Player.Touched.Add(this);
    }

    public void CancelTouch() => Tower.Player.Touched.Remove(this);

    public void Use()
    {
        if (IsAlive) Tree?.SendEvent("Use", Transform.Position, _ammoCount);
    }

    public void OnContactBegin(Contact contact)
    {
        if (Player.Living(contact) is not null) OnTouch();
    }

    public void OnContactEnd(Contact contact) => contact.Other.Get<Player>()?.Touched.Remove(this);

    void IKeyTarget.ShowOffer(bool isShown)
    {
        _highlight.IsActive = isShown;
        if (isShown) Tower.BabelUI.ShowPropInfo(_cfg, _ammoCount);
        else Tower.BabelUI.HidePropInfo();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Classify(PropTag);
    }

    protected override void OnDying() => CancelTouch();
}
