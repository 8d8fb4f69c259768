using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>A former member of a deleted room, with a button that asks them to be friends.</summary>
public sealed partial class RecommendItem : Widget, INotifierEventListener
{
    [Stored] Image _headIcon;
    [Stored] Label _nameTxt;
    [Stored] Button _addBtn;
    [Stored] SceneObject _sentHint;

    long _playerId;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    public void Refresh(long playerId)
    {
        _playerId = playerId;
        ShowSent(false);
        RefreshPlayer();
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId) RefreshPlayer();
    }

    protected override void OnCreate() => _addBtn.Clicked.Add(OnAddClick);

    void RefreshPlayer()
    {
        var player = DynamicCaches.GetPlayerCache(_playerId);
        _headIcon.Sprite = ChatManager.Current.GetHeadSprite(player.Head);
        _nameTxt.Text = player.Name;
    }

    async void OnAddClick()
    {
        long playerId = _playerId;
        var reply = await Player.Current.Phone.RequestAddContactAsync(playerId).While(this);
        if (reply.Result != AddContactR.Success) FlyTip.Refuse(FindFriend.TextOf(reply.Result, ChatManager.Current.StrCfgs));
        else if (playerId == _playerId) ShowSent(true);
    }

    void ShowSent(bool isSent) => (_addBtn.Object.IsActive, _sentHint.IsActive) = (!isSent, isSent);
}
