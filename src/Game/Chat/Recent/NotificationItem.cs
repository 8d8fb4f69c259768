using System.Globalization;
using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A friend request or a room invitation, with the buttons that answer it.</summary>
public sealed partial class NotificationItem : Component, INotifierEventListener
{
    const string GuideFocus = "GuideAgree";

    [Stored] PlayerHead _head;
    [Stored] Label _des, _date, _time;
    [Stored] SceneObject _buttonRow;
    [Stored] Button[] _buttons = [];

    GuideFoucsAble? _focusAble;
    Func<int, long, string>? _getRoomDescribe;
    long _playerId;
    int _roomId;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate | NotifierEventType.RoomInfoUpdate;

    /// <param name="time">Server seconds.</param>
    public void ShowTime(int time)
    {
        var local = TimerManager.GetDateTime(time);
        _date.Text = local.ToString("M月d日", CultureInfo.InvariantCulture);
        _time.Text = local.ToString("HH:mm", CultureInfo.InvariantCulture);
    }

    /// <param name="showGuide">Lets a guide point at the first button.</param>
    public void DisplayPlayer(long playerId, string des, List<(string Label, Action Action)> callback, bool showGuide)
    {
        (_playerId, _roomId, _getRoomDescribe) = (playerId, 0, null);
        _des.Text = des;
        _head.Display(playerId);
        ShowButtons(callback);
        if (!showGuide) return;
        _focusAble = _buttons[0].Object.Require<GuideFoucsAble>();
        _focusAble.SetName(GuideFocus);
        GuideManager.RegisterFocus(_focusAble);
    }

    /// <param name="getDes">Makes the text from the room's and the friend's id; called again when their names become known.</param>
    public void DisplayRoom(int roomId, long friendId, Func<int, long, string> getDes, List<(string Label, Action Action)> callback)
    {
        (_playerId, _roomId, _getRoomDescribe) = (friendId, roomId, getDes);
        _head.DisplayRoom(roomId);
        DescribeRoom();
        ShowButtons(callback);
    }

    /// <summary>Replaces the text for good, and hides the buttons.</summary>
    public void ReSet(string des)
    {
        (_des.Text, _getRoomDescribe) = (des, null);
        ShowButtons([]);
    }

    public void DispatchEvent(NotifierEvent e)
    {
        bool isShown = (e as PlayerInfoUpdateEvent)?.PlayerId == _playerId || (e as RoomInfoUpdateEvent)?.RoomId == _roomId;
        if (isShown) DescribeRoom();
    }

    protected override void OnDisable() => _focusAble?.SetName("");

    void DescribeRoom()
    {
        if (_getRoomDescribe is { } describe) _des.Text = describe(_roomId, _playerId);
    }

    void ShowButtons(List<(string Label, Action Action)> choices)
    {
        _buttonRow.IsActive = choices.Count > 0;
        foreach (var (index, button) in _buttons.Index())
        {
            button.Object.IsActive = index < choices.Count;
            button.Clicked.Clear();
            if (index >= choices.Count) continue;
            var (label, action) = choices[index];
            button.SetText(label);
            button.Clicked.Add(() =>
            {
                ShowButtons([]);
                action();
            });
        }
    }
}
