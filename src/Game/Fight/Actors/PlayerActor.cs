using NetMsg.Map;

namespace Kelvarin.Game.Fight;

/// <summary>The player's dragon, which flies in front of the camera and shoots where it looks.</summary>
public sealed class PlayerActor : FightActor
{
    Dragon _dragon = null!;
    Image _hpImg = null!;
    Label _hpText = null!, _nameText = null!, _levelText = null!;
    SceneObject[] _spItems = [];

    /// <summary>The pips that are shown.</summary>
    int _lastSpPos;

    /// <summary>An attack has begun, but its shot hasn't left yet.</summary>
    bool _attackLock;
    FreeUsedList<PlayerProjectileActor> _freeUsedList = null!;
    FreeUsedList<SceneObject> _explosions = null!;

    public IReadOnlyList<PlayerProjectileActor> Shots => _freeUsedList.Used;

    public void Initialize(
        FightManager manager, Dragon dragon, DragonCfg cfg, Image hpImg, Label hpText, Image attrImage, Label nameText, Label levelText,
        Signal joyClick, Signal screenClick, RectTransform spGrid)
    {
        (_dragon, _hpImg, _hpText, _nameText, _levelText) = (dragon, hpImg, hpText, nameText, levelText);
        attrImage.Sprite = manager.GetDragonAttrIcon(cfg.AttrType);
        _spItems = [.. spGrid.Object.Children.Reverse()];
        _lastSpPos = _spItems.Length;

        _freeUsedList = new(this, () =>
        {
            var shot = manager.GetFightModelObject(AttackEffect).Add<PlayerProjectileActor>();
            shot.Initialize(manager, this, _freeUsedList, _explosions);
            return shot;
        });
        _explosions = new(this, () => manager.GetFightModelObject(manager.FightCfg.BattleExplosions[(int)Attribute]));

        Object.Name = Loader.PlayerActorName;
        Object.SetParent(World.Part<Cameras>().Main!.Object, keepWorld: true);
        var fighters = Player.Current.Map.Info!.Fighters;
        for (int slot = 0; slot < fighters.Count; slot++) AddSkill(manager, fighters[slot], (FighterPos)slot);
        SetUp(manager, dragon, cfg);
        CheckEnter();
        _freeUsedList.Preloading();
        _explosions.Preloading();
        joyClick.Add(PlayAttackAnimation);
        screenClick.Add(PlayAttackAnimation);
    }

    public void AttackAction() => PlayAttackAnimation();

    /// <summary>Shoots, unless a shot is under way or its energy is too low.</summary>
    public override void PlayAttackAnimation()
    {
        if (_attackLock || Sp < AttackUseSp || Hp == 0) return;
        _attackLock = true;
        Sp -= AttackUseSp;
        base.PlayAttackAnimation();
    }

    public override void PlayBeHitAnimation() { }

    /// <summary>The shot leaves.</summary>
    public override void TuHuo()
    {
        if (!_attackLock) return;
        _freeUsedList.Alloc().ReBorn();
        _attackLock = false;
    }

    /// <summary>Its health goes back to the player's dragon.</summary>
    public override void Clear() => Player.Instance?.Dragons.UpdateHealthByRatio(_dragon.Id, HpPercent);

    protected override void OnTriggerEnter(Collider other)
    {
        if (other.Object.Name != Loader.MonsterAttackActorName) return;
        if (other.Get<MonsterProjectileActor>() is not { IsInFlight: true } shot) return;
        if (Manager.State != FightState.End) Manager.ShowHurt();
        BeHit(shot);
        shot.Destroy();
    }

    protected override void UpdateUiHp()
    {
        CheckHpChange();
        _hpImg.FillAmount = HpPercent;
        _hpText.Text = $"{Hp}/{HpMax}";
    }

    protected override void UpdateUiSp()
    {
        CheckHpChange();
        int shown = (int)(SpPercent * _spItems.Length);
        for (int i = _lastSpPos; i < shown; i++) _spItems[i].IsActive = true;
        for (int i = shown; i < _lastSpPos; i++)
        {
            _spItems[i].IsActive = false;
            if (i == Manager.FightCfg.CautionStamina) Manager.StartCautionAnim();
        }
        _lastSpPos = shown;
    }

    protected override void UpdateUiName() => _nameText.Text = Name;
    protected override void UpdateUiLevel() => _levelText.Text = $"Lv.{Level}";

    void AddSkill(FightManager manager, int dragonId, FighterPos slot)
    {
        if (dragonId == 0) return;
        var fighter = Player.Current.Dragons.GetDragon(dragonId)
            ?? throw new InvalidOperationException($"The player has no dragon {dragonId}, which is a fighter");
        var position = slot == FighterPos.Centre ? CharacterFighterPos.Brunt : CharacterFighterPos.Support;
        _skills.Add(new(manager, manager.SkillCfgs[fighter.CharacterId]!, this, position, slot));
    }
}
