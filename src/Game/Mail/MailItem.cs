using NetMsg.Mail;

namespace Kelvarin.Game;

/// <summary>A row of <see cref="MailPanel"/>: a mail's title, age and reward, with buttons to read and to collect it.</summary>
public partial class MailItem : AssetNodeWidget
{
    const int SecondsPerDay = 86400;

    [Stored] Label _mailTitle, _reciveTime, _leftTime, _rewardName, _rewardAmount, _pickUpDesc;
    [Stored] Image _rewardIcon;
    [Stored] Button _checkBtn, _pickUpBtn;

    /// <summary>Takes the place of the reward in a mail that has none.</summary>
    [Stored] SceneObject _letterIcon;

    MailInfo _mailInfo = null!;
    MailContentPanel _contentPanel = null!;
    Action? _onGetClick;

    SetCfg Cfg => Helper.getCfg<SetCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _checkBtn.Clicked.Add(OnCheckClick);
        _pickUpBtn.Clicked.Add(OnPickUpClick);
    }

    /// <param name="onGetClick">Runs after the player has seen all rewards of a collected mail.</param>
    public MailItem Initialize(Action onGetClick, MailContentPanel contentPanel)
    {
        _onGetClick = onGetClick;
        _contentPanel = contentPanel;
        return this;
    }

    public void Display(MailInfo mail)
    {
        _mailInfo = mail;
        _mailTitle.Text = mail.Title;
        _reciveTime.Text = FormattableString.Invariant($"[{TimerManager.GetDateTime(mail.CreateTime):yyyy-MM-dd HH:mm}]");

        var rewards = Mail.RewardsOf(mail);
        DisplayReward(rewards switch
        {
            [] => null,
            [var only] => RewardDisplay.Of(only),
            _ => new RewardDisplay(Cfg.MultiRwd.Name, Cfg.MultiRwd.Icon, Amount: 1),
        });

        bool isWaiting = !mail.Geted && rewards.Length > 0;
        // A mail with a reward doesn't expire before that has been collected.
        int age = Math.Max(0, Gate.ServerTime - mail.CreateTime) / SecondsPerDay;
        _leftTime.Text = isWaiting ? "" : string.Format(Cfg.LeftTimeFmt, Math.Max(0, Cfg.RemainDays - age));
        _pickUpBtn.Object.IsActive = rewards.Length > 0;
        _pickUpBtn.Interactable = isWaiting;
        _pickUpDesc.Text = Cfg.MailPickUpDescs[isWaiting ? 0 : 1];
    }

    public void OnCheckClick() => _contentPanel.Display(_mailInfo);

    public async void OnPickUpClick()
    {
        // The row may be reused for another mail while the boxes are open.
        var mail = _mailInfo;
        if (!Player.Current.Mail.PickUpMailReward(mail)) return;
        Display(mail);
        foreach (var reward in Mail.RewardsOf(mail))
        {
            await SimpleMsgBox.Instance.DisplayReward(reward.Type, RewardDisplay.Of(reward), isGift: true).While(this);
            await AwaiterHelper.Yield;
            if (IsDestroyed || Gate.IsLeaving) return;
        }
        _onGetClick?.Invoke();
    }

    void DisplayReward(RewardDisplay? reward)
    {
        _letterIcon.IsActive = reward is null;
        _rewardIcon.Object.IsActive = reward is not null;
        _rewardIcon.Sprite = reward?.Icon.LoadSprite(AssetRoot);
        _rewardName.Text = reward?.Name ?? "";
        _rewardAmount.Text = reward?.AmountText ?? "";
    }
}
