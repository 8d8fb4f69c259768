namespace Kelvarin.Game;

public enum ContactsItemType { Npc, Friend }

/// <summary>A friend in the contact list. Selecting the row reveals the buttons to write to them and to delete them.</summary>
public sealed partial class ContactsItem : SelectableRadioItem
{
    [Stored] PlayerHead _head;
    [Stored] Label _idText;
    [Stored] Button _sendBtn, _deleteBtn;

    ContactsPanel _panel = null!;
    ContactsItemType _type;

    static ChatManager Manager => ChatManager.Current;

    public long PlayerId { get; private set; }

    public void Initialize(ContactsPanel panel)
    {
        _panel = panel;
        _sendBtn.Clicked.Add(OnSendClick);
        _deleteBtn.Clicked.Add(OnDeleteClick);
    }

    public void Display(ContactsItemType kind, long playerId)
    {
        (_type, PlayerId) = (kind, playerId);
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
        if (_type == ContactsItemType.Friend) Manager.FriendChatPanel.Display(PlayerId);
    }

    void OnDeleteClick()
    {
        // The list may be rebuilt under the box, and this row show somebody else by the time it is answered.
        long playerId = PlayerId;
        // The box covers the row.
        string question = $"{DynamicCaches.GetPlayerCache(playerId).Name}\n{Manager.StrCfgs.DeleteFrien}";
        SimpleMsgBox.Instance.DisplayCancel(question, () => _panel.Delete(playerId));
    }
}
