using Kelvarin.Game.Square;
using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>
/// The barrage square. Bubbles drift by with other players' words; a turning dragon shoots at the empty ones, which the player may then
/// write on, and at a flying diamond.
/// </summary>
public sealed partial class ChatSocial : ChatFrame, IMessageListener
{
    const float TurnSeconds = 10;

    /// <summary>Icon i stands for shot i + 1.</summary>
    [Stored] public List<SceneObject> BulletDepot = [];
    [Stored] public RectTransform DragonRect, FlyingPoint;
    [Stored] SceneObject _helpInfoObj;
    [Stored] Button _helpConfirmBtn;

    /// <summary>The parent of the dragon, the bubbles and the diamond.</summary>
    [Stored] SceneObject _sky;
    [Stored] Label _hintText;
    [Stored] ParticleSystem _hitEffect;
    [Stored, Sound] string _hitSound = "";

    readonly TimerValueRef _refreshTimer = new();
    Button _fireButton = null!;
    FlyDiamond _diamond = null!;
    Tween _turn;
    Bullet? _shot;

    /// <summary>The bubble that the player is writing on.</summary>
    Bubble? _writing;

    public ModuleEnum ModuleEnum => ModuleEnum.Player;

    protected override string Title => StrCfg.Social;

    SocialCfg Cfg => Helper.getCfg<SocialCfg>(AssetRoot);

    public override Action? BackAction => _writing is null ? base.BackAction : null;

    /// <summary>Returns to the default tab, which hides the square.</summary>
    public override void OnBackrack() => Manager.ShowMenuBar(show: true, refreshDefault: true);

    /// <summary>A new day brings new shots.</summary>
    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning && _shot.Live() is null && iUnPackable is DayRefreshP) RefreshBullet();
    }

    /// <summary>Shows an icon for each shot left.</summary>
    public async void RefreshBullet() => ShowShots(await Chat.GetBarrageCountAsync().While(this));

    /// <summary>Lets a shot hit the empty bubble or the diamond at this screen point; false if there is neither.</summary>
    internal bool TryHit(Vector2 point)
    {
        if (point.X < 0 || point.X > Screen.Width) return false;
        if (FindEmptyBubble(point) is { } bubble) BeginWriting(bubble);
        else if (_diamond.Covers(point)) _diamond.OnHit();
        else return false;
        _hitEffect.Transform.Position = new(point, 0);
        _hitEffect.Restart();
        AudioManager.Play(AudioChannelType.Foreground, _hitSound);
        return true;
    }

    internal void OnShotEnded() => _fireButton.Interactable = true;

    internal void EndWriting()
    {
        _writing = null;
        if (Player.Instance is not null) RefreshBullet();
    }

    protected override void OnWake()
    {
        base.OnWake();
        _fireButton = DragonRect.Get<Button>()!;
        _fireButton.Clicked.Add(Fire);
        _helpConfirmBtn.Clicked.Add(() => _helpInfoObj.IsActive = false);
        _diamond = this.Instantiate<FlyDiamond>(_sky);
        _diamond.Initialize(this, Cfg);
    }

    protected override void OnFirstFrame()
    {
        for (int i = 0; i < Cfg.PointY.Length; i++) AddEmptyBubble(HeadStart);
        RefreshBarrages();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Manager.TitleArea.AddHelpCallBack(ShowHelp);
        Manager.TitleArea.ShowWidget(TitleWidget.Help);
        RefreshBullet();
        _turn = DragonRect.TurnBy(360, TurnSeconds).Ease(Ease.Linear).Repeat();
        _fireButton.Interactable = true;
        this.AddTimer(Cfg.RefreshInterval, RefreshBarrages, cycle: true, _refreshTimer);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _writing.Live()?.Leave();
        // Otherwise it would fly on at the next visit, beside a new shot for which none may be left.
        _shot.Live()?.Miss();
        _refreshTimer.Stop();
        ChatManager.Instance?.TitleArea.HideAllWidgets();
        _helpInfoObj.IsActive = false;
        _turn.Kill();
        DragonRect.LocalRotation = Quaternion.Identity;
    }

    async void Fire()
    {
        if (_writing is not null) return;
        // Off before the wait, so that a second tap can't spend a shot that isn't there.
        _fireButton.Interactable = false;
        int shots = await Chat.GetBarrageCountAsync().While(this);
        if (shots < 1)
        {
            _fireButton.Interactable = true;
            ShowHelp();
            return;
        }
        _shot = this.Instantiate<Bullet>(FlyingPoint.Object);
        _shot.Launch(this);
        ShowShots(shots - 1);
        _ = AudioManager.Play(AudioChannelType.Foreground, Cfg.ClickAudio);
    }

    void BeginWriting(Bubble bubble)
    {
        _writing = bubble;
        bubble.OnHit();
    }

    void ShowShots(int count)
    {
        for (int i = 0; i < BulletDepot.Count; i++) BulletDepot[i].IsActive = i < count;
        _hintText.Text = count > 0 ? "点小龙发射" : "明天再来吧";
    }

    void ShowHelp() => _helpInfoObj.IsActive = true;
}
