using NetMsg.Phone;

namespace Kelvarin.Game;

public enum ContactsItemType { Npc, Friend }

/// <summary>A friend in the contact list. Selecting the row reveals the buttons to write to them and to delete them.</summary>
public sealed partial class ContactsItem : SelectableRadioItem, INotifierEventListener
{
    [Stored] Image _head, _frame;
    [Stored] Label _name, _idText;
    [Stored] Button _sendBtn, _deleteBtn;

    FreeUsedList<ContactsItem> _pool = null!;
    ContactsItemType _type;
    long _playerId;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    static ChatManager Manager => ChatManager.Current;

    public void Initialize(FreeUsedList<ContactsItem> pool)
    {
        _pool = pool;
        _sendBtn.Clicked.Add(OnSendClick);
        _deleteBtn.Clicked.Add(OnDeleteClick);
    }

    public void Display(ContactsItemType kind, long playerId, int head, string name, int frameId)
    {
        (_type, _playerId) = (kind, playerId);
        _idText.Text = $"ID {playerId}";
        RefreshBaseInfo(head, name, frameId);
        ShowButton(false);
    }

    public void RefreshBaseInfo(int head, string name, int frameId) =>
        (_head.Sprite, _frame.Sprite, _name.Text) = (Manager.GetHeadSprite(head), Manager.GetFrameSprite(frameId), name);

    public void ShowButton(bool show) => _sendBtn.Object.IsActive = _deleteBtn.Object.IsActive = show;

    public override void OnSelected() => ShowButton(true);
    public override void OnUnSelected() => ShowButton(false);

    public override void OnPointerDown(PointerEvent e)
    {
        if (Group?.LastSelected != this && _sendBtn.Object.IsActive) ShowButton(false);
        else base.OnPointerDown(e);
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (!IsRunning || e is not PlayerInfoUpdateEvent update || update.PlayerId != _playerId) return;
        var friend = DynamicCaches.GetPlayerCache(_playerId);
        RefreshBaseInfo(friend.Head, friend.Name, friend.Frame);
    }

    void OnSendClick()
    {
        ShowButton(false);
        if (_type == ContactsItemType.Friend) Manager.FriendChatPanel.Display(_playerId);
    }

    void OnDeleteClick()
    {
        // The list may be rebuilt under the box, and this row show somebody else by the time it is answered.
        long playerId = _playerId;
        SimpleMsgBox.Instance.DisplayCancel(Manager.StrCfgs.DeleteFrien, () => Delete(playerId));
    }

    async void Delete(long playerId)
    {
        string notExists = Manager.StrCfgs.NotExists;
        if (_pool.Used.FirstOrDefault(row => row._playerId == playerId) is { } deleted) _pool.Free(deleted);
        var reply = await Player.Current.Phone.DeleteContactAsync(playerId);
        if (reply.Result == DeleteContactR.NotExists) _ = SimpleMsgBox.Instance.DisplayCaution(notExists);
    }
}
