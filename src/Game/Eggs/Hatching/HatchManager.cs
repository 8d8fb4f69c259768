using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>The app of one egg in the hatcher: its count-down, its slots, and at last the taps that open it.</summary>
[WindowOf(AppType.Hatch)]
public partial class HatchManager : AppWindow, IMessageListener
{
    const float _pathAnimTime = 4.5f;

    /// <summary>Seconds in which the growth banner enters, stays and leaves.</summary>
    const float _pretime = 0.4f, _staytime = 0.6f, _nexttime = 0.3f;

    static readonly WorldLocal<HatchManager?> _instance = new();

    [Stored] public HatchEggPanel EggPanel;
    [Stored] HatchSlotItem[] _slotItems = [];
    [Stored] Button _retureBt, _speedBt, _adSpeedBt;
    [Stored] SceneObject _speedUps;
    [Stored] Label _title, _timerText, _growthValueText, _growthLimitText, _speedUpCost, _adSpeedTimes;
    [Stored] Image _background, _pathImg, _growthProgressBarImg, _growupImage, _speedUpIcon;
    [Stored] FlickerLamp _lamp;

    readonly TimerValueRef _countDown = new();
    App _app = null!;
    Tween _heartTween, _growupTween;

    /// <summary>Null while the window doesn't exist.</summary>
    public static HatchManager? Instace => _instance.Value.Live();

    public HatchEggInfo EggInfo { get; private set; } = null!;

    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Hatch | ModuleEnum.Dragon;

    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);
    public HatchCfg HatchCfg => Helper.getCfg<HatchCfg>(this);
    static Hatch Hatch => Player.Current.Hatch;

    protected override Button BackButton => _retureBt;

    bool IsReady => Gate.ServerTime >= EggInfo.HatchTime;
    int SpeedUpCost => HatchCfg.GetSystemLvlSpeedUpCost(_app.Level);

    public EggCfg GetEggCfg(int id) => Helper.getCfg<EggCfgs>(this)[id]!;

    public DragonCfg GetDragonCfg(int id) => Helper.getCfg<DragonCfgs>(this)[id]!;

    public Sprite GetEggBackground(EggType eggType) => HatchCfg.Backgrounds[(int)eggType].LoadSprite(this);

    public void SetTitle(string title) => _title.Text = title;

    public override void Initialize()
    {
        _instance.Value = this;
        _heartTween = _pathImg.FillTo(1, _pathAnimTime).Ease(Ease.Linear).Repeat(-1).KeepAlive().Pause();
        _speedUpIcon.Sprite = Helper.getCfg<MoneyCfg>(this).Diamond.LoadSprite(this);
        _speedBt.Clicked.Add(OnSpeedClick);
        _adSpeedBt.Clicked.Add(OnAdSpeedClick);
        InitializeSmashing();
    }

    public override async CoroutineTask CheckSynchronized(App app)
    {
        await Hatch.GetHatchingEggAsync(app.ExtraInfo?.Id ?? 0);
        await Hatch.GetAdSpeedTimes();
    }

    public override async void OnRefresh(App app)
    {
        _app = app;
        if (await Hatch.GetHatchingEggAsync(app.ExtraInfo?.Id ?? 0).While(this) is not { } egg)
        {
            FlyTip.Refuse(StrCfgs.HatchError);
            Close();
            return;
        }
        EggInfo = egg;
        SetTitle(StrCfgs.Hatch);
        _heartTween.Play();
        _lamp.Show(true);
        _growthProgressBarImg.FillAmount = 0;
        Refresh();
    }

    /// <summary>The window stays visible below the list of eggs to sacrifice.</summary>
    public override void OnPause() { }

    public override void OnResume() => SetTitle(StrCfgs.Hatch);

    protected override void OnDisable()
    {
        base.OnDisable();
        _heartTween.Pause();
        _countDown.Stop();
        _growupTween.Kill();
        _growupImage.Object.IsActive = false;
        _lamp.Show(false);
        StopSmashing();
    }

    void Close() => FrameStack.Close(this);

    public void Dispatch(ModuleEnum module, uint tag, IUnPackable msg)
    {
        if (!IsVisible || EggInfo is null) return;
        switch (msg)
        {
            case NewDragonP born when IsAwaitingDragon:
                OnNewDragon(born);
                break;
            case GetHatchEggInfoP { HatchEgg: var egg } when egg.EggId == EggInfo.EggId || IsAwaitingDragon:
                // The server answers a refused smash with the egg's true state.
                if (IsAwaitingDragon) FlyTip.Refuse(StrCfgs.HatchError);
                StopSmashing();
                if (egg.EggId == EggInfo.EggId) OnRefresh(_app);
                else Close();
                break;
            case GetAdSpeedTimesP:
                RefreshAdSpeedTimes();
                break;
        }
    }

    public void Refresh()
    {
        var cfg = GetEggCfg(EggInfo.CfgId);
        _background.Sprite = GetEggBackground(cfg.EggType);
        _eggIcon.Sprite = cfg.Icon.LoadSprite(this);
        _speedUpCost.Text = $"{StrCfgs.SubSign}{SpeedUpCost}";
        RefreshGrowthExp();
        for (int i = 0; i < _slotItems.Length; i++)
        {
            if (i < EggInfo.Slot.Count) _slotItems[i].Refresh(i, EggInfo);
            else _slotItems[i].RefreshOpenState(false);
        }
        RefreshTime();
        RefreshAdSpeedTimes();
    }

    public void RefreshGrowthExp()
    {
        _growthValueText.Text = $"{EggInfo.GrowthExp}%";
        int emptySlots = EggInfo.Sacrifices.Count(victim => victim == 0);
        _growthLimitText.Text = HatchCfg.DescribeGrowth(EggInfo.Slot.Count, EggInfo.GrowthExp, emptySlots);
        _growthProgressBarImg.KillTweens();
        _growthProgressBarImg.FillTo(EggInfo.GrowthExp / 100f, 1);
    }

    /// <summary>Shows the time left, and again every second until the egg is ready.</summary>
    public void RefreshTime()
    {
        int left = Math.Max(0, EggInfo.HatchTime - Gate.ServerTime);
        _timerText.Text = $"{left / 60:D3}:{left % 60:D2}";
        (_speedUps.IsActive, _smashBt.Object.IsActive) = (left > 0, left == 0);
        _countDown.Stop();
        if (left > 0) this.AddTimer(1, RefreshTime, valueRef: _countDown);
        else OpenSmashState();
    }

    public async void RefreshAdSpeedTimes() =>
        _adSpeedTimes.Text = string.Format(StrCfgs.DayLeftTimesFmt, await Hatch.GetAdSpeedTimes().While(this));

    public void OnSpeedClick()
    {
        if (IsReady) FlyTip.Refuse(StrCfgs.SppedDisable);
        else if (!Player.Current.CheckDeductDiamond(SpeedUpCost)) FlyTip.Refuse(StrCfgs.BTDiamondLess);
        else SpeedUp(Hatch.SpeedUpType.Diamond);
    }

    async void OnAdSpeedClick()
    {
        if (IsReady) FlyTip.Refuse(StrCfgs.SppedDisable);
        else if (await Hatch.GetAdSpeedTimes().While(this) <= 0) FlyTip.Refuse(StrCfgs.NoAdSpeedTimes);
        // An egg that became ready during the advert doesn't use up a speed-up.
        else if (await AdvertPopup.PlayAsync().While(this) && IsVisible && !IsReady) SpeedUp(Hatch.SpeedUpType.Ad);
    }

    void SpeedUp(Hatch.SpeedUpType type)
    {
        FlyTip.Show(StrCfgs.SpeedSuccess);
        Hatch.SpeedUp(EggInfo.EggId, type);
        RefreshTime();
        RefreshAdSpeedTimes();
    }

    /// <summary>Closes the list of eggs and puts the victim into the slot.</summary>
    public void SacrificeEgg(int slotIndex, EggInfo victim)
    {
        FrameStack.Close(EggPanel);
        var (needed, given) = (EggInfo.Slot[slotIndex], GetEggCfg(victim.CfgId).EggType);
        Hatch.SacrificeEggReq(slotIndex, EggInfo.EggId, victim.EggId, victim.CfgId, HatchCfg.GetGrowth(needed, given));
        _slotItems[slotIndex].RefreshSlot(slotIndex, EggInfo);
        RefreshGrowthExp();
        StartGrowUpAnim(needed == given);
    }

    /// <summary>Slides the banner with the growth gained across the window.</summary>
    public void StartGrowUpAnim(bool isneed)
    {
        _growupTween.Kill();
        _growupImage.Sprite = (isneed ? "e_add10" : "e_add5").LoadSprite(this);
        var banner = _growupImage.Object.Rect!;
        float window = Object.Rect!.Width;
        banner.AnchoredPosition = new(-banner.Width, 0);
        banner.Object.IsActive = true;
        _growupTween = this.Sequence()
            .Append(banner.MoveXTo((window - banner.Width) / 2, _pretime).Ease(Ease.OutQuint))
            .Wait(_staytime)
            .Append(banner.MoveXTo(window, _nexttime).Ease(Ease.InQuad))
            .Append(() => banner.Object.IsActive = false);
        AudioManager.Play(AudioChannelType.Foreground, HatchCfg.GrowAnimAudio);
    }
}
