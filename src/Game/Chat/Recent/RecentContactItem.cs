using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A room, a friend or a story character in <see cref="RecentContact"/>. A tap opens the conversation.</summary>
public sealed partial class RecentContactItem : Button, IFocusAble
{
    [Stored] PlayerHead _head;
    [Stored] Label _roomTimer, _lastMsg, _lastMsgTime;
    [Stored] SceneObject _redIcon, _timerObj;

    RecentContactType _type;

    /// <summary>The server's time at which the room expires; 0 while it isn't known, and for a friend.</summary>
    int _missTime;

    /// <summary>"Npc3" for the character with the id 3; a guide may give the fixed entries another name.</summary>
    public string FocusName { get; set; } = "";

    /// <summary>The id of the room, player or character.</summary>
    public long TargetId { get; private set; }

    static ChatManager Manager => ChatManager.Current;

    bool IsRoom => _type == RecentContactType.Room;

    public void Display(long id, string lastMsg, long time, RecentContactType type)
    {
        (TargetId, _type) = (id, type);
        FocusName = type == RecentContactType.Npc ? $"Npc{id}" : "";
        GuideManager.RegisterFocus(this);
        // A talk that has begun has no last message: its lines aren't stored.
        if (type == RecentContactType.Npc && lastMsg == "") lastMsg = StatusOf(id);
        _lastMsg.SetOneLine(ChatText.Preview(lastMsg, ChatManager.Current.EmojiCfgs.Length));
        _lastMsgTime.Text = lastMsg == "" ? "" : Manager.GetTime(time);
        if (IsRoom) _head.DisplayRoom((int)id);
        else _head.Display(id);
    }

    static string StatusOf(long npcId)
    {
        var texts = Manager.ChatCfg.Str;
        string format = Player.Current.Chat.IsOnline(npcId) ? texts.LoginMessage : texts.OfflieMessage;
        return string.Format(format, Manager.NpcCfg[(int)npcId]?.Name);
    }

    public void SetNotice(bool set) => _redIcon.IsActive = set;

    public void RefreshRoomTimer()
    {
        _timerObj.IsActive = _missTime != 0;
        if (_timerObj.IsActive) _roomTimer.Text = RoomLifeText.Short(_missTime - Gate.ServerTime);
    }

    protected override void OnCreate()
    {
        Clicked.Add(Open);
        _head.Drawn.Add(() =>
        {
            _missTime = IsRoom ? DynamicCaches.GetRoomCache((int)TargetId).LifeTime : 0;
            RefreshRoomTimer();
        });
    }

    void Open()
    {
        switch (_type, TargetId)
        {
            case (RecentContactType.Room, _):
                Manager.RoomChatPanel.Display((int)TargetId);
                break;
            case (RecentContactType.Player, _):
                Manager.FriendChatPanel.Display(TargetId);
                break;
            case (_, (int)SpecialNpcIdEnum.IllustratedStrategy):
                Manager.IllustratedStrategy.Show();
                break;
            case (_, (int)SpecialNpcIdEnum.SystemNotice):
                SetNotice(false);
                Manager.Notification.Show();
                break;
            case (_, >= (int)SpecialNpcIdEnum.End):
                Manager.ChatNpcPanel.Display((int)TargetId);
                break;
        }
    }
}
