namespace Kelvarin.Game;

/// <summary>The settings app's list of system mails. It loads the next page when the player scrolls to its end.</summary>
public partial class MailPanel : Frame
{
    [Stored] ListView _loopList;
    [Stored] Button _deletAll, _pickUpAll;
    [Stored] SceneObject _emptyHint;
    [Stored] MailContentPanel _contentPanel;

    bool _stillHasMail, _isLoading;

    static Mail Mail => Player.Current.Mail;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _deletAll.Clicked.Add(OnDeleteAllClick);
        _pickUpAll.Clicked.Add(OnPickUpAllClick);
        _loopList.Begin(0, OnGetItemByIndex);
        _loopList.DragEnded.Add(OnEndDrag);
        _loopList.Object.Require<EventTrigger>().On(PointerEventKind.Wheel).Add(_ => OnEndDrag());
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

    /// <summary>Loads the next page if the last loaded mail is in view.</summary>
    public async void OnEndDrag()
    {
        if (!_stillHasMail || _isLoading || Player.Instance is null) return;
        if (_loopList.ShownItem(Mail.MailInfoCount - 1) is not null) await LoadPage(Mail.MailInfoCount);
    }

    public async void OnPickUpAllClick()
    {
        _pickUpAll.Interactable = false;
        await Mail.PickUpAllMailReward().While(this);
        _stillHasMail = false;
        RefreshList(resetPosition: false);
    }

    public async void OnDeleteAllClick()
    {
        var answer = await SimpleMsgBox.Instance.DisplayTitleHint(Texts.BatchDeleteBoxTitle, Texts.BatchDeleteBoxDesc).While(this);
        if (answer != MessageBoxButton.Ok || Player.Instance is null) return;
        Mail.DeleteMailInBatches();
        RefreshList(resetPosition: true);
        // What is left may be too short to scroll, while older mails still wait on the server.
        if (_stillHasMail) await LoadPage(Mail.MailInfoCount);
    }

    /// <summary>A mail has been collected, so there is something to delete.</summary>
    public void OnGetClick() => _deletAll.Interactable = true;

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
        _deletAll.Interactable = Mail.IsAnyRewardGeted();
    }
}
