/*
 * Turns calls from the run into changes of labels, images, the mini map and the banner. OnCreate
 * finds the animator, the hearts and the cool-down image, and OnWake builds the ammunition hint's
 * tween, so both must have run before the methods that use them. The banner's sequences are
 * started by triggers on one animator, whose names come from the config. Room clear and reconnect
 * share three banner labels, which each fills before its trigger. OnEnterFloor resets the map and
 * so has to come before OnEnterRoom.
 */
namespace Script.UI.BabelTowers;

/// <summary>The tower's heads-up display. It shows what it is told and decides nothing about the run.</summary>
public sealed partial class BabelUIController : AssetNodeWidget
{
    /// <summary>The banner, whose animator plays the sequences.</summary>
    [Stored] public SceneObject BabelAni;
    [Stored, Template] public string BattleOverPrefab = "";

    /// <summary>Its parent is the boss bar.</summary>
    [Stored] public Slider BossHpSlider;

    /// <summary>Each child has a heart as its first child.</summary>
    [Stored] public Transform PlayerHpBarAnchor;
    [Stored] public Label LevelText, AmmoCount;
    [Stored] public RectTransform NoAmmoHint;
    [Stored] public Button SwitchBtn;
    [Stored] public Image CurrentWeapon;
    [Stored, Child<Image>(0)] public Image Ornaments;
    [Stored] public MiniMap MiniMap;
    [Stored] PropInfoBox _propInfo;
    [Stored] Label _bannerText, _bannerTextLeft, _bannerTextRight, _bossName;
    [Stored] Image _nextWeapon, _bossHead, _roomFade;
    [Stored] BabelAniControl _endControl;

    SceneObject[] _playerHpItems = [];
    Animator _batelAnimator = null!;
    Image _ornamentsCoolDown = null!;
    Tween _noAmmoAnim;

    static BabelTower Tower => BabelTower.Current;
    static BabelAniCfg Triggers => Tower.BabelTowerCfgs.BabelAniCfg;

    public void OnPlayerHpChanged(int hp)
    {
        // Heart i shows while i is below hp: of 5 hearts, hp 3 shows 0 to 2 and hides 3 and 4.
        // More hp than hearts shows them all.
        for (int i = 0; i < _playerHpItems.Length; i++) _playerHpItems[i].IsActive = i < hp;
    }

    /// <param name="percent">From 0 to 1.</param>
    public void OnBossHealthChanged(float percent) => BossHpSlider.Value = percent;

    /// <summary>
    /// Writes the count directly instead of through AmmoNumber, so taking out an empty weapon gives
    /// no hint and no sound.
    /// </summary>
    public void ShowCurrentWeapon(BabelWeaponActorCfg cfg, int ammoCount)
    {
        CurrentWeapon.Sprite = cfg.Icon.LoadSprite(AssetRoot);
        AmmoCount.Text = NumberText.Of(ammoCount);
    }

    /// <summary>Shows on the switch button what it would take out. With null the button is hidden.</summary>
    public void ShowNextWeapon(BabelWeaponActorCfg? cfg)
    {
        SwitchBtn.Object.IsActive = cfg is not null;
        _nextWeapon.Sprite = cfg?.Icon.LoadSprite(AssetRoot);
    }

    /// <summary>Shows the ammunition count, and at 0 a hint with a sound.</summary>
    public void AmmoNumber(int number)
    {
        AmmoCount.Text = NumberText.Of(number);
        if (number > 0) return;
        NoAmmoHint.Object.IsActive = true;
        // Rewinds the tween, so another call at 0 while the hint is up starts its time over. The
        // tween itself hides the hint at the end.
        _noAmmoAnim.Restart();
        AudioManager.Stop(AudioChannelType.Foreground);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Tower.BabelTowerCfgs.NoAmmoAudio);
    }

    public void ShowCurOrnaments(BabelPropActorCfg cfg)
    {
        Ornaments.Sprite = cfg.Icon.LoadSprite(AssetRoot);
        Ornaments.Object.IsActive = true;
    }

    public void UpdateOrnamentsCoolDown(float coolDownFill) => _ornamentsCoolDown.FillAmount = coolDownFill;

    public void ShowPropInfo(BabelPropActorCfg cfg, int ammoCount) => _propInfo.Display(cfg, ammoCount);
    public void HidePropInfo() => _propInfo.Object.IsActive = false;

    public void OnEnterFloor(Floor floor)
    {
        // Clears the old floor's marks and restores those of this floor. The player's mark stays
        // hidden until OnEnterRoom places it.
        MiniMap.OnEnterFloor(floor);
        var texts = Tower.BabelTowerCfgs.StringCfg;
        // The top floor has its own text; the id of any other floor must be present in NumberMap.
        LevelText.Text = floor.IsTop ? texts.TopLevel : string.Format(texts.LevelFormat, texts.NumberMap[floor.FloorId]);
    }

    public void OnEnterRoom(RoomInfo roomInfo)
    {
        // Switches the slider's parent, because the slider is only a part of the boss bar.
        BossHpSlider.Object.Parent!.IsActive = roomInfo.Type == RoomType.Boss;
        if (roomInfo.Cfg is BossRoomCfg room) ShowBoss(room);
        if (roomInfo.Type == RoomType.Spawn) MiniMap.AddState(roomInfo.Position, MiniMap.RoomState.Spawn);
        // Comes after the home mark. In the spawn room both share a cell, and the map keeps the
        // player's mark in front.
        MiniMap.AddState(roomInfo.Position, MiniMap.RoomState.Locate);

        Tower.Effects.Play(roomInfo.Type == RoomType.Spawn || roomInfo.IsCleared ? "step" : "lock");
        // A fade from the previous room may still run. Left alive, it would change the alpha along
        // with the new one, and its completion would hide the image too early.
        _roomFade.KillTweens();
        _roomFade.Object.IsActive = true;
        _roomFade.Color = _roomFade.Color.WithAlpha(1);
        _roomFade.FadeTo(0, 0.3f).OnComplete(() => _roomFade.Object.IsActive = false);
    }

    public void OnRoomClear(RoomInfo roomInfo)
    {
        // Clear takes a further flag from the map with each call, so a second call for the same
        // room would put two flags in its cell.
        MiniMap.AddState(roomInfo.Position, roomInfo.Type == RoomType.Boss ? MiniMap.RoomState.Boss : MiniMap.RoomState.Clear);
        SetBannerTexts("完成", "CLEAR");
        _batelAnimator.SetTrigger(Triggers.Clear);
        Tower.Effects.Play("clear");
    }

    public void OnReconnectAni()
    {
        SetBannerTexts(ReconnectAnim.Message, ReconnectAnim.SideMessage);

        // The room may have been cleared behind the death banner.
        _batelAnimator.ResetTrigger(Triggers.Clear);
        _batelAnimator.SetTrigger(Triggers.ReConnect);
    }

    public void OnPlayerDeathAni() => _batelAnimator.SetTrigger(Triggers.PlayDeath);

    public void OnGameOverAni()
    {
        _batelAnimator.SetTrigger(Triggers.GameOver);
        Tower.Effects.Play("victory");
    }

    /// <summary>The victory screen. Its continue button reports the win.</summary>
    public void ShowBattleOverAnim()
    {
        // Each call makes a new copy under this object. Pressing continue destroys the copy and
        // then raises its signal, which ends the game as won.
        var screen = BattleOverPrefab.LoadGameObject(AssetRoot).Copy(Object).Get<BattleOverAnim>()!;
        screen.Continued.Add(_endControl.GameOverToDiary);
        screen.StartAnim();
    }

    public void OnSwitchGunClick() => Tower.Player.SwitchWeapon();

    protected override void OnCreate()
    {
        _batelAnimator = BabelAni.Get<Animator>()!;
        _ornamentsCoolDown = Ornaments.GetChildComponent<Image>(0)!;
        // Takes the heart inside each slot, not the slot, so lost health leaves the slot in place.
        // The list is made once and doesn't follow slots added later.
        _playerHpItems = [.. PlayerHpBarAnchor.Object.Children.Select(slot => slot.Child(0))];
        SwitchBtn.Clicked.Add(OnSwitchGunClick);
    }

    /// <summary>
    /// Built once and left paused; KeepAlive lets AmmoNumber restart it after it has finished. One
    /// run takes 2.4 seconds: 0.4 to move, then 2 to stand.
    /// </summary>
    protected override void OnWake() => _noAmmoAnim = this.Sequence()
        .Append(NoAmmoHint.MoveYTo(100, 0.4f).Ease(Ease.OutQuint))
        .Wait(2)
        .Append(HideNoAmmoHint)
        .KeepAlive().Pause();

    void HideNoAmmoHint()
    {
        NoAmmoHint.Object.IsActive = false;
        // The move starts from where the hint stands, so without this the next run would have no
        // way left to go.
        NoAmmoHint.AnchoredPosition = default;
    }

    void SetBannerTexts(string middle, string sides) =>
        (_bannerText.Text, _bannerTextLeft.Text, _bannerTextRight.Text) = (middle, sides, sides);

    void ShowBoss(BossRoomCfg room)
    {
        // Looks through every id that the spawn groups may draw, not the monsters actually placed.
        // The first boss wins; without one, the name and the head stay as they were.
        var actors = room.NpcGenerates.SelectMany(spawn => spawn.Ids).Select(id => Tower.ActorCfgs[id]);
        if (actors.OfType<BabelMonsterActorCfg>().FirstOrDefault(monster => monster.IsBoss) is not { } boss) return;
        _bossName.Text = boss.Name;
        _bossHead.Sprite = boss.Head.LoadSprite(AssetRoot);
    }
}
