namespace Kelvarin.Game;

/// <summary>The shop's small message box. The back key can't close it.</summary>
public sealed partial class BuyMessagePanel : Widget, IKeyLayer
{
    [Stored] Label _title;
    [Stored] RadioGroup _group;

    [Stored] MutexShowItem _confirmOrder;
    [Stored] Button _confirmCancelBtn, _confrimOkBtn;

    [Stored] MutexShowItem _genOrder;
    [Stored] Label _orderId;
    [Stored] Button _genConfirmBtn;

    [Stored] MutexShowItem _specTips;
    [Stored] Label _tipsContent;

    /// <summary>When on, the tips aren't shown again.</summary>
    [Stored] Toggle _closeTipsTog;
    [Stored] Button _tipsOkBtn;

    [Stored] MutexShowItem _reward;
    [Stored] Label _rewardNum;
    [Stored] Button _rewardOkBtn;

    Action? _onGenConfirm;

    static BuyManager Manager => BuyManager.Current;

    protected override void OnCreate()
    {
        _confirmCancelBtn.Clicked.Add(Hide);
        _confrimOkBtn.Clicked.Add(() => Manager.ConfirmOrderPanel.OnConfirmOrder());
        _genConfirmBtn.Clicked.Add(OnGenConfirm);
        _tipsOkBtn.Clicked.Add(() => Manager.PostCardPanel.OnSpecTipsConfirm());
        _closeTipsTog.ValueChanged.Add(isOn => Player.Current.Persistent.SpecTips = isOn);
        _rewardOkBtn.Clicked.Add(Hide);
    }

    void Display(MutexShowItem page, string title)
    {
        Show();
        _group.NotifySelected(page);
        _title.Text = title;
    }

    public void DisplayConfirmOrder() => Display(_confirmOrder, Manager.BuyCfg.ConfirmOrderTitle);

    /// <param name="onConfirm">Runs after the player has read the order's number.</param>
    public void DisplayGenOrder(long orderId, Action? onConfirm)
    {
        Display(_genOrder, Manager.BuyCfg.GenOrderTitle);
        _orderId.Text = string.Format(Manager.BuyCfg.PostIdFmt, orderId);
        _onGenConfirm = onConfirm;
    }

    void OnGenConfirm()
    {
        Hide();
        FrameStack.Close(Manager.ConfirmOrderPanel);
        _onGenConfirm?.Invoke();
    }

    public void DisplaySpecTips()
    {
        Display(_specTips, Manager.BuyCfg.SpecTipsTitle);
        _tipsContent.Text = Manager.BuyCfg.SpecTips;
    }

    /// <param name="num">Post money.</param>
    public void DisplayReward(int num)
    {
        Display(_reward, Manager.BuyCfg.RewardTitle);
        _rewardNum.Text = $"{num}";
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");
    }
}
