using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>The chat app's tab with the player's friends, and the way to both finders.</summary>
public sealed partial class ContactsPanel : RadioGroup, IMessageListener
{
    [Stored] public ScrollView Scroll;
    [Stored] public Button FindFriendBt, FindGroupBt;
    [Stored] SceneObject _emptyHint;

    FreeUsedList<ContactsItem> _rows = null!;

    public FindFriend FindFriend => field ??= this.Instantiate<FindFriend>(ChatManager.Current.ScreenParent);
    public FindGroup FindGroup => field ??= this.Instantiate<FindGroup>(ChatManager.Current.ScreenParent);

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    /// <summary>Somebody has accepted the player's request, or deleted the player.</summary>
    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (!IsRunning) return;
        if (iUnPackable is NoticeBeDeleteP deletion) RemoveRow(deletion.PlayerId);
        else if (iUnPackable is NoticeRepAddP { Accept: true } answer && FindRow(answer.TargetId) is null)
        {
            AddRow(answer.TargetId);
            ShowCount();
        }
    }

    protected override void OnCreate()
    {
        _rows = this.CreatePool<ContactsItem>(row => row.Initialize(this));
        FindFriendBt.Clicked.Add(() => FindFriend.DisplayFind());
        FindGroupBt.Clicked.Add(() => FindGroup.Show());
    }

    protected override async void OnEnable()
    {
        var manager = ChatManager.Current;
        manager.TitleArea.SetTitle(manager.StrCfgs.MailList);
        var refresh = this.BeginRefresh();
        var contacts = await Player.Current.Phone.GetContactInfosAsync().While(refresh);
        // One may have been added while the list was loading.
        _rows.Recycle();
        foreach (long id in contacts) AddRow(id);
        ShowCount();
        Scroll.Content!.ForceLayout();
        Scroll.VerticalNormalizedPosition = 1;
    }

    protected override void OnDisable()
    {
        this.BeginRefresh();
        ChatManager.Instance?.TitleArea.HideAllWidgets();
        LastSelected = null;
        _rows.Recycle();
    }

    /// <summary>Deletes a friend, whose row doesn't wait for the server.</summary>
    public async void Delete(long playerId)
    {
        string notExists = ChatManager.Current.StrCfgs.NotExists;
        RemoveRow(playerId);
        var reply = await Player.Current.Phone.DeleteContactAsync(playerId);
        if (reply.Result == DeleteContactR.NotExists) _ = SimpleMsgBox.Instance.DisplayCaution(notExists);
    }

    ContactsItem? FindRow(long playerId) => _rows.Used.FirstOrDefault(row => row.PlayerId == playerId);

    void AddRow(long playerId) => _rows.Alloc(Scroll.Content!.Object).Display(ContactsItemType.Friend, playerId);

    void RemoveRow(long playerId)
    {
        if (FindRow(playerId) is not { } row) return;
        _rows.Free(row);
        ShowCount();
    }

    void ShowCount()
    {
        var manager = ChatManager.Current;
        int count = _rows.Used.Count;
        manager.TitleArea.ShowWidget(TitleWidget.Friend, string.Format(manager.StrCfgs.Fraction, count, Chat.Limits.ContactsNum));
        _emptyHint.IsActive = count == 0;
    }
}
