using NetMsg.App;
using NetMsg.Dragon;

namespace Kelvarin.Game;

// From the first tap on a ready egg to the newborn dragon's app.
partial class HatchManager
{
    /// <summary>The gain that each tap displays.</summary>
    const int _propertyInc = 1;
    const float ArrowDelay = 2;

    /// <summary>The second does the same as the egg, and takes the place of the speed-ups when it is ready.</summary>
    [Stored] Button _eggButton, _smashBt;
    [Stored] Image _eggIcon;

    /// <summary>Filled a little more by each tap.</summary>
    [Stored] Image _cracks;
    [Stored] TweenAnimation _arrowsAnim;
    [Stored] ClickAnimation _clickAnimation;
    [Stored] FrameAnimation _pitchAnim;
    [Stored] SceneObject _propertyValueParent;

    /// <summary>Flies from the egg at each tap.</summary>
    [Stored] TinyParticle _tapSparks;

    readonly TimerValueRef _arrowTimerValueRef = new();
    RisingGains _gains = null!;
    HatchAnimPanel? _hatchAnimPanel;
    int _canSmashTimes;

    bool IsAwaitingDragon => _hatchAnimPanel is { HasEnded: true };

    void InitializeSmashing()
    {
        _gains = new(this, _propertyValueParent);
        _eggButton.Clicked.Add(OnSmashEgg);
        _smashBt.Clicked.Add(OnSmashButtonClick);
    }

    void OnSmashButtonClick()
    {
        if (_eggIcon.RaycastTarget && _eggButton.Interactable) OnSmashEgg();
    }

    public void OpenSmashState()
    {
        _canSmashTimes = HatchCfg.GetSmashCount(EggInfo.GrowthExp);
        _eggIcon.RaycastTarget = true;
        ArrowShow();
    }

    /// <summary>Returns to an egg that can't be tapped, and unblocks the back key.</summary>
    void StopSmashing()
    {
        _hatchAnimPanel.Live()?.Hide();
        _hatchAnimPanel.Live()?.Object.Destroy();
        _hatchAnimPanel = null;
        _eggIcon.RaycastTarget = false;
        _eggButton.Interactable = true;
        _cracks.FillAmount = 0;
        _clickAnimation.Object.IsActive = _pitchAnim.Object.IsActive = false;
        _gains.Clear();
        ArrowHide();
    }

    public void OnSmashEgg()
    {
        ArrowHide();
        if (_canSmashTimes < 2)
        {
            StartHatchAnim();
            return;
        }
        _canSmashTimes--;
        _cracks.FillAmount += (1 - _cracks.FillAmount) / _canSmashTimes;
        _clickAnimation.Play();
        StartPitchAnim();
        ShowSparks();
        this.AddTimer(ArrowDelay, ArrowShow, valueRef: _arrowTimerValueRef);
        _gains.Show(PropertyType.Attack, _propertyInc);
        _gains.Show(PropertyType.HP, _propertyInc);
    }

    /// <summary>Shows chips flying from the shell; the egg ignores taps meanwhile.</summary>
    public void StartPitchAnim()
    {
        _eggButton.Interactable = false;
        _pitchAnim.Object.IsActive = true;
        _pitchAnim.Play(() =>
        {
            _pitchAnim.Object.IsActive = false;
            _eggButton.Interactable = true;
        });
    }

    void ShowSparks()
    {
        var sparks = _tapSparks.Prefab.LoadGameObject(this).Copy(_propertyValueParent);
        sparks.Transform.AddTimer(_tapSparks.Duration, sparks.Destroy);
    }

    public void ArrowShow()
    {
        _arrowsAnim.Object.IsActive = true;
        _arrowsAnim.Play();
    }

    public void ArrowHide()
    {
        _arrowTimerValueRef.Stop();
        _arrowsAnim.Pause();
        _arrowsAnim.Object.IsActive = false;
    }

    void StartHatchAnim()
    {
        _eggIcon.RaycastTarget = false;
        _hatchAnimPanel = HatchCfg.HatchAnim.LoadGameObject(this).Copy(Object).Get<HatchAnimPanel>()!;
        _hatchAnimPanel.Display(EggInfo.EggId, _eggIcon.Sprite!, GetDragonCfg(GetEggCfg(EggInfo.CfgId).DragonId));
        AudioManager.Play(AudioChannelType.Foreground, HatchCfg.HatchAnimAudio);
    }

    /// <summary>Replaces the egg's app with the dragon's.</summary>
    public void OnNewDragon(NewDragonP msg)
    {
        StopSmashing();
        HomePage.Instance?.RemoveApp(_app.AppId);
        Close();
        var (kind, panel) = (GetDragonCfg(msg.Info.CfgId), InstallPanel.Instance);
        panel.ShowInstallAsync(kind.CurThemeAppIcon.LoadSprite(panel), kind.Name, (int)AppType.Breed, new(msg.Info.DragonId, kind.Id));
    }
}
