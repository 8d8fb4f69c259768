using NetMsg.Music;

namespace Kelvarin.Game.Pinball;

/// <summary>
/// The display over the table: the boss's health, gold, candies and the plunger's charge. The back key asks before leaving.
/// </summary>
public sealed partial class PinballPanel : Frame
{
    [Stored] public GainLabels Gains;
    [Stored] Button _backBtn, _helpBtn;
    [Stored] Image _bossHead, _bossHealth;
    [Stored] LostHealth _lostHealth;
    [Stored] Label _bossName, _coinnum, _skillNotice;
    [Stored] CandyCounters _candiesParent;
    [Stored] PinballMessagePanel _messagePanel;

    /// <summary>Its children are the segments.</summary>
    [Stored] SceneObject _powerBar;

    /// <summary>The skill's notice with its background, shown for a moment after an attack.</summary>
    [Stored] SceneObject _skillBanner;

    readonly TimerValueRef _bannerTimer = new();

    public PinballMessagePanel Messages => _messagePanel;

    static Manager Round => Manager.Instance!;

    public void Initialize()
    {
        _backBtn.Clicked.Add(_messagePanel.DisplayBack);
        _helpBtn.Clicked.Add(_messagePanel.DisplaySkillInfo);
        InitMainUi();
    }

    public void InitMainUi()
    {
        Round.Gold = 0;
        _bossName.Text = Round.Boss.Cfg.Describe;
        _candiesParent.Display(Round.Candys);
        ShowPowerBar(false);
    }

    public override void OnBackrack() => _messagePanel.DisplayBack();

    public void UpdateUiCoin(int gold)
    {
        _coinnum.Text = $"{gold:D4}";
        _messagePanel.RefreshScore();
    }

    public void UpdateUiCandyAmount(PinballFoodReward reward)
    {
        _candiesParent.SetAmount(reward.FoodId, reward.Number);
        _messagePanel.RefreshScore();
    }

    public void UpdateUiHealthPercent(float percent)
    {
        float lost = _bossHealth.FillAmount - percent;
        _bossHealth.FillAmount = percent;
        if (lost > 0) _lostHealth.Show(percent, lost);
        var boss = Round.Boss.Cfg;
        _bossHead.Sprite = (percent > 0.5f ? boss.Head : boss.AngryHead).LoadSprite(AssetRoot);
    }

    /// <summary>Hiding it also switches every segment off.</summary>
    public void ShowPowerBar(bool show)
    {
        _powerBar.IsActive = show;
        if (show) return;
        foreach (var segment in _powerBar.Children) segment.IsActive = false;
    }

    public void UpdateUiPower(float percent)
    {
        int lit = (int)(_powerBar.Children.Count * percent);
        for (int i = 0; i < lit; i++) _powerBar.Child(i).IsActive = true;
    }

    /// <summary>Says what the boss has just done, so that a dead flipper doesn't look like a dead key.</summary>
    public void AnnounceSkill(PinballSkillCfg skill)
    {
        _skillNotice.Text = $"{skill.Name}：{skill.SkillDescs.FirstOrDefault()}";
        _skillBanner.IsActive = true;
        _bannerTimer.Stop();
        this.AddTimer(2.5f, () => _skillBanner.IsActive = false, valueRef: _bannerTimer);
    }

    public void DisplayWin() => _messagePanel.DisplayWin();

    public void DisplayContinue() => _messagePanel.DisplayContinue();

    public void DisplayStore(ActionAwaiter onClose) => _messagePanel.DisplayStore(onClose);

    public void OnExchangeCandy(PinballShopCfg goods)
    {
        if (Round.Gold < goods.Gold)
        {
            SimpleMsgBox.Instance.DisplayCaution(Helper.getCfg<StringCfg>(AssetRoot).BTMoneyLess, isAutoHide: false);
            return;
        }
        Round.GetCandy(goods.FoodId, goods.Number);
        Round.Spend(goods.Gold);
        Round.Play(Round.ManagerCfg.HitCandy);
    }
}
