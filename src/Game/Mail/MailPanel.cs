using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>The settings app's list of system mails. It loads the next page when the list's end comes near.</summary>
public partial class MailPanel : Frame, INotifierEventListener
{
    /// <summary>How many kinds of rewards fit into one line.</summary>
    const int ListedKinds = 2;

    [Stored] ListView _loopList;
    [Stored] Button _deletAll, _pickUpAll;
    [Stored] SceneObject _emptyHint;
    [Stored] MailContentPanel _contentPanel;

    bool _stillHasMail, _isLoading;

    public NotifierEventType AttentionEvents => NotifierEventType.NewMailReceive;

    static Mail Mail => Player.Current.Mail;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _deletAll.Clicked.Add(OnDeleteAllClick);
        _pickUpAll.Clicked.Add(OnPickUpAllClick);
        _loopList.Begin(0, OnGetItemByIndex);
        _loopList.EndNear.Add(LoadMore);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _stillHasMail = true;
        Mail.NoticeMailHasRead();
    }

    /// <summary>Opens the panel and loads the list afresh.</summary>
    public override async void Show()
    {
        _loopList.SetCount(0);
        _emptyHint.IsActive = false;
        base.Show();
        SetManager.Instance?.SetTitle(Texts.SetMailTitle);
        await LoadPage(offset: 0);
    }

    public async void OnPickUpAllClick()
    {
        _isLoading = true;
        var rewards = await Mail.PickUpAllMailReward().While(this);
        _isLoading = _stillHasMail = false;
        // What arrived meanwhile is in the list now.
        if (Mail.HasUnreadMail) Mail.NoticeMailHasRead();
        RefreshList(resetPosition: false);
        FlyTip.Show(rewards.Count > 0 ? $"领到了{Summarize(rewards)}" : "没有等着领的奖励", sound: "");
    }

    /// <summary>Adds up what is of the same kind: "金币×1950、钻石×50等5种奖励".</summary>
    static string Summarize(List<CompoundRewardWrapper> rewards)
    {
        var kinds = rewards.GroupBy(reward => (reward.Type, Id: reward.Args?.FirstOrDefault() ?? 0)).OrderBy(kind => kind.Key)
            .Select(kind => RewardDisplay.Of(kind.Key.Type, kind.Sum(reward => reward.Amount), kind.Key.Id)).ToList();
        string listed = string.Join("、", kinds.Take(ListedKinds).Select(kind => kind.Name + kind.AmountText));
        return kinds.Count > ListedKinds ? $"{listed}等{kinds.Count}种奖励" : listed;
    }

    public async void OnDeleteAllClick()
    {
        var answer = await SimpleMsgBox.Instance.DisplayTitleHint(Texts.BatchDeleteBoxTitle, Texts.BatchDeleteBoxDesc).While(this);
        if (answer != MessageBoxButton.Ok || Player.Instance is null) return;
        Mail.DeleteMailInBatches();
        RefreshList(resetPosition: true);
    }

    /// <summary>A mail has been collected.</summary>
    public void OnGetClick() => RefreshButtons();

    /// <summary>A mail has arrived. It can be collected with the others before the list shows it.</summary>
    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && Player.Instance is not null) RefreshButtons();
    }

    /// <summary>Returns <c>null</c> past the model's end, which moves when mails expire at midnight.</summary>
    public ListItem? OnGetItemByIndex(ListView list, int index)
    {
        if (Player.Instance?.Mail.GetMailInfoByIndex(index) is not { } mail || list.NewItem() is not { } item) return null;
        var row = item.Get<MailItem>()!;
        if (!item.IsInitialized) row.Initialize(OnGetClick, _contentPanel);
        item.IsInitialized = true;
        row.Display(mail);
        return item;
    }

    async void LoadMore()
    {
        if (_stillHasMail && !_isLoading && Player.Instance is not null) await LoadPage(Mail.MailInfoCount);
    }

    async CoroutineTask LoadPage(int offset)
    {
        _isLoading = true;
        _stillHasMail = await Mail.RefreshMailAsync(offset).While(this);
        _isLoading = false;
        RefreshList(resetPosition: offset == 0);
    }

    void RefreshList(bool resetPosition)
    {
        _loopList.SetCount(Mail.MailInfoCount, resetPosition);
        _loopList.Refresh();
        _emptyHint.IsActive = Mail.MailInfoCount == 0 && !_stillHasMail;
        RefreshButtons();
    }

    void RefreshButtons()
    {
        _deletAll.Interactable = Mail.IsAnyRewardGeted();
        _pickUpAll.Interactable = _stillHasMail || Mail.HasUnreadMail || Mail.IsAnyRewardNotGeted();
    }
}
