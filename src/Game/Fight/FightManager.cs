using NetMsg.Dragon;
using NetMsg.Map;

namespace Kelvarin.Game.Fight;

public enum FightState
{
    Init,

    /// <summary>The count-down. The monster doesn't shoot yet, but the player may.</summary>
    Wait,
    Running,
    End,
}

/// <summary>
/// A fight in first person against the monster that the map has chosen: builds both fighters, keeps the time and decides the end. See
/// docs/fight.md.
/// </summary>
public sealed partial class FightManager : Frame, IPausable
{
    const int CautionFlashes = 6;
    const float HurtSeconds = 0.45f;

    [Stored] Label _fightTimer;
    [Stored] RectTransform _indicatorRange;
    [Stored] Button _returnButton;
    [Stored] FightSnipe _snipe;
    [Stored] Indicator _indicator;
    [Stored] SceneObject _tutorialPanel;
    [Stored] Button _continueButton;

    /// <summary>Its second and third child are the buttons that leave and stay.</summary>
    [Stored, Child<Button>(1), Child<Button>(2)] SceneObject _exitBox;
    [Stored] Label _exitText;

    [Stored] Image _monsterHpImg, _monsterAttrImg, _monsterRwdImg;
    [Stored] Label _monsterHpText, _monsterNameText, _monsterLvlText;
    [Stored] Image _hpImg, _dragonAttrImg;
    [Stored] Label _hpText, _dragonNameText, _dragonLvlText;

    /// <summary>Its children are the ten pips of the energy bar; the last one is the first to fill.</summary>
    [Stored] RectTransform _spGrid;

    /// <summary>Flashes while energy is low, and pulses while health is.</summary>
    [Stored] Image _flashImage, _hpLowFlash;

    /// <summary>Reddens the edges for a moment when the dragon is hit.</summary>
    [Stored] Image _hurtVeil;

    /// <summary>Seconds of one fade.</summary>
    [Stored] float _flashTime = 0.18f, _hpFlashTime = 0.7f;

    /// <summary>Tells how to aim and shoot during the count-down.</summary>
    [Stored] SceneObject _hint;
    [Stored] Label _hintText;
    [Stored] DamageNumbers _numbers;

    float _fightTime;
    Routine? _clock;
    MonsterActor _monsterActor = null!;

    public FightState State { get; private set; }

    public bool IsInPlay => State is FightState.Wait or FightState.Running;

    /// <summary>Null before the scene's first frame, as are the fighters.</summary>
    public FightReward Reward { get; private set; } = null!;
    public PlayerActor PlayerFightActor { get; private set; } = null!;
    public MonsterActor MonsterFightActor => _monsterActor;
    public MonsterCfg MonsterCfg { get; private set; } = null!;

    public FightCfg FightCfg => Helper.getCfg<FightCfg>(AssetRoot);
    public CharacterCfgs SkillCfgs => Helper.getCfg<CharacterCfgs>(AssetRoot);
    public DragonExpCfgs DragonExpCfgs => Helper.getCfg<DragonExpCfgs>(AssetRoot);

    public void Initialize()
    {
        State = FightState.Init;
        _fightTime = FightCfg.FightTime;
        ShowTime(_fightTime);
        InitializeControls();

        // The result shows the player's name, which may have to be fetched.
        DynamicCaches.GetPlayerCache(Player.Current.PlayerId);
        _exitBox.IsActive = false;
        _exitText.Text = FightCfg.ExitConfirm;
        _exitBox.Child(1).Get<Button>()!.Clicked.Add(ReturnToMapPlugin);
        _exitBox.Child(2).Get<Button>()!.Clicked.Add(() => _exitBox.IsActive = false);
        _returnButton.Clicked.Add(FrameStack.Backrack);
        _tutorialPanel.IsActive = GuideManager.IsGuiding;
        _continueButton.Clicked.Add(() => _tutorialPanel.IsActive = false);
    }

    /// <summary>The map has chosen a target, and there is a dragon in its centre slot.</summary>
    public bool IsReady => Player.Current.Map is { TargetInfo: not null } map && map.GetFighter((int)FighterPos.Centre) is not null;

    /// <summary>Goes back to the map, which the player can't normally leave without a dragon.</summary>
    public void Refuse()
    {
        State = FightState.End;
        FlyTip.Refuse("先选一条主战的龙");
        ReturnToMapPlugin();
    }

    public void StartFight()
    {
        var target = Player.Current.Map.TargetInfo!;
        // First, because the dragon's characters may raise it at once.
        InitializeReward(target);
        InitializePlayer();
        InitializeMonster(target);
        CheckPlayerHp();
        _indicator.Refresh(_indicatorRange, PlayerFightActor.Transform.Position, _monsterActor.Transform, _snipe, _camera);
        Player.Current.Map.ClearFightCache();
        ChangeState(FightState.Wait);
    }

    /// <summary>Once the fight has ended, nothing changes any more.</summary>
    public void ChangeState(FightState state)
    {
        if (State == FightState.End) return;
        switch (state)
        {
            case FightState.Wait:
                StartClock(FightState.Running, FightCfg.Countdown);
                break;
            case FightState.Running:
                _hint.IsActive = false;
                StartClock(FightState.End, _fightTime);
                PlayerFightActor.ChangeActorState(ActorState.Fly);
                _monsterActor.ChangeActorState(ActorState.Fly);
                break;
            case FightState.End:
                GameEnd(isPlayerWin: false);
                return;
        }
        State = state;
    }

    /// <summary>Lengthens the fight; has no effect once its clock runs.</summary>
    public void ModifyCoolDown(int seconds) => _fightTime += seconds;

    public Sprite GetDragonAttrIcon(DragonAttribute attribute) =>
        Helper.getCfg<DragonShareCfg>(AssetRoot).Propertys[(int)attribute].LoadSprite(AssetRoot);

    public Sprite GetExtraRwdIcon(int type) => FightCfg.ExRewardIcon[type].LoadSprite(AssetRoot);

    /// <summary>A new copy of the template, without rotation.</summary>
    public SceneObject GetFightModelObject(string name)
    {
        var model = name.LoadGameObject(AssetRoot).Copy();
        model.Transform.LocalRotation = Quaternion.Identity;
        return model;
    }

    public void StartCautionAnim()
    {
        _flashImage.KillTweens();
        _flashImage.Object.IsActive = true;
        _flashImage.Color = _flashImage.Color.WithAlpha(0);
        _flashImage.FadeTo(1, _flashTime).BackAndForth(CautionFlashes).OnComplete(() => _flashImage.Object.IsActive = false);
    }

    public void ShowHurt()
    {
        _hurtVeil.KillTweens();
        _hurtVeil.Object.IsActive = true;
        _hurtVeil.Color = Color.White;
        _hurtVeil.FadeTo(0, HurtSeconds).OnComplete(() => _hurtVeil.Object.IsActive = false);
    }

    public void ShowDamage(Vector3 position, int damage) => _numbers.Show(position, damage);

    /// <summary>The loading screen stays until the map's page is ready.</summary>
    public void ReturnToMapPlugin() => LoadScene.Load(LoadScene.Map, completedWaiter: MapBridge.MapDoneWaiter);

    /// <summary>Called by the hit that takes a fighter's last health.</summary>
    public void Dead(bool isPlayerWin) => GameEnd(isPlayerWin);

    /// <summary>Ends the fight and books its reward at once; the result follows. Only the first call counts.</summary>
    async void GameEnd(bool isPlayerWin)
    {
        if (State == FightState.End) return;
        State = FightState.End;
        _clock?.Stop();
        _hint.IsActive = _exitBox.IsActive = false;
        PlayerFightActor.ChangeActorState(ActorState.Idle);
        _monsterActor.ChangeActorState(ActorState.Idle);
        bool isEggFull = false;
        if (isPlayerWin)
        {
            PlayerFightActor.CheckEnd();
            isEggFull = Reward.Extra.Type == MonsterExtraRawardType.Egg && !await Player.Current.Hatch.HasRoomForAsync(1);
            if (isEggFull) Reward.Extra = MonsterCfgs.NoneExtra;
            Player.Current.Map.GetReward(Reward);
        }
        if (!IsDestroyed) Run(ShowResult(isPlayerWin, isEggFull));
    }

    /// <summary>The result covers the fight, so the fallen fighter dissolves first.</summary>
    IEnumerator<Wait> ShowResult(bool isPlayerWin, bool isEggFull)
    {
        yield return Wait.Frame;
        while (PlayerFightActor.IsDissolving || _monsterActor.IsDissolving) yield return Wait.Frame;
        FightResultAnimation.Play(this, isPlayerWin, isEggFull);
    }

    /// <summary>After the end, only the result leads out of the scene.</summary>
    public override void OnBackrack()
    {
        if (State != FightState.End) _exitBox.IsActive = true;
    }

    /// <summary>Closing the game doesn't heal the dragon: when the scene is destroyed, the connection has ended.</summary>
    protected override void OnQuit() => PlayerFightActor?.Clear();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _monsterActor?.Clear();
        PlayerFightActor?.Clear();
        AudioManager.Stop(AudioChannelType.Background);
    }

    void InitializePlayer()
    {
        var dragon = Player.Current.Map.GetFighter((int)FighterPos.Centre)!;
        PlayerFightActor = GetFightModelObject(dragon.Cfg.Model).Add<PlayerActor>();
        PlayerFightActor.Initialize(
            this, dragon, dragon.Cfg, _hpImg, _hpText, _dragonAttrImg, _dragonNameText, _dragonLvlText,
            _JoyClickEvent, _gyroClickEvent, _spGrid);
    }

    void InitializeReward(TargetInfo target)
    {
        MonsterCfg = Helper.getCfg<MonsterCfgs>(AssetRoot)[target.Id]!;
        Reward = new(MonsterCfg, target.Reward);
    }

    void InitializeMonster(TargetInfo target)
    {
        AudioManager.PlayNoWait(AudioChannelType.Background, MonsterCfg.BackgroundMusic, isLoop: true);
        _monsterActor = GetFightModelObject(MonsterCfg.Model).Add<MonsterActor>();
        _monsterActor.Initialize(
            this, MonsterCfg, _monsterHpImg, _monsterHpText, _monsterAttrImg, _monsterNameText, _monsterLvlText, _monsterRwdImg, target);
    }

    void CheckPlayerHp()
    {
        bool isLow = PlayerFightActor.Hp <= FightCfg.HpThreshold;
        _hpLowFlash.Object.IsActive = isLow;
        if (isLow) _hpLowFlash.FadeTo(1, _hpFlashTime).BackAndForth();
    }

    void StartClock(FightState target, float seconds)
    {
        _clock?.Stop();
        _clock = Run(Count(target, World.Clock.Time + seconds));
    }

    IEnumerator<Wait> Count(FightState target, double end)
    {
        while (true)
        {
            double left = end - World.Clock.Time;
            ShowTime(left);
            if (left <= 0) break;

            // To the next whole second, so that late frames don't add up.
            yield return Wait.Seconds(left - Math.Ceiling(left) + 1);
        }
        ChangeState(target);
    }

    void ShowTime(double seconds) => _fightTimer.Text = NumberText.Of((int)Math.Ceiling(Math.Max(0, seconds - 0.001)));
}
