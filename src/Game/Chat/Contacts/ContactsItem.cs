using NetMsg.Phone;

namespace Kelvarin.Game;

public enum ContactsItemType { Npc, Friend }

/// <summary>A friend in the contact list. Selecting the row reveals the buttons to write to them and to delete them.</summary>
public sealed partial class ContactsItem : SelectableRadioItem
{
    [Stored] PlayerHead _head;
    [Stored] Label _idText;
    [Stored] Button _sendBtn, _deleteBtn;

    FreeUsedList<ContactsItem> _pool = null!;
    ContactsItemType _type;
    long _playerId;

    static ChatManager Manager => ChatManager.Current;

    public void Initialize(FreeUsedList<ContactsItem> pool)
    {
        _pool = pool;
        _sendBtn.Clicked.Add(OnSendClick);
        _deleteBtn.Clicked.Add(OnDeleteClick);
    }

    public void Display(ContactsItemType kind, long playerId)
    {
        (_type, _playerId) = (kind, playerId);
        _idText.Text = $"ID {playerId}";
        _head.Display(playerId);
        ShowButton(false);
    }

    public void ShowButton(bool show) => _sendBtn.Object.IsActive = _deleteBtn.Object.IsActive = show;

    public override void OnSelected() => ShowButton(true);
    public override void OnUnSelected() => ShowButton(false);

    public override void OnPointerClick(PointerEvent e)
    {
        if (Group?.LastSelected != this && _sendBtn.Object.IsActive) ShowButton(false);
        else base.OnPointerClick(e);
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
