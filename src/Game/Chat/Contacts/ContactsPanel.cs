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

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning && Phone.ChangesContacts(iUnPackable)) ShowRows();
    }

    protected override void OnCreate()
    {
        _rows = this.CreatePool<ContactsItem>(row => row.Initialize(this));
        FindFriendBt.Clicked.Add(() => FindFriend.DisplayFind());
        FindGroupBt.Clicked.Add(() => FindGroup.Show());
    }

    protected override void OnEnable()
    {
        var manager = ChatManager.Current;
        manager.TitleArea.SetTitle(manager.StrCfgs.MailList);
        Scroll.VerticalNormalizedPosition = 1;
        ShowRows();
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
        // The friend may have deleted the player while the question was open.
        if (!(await Player.Current.Phone.GetContactInfosAsync()).Contains(playerId)) return;
        if (_rows.Used.FirstOrDefault(row => row.PlayerId == playerId) is { } deleted)
        {
            _rows.Free(deleted);
            ShowCount();
        }
        var reply = await Player.Current.Phone.DeleteContactAsync(playerId);
        if (reply.Result == DeleteContactR.NotExists) _ = SimpleMsgBox.Instance.DisplayCaution(notExists);
    }

    async void ShowRows()
    {
        var contacts = await Player.Current.Phone.GetContactInfosAsync().While(this.BeginRefresh());
        _rows.Match(contacts, row => row.PlayerId, id => _rows.Alloc(Scroll.Content!.Object).Display(ContactsItemType.Friend, id));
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
