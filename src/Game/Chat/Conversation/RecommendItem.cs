using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>A former member of a deleted room, with a button that asks them to be friends.</summary>
public sealed partial class RecommendItem : Widget
{
    [Stored] PlayerHead _headIcon;
    [Stored] Button _addBtn;
    [Stored] SceneObject _sentHint;

    long _playerId;

    public void Refresh(long playerId)
    {
        _playerId = playerId;
        ShowSent(false);
        _headIcon.Display(playerId);
    }

    protected override void OnCreate() => _addBtn.Clicked.Add(OnAddClick);

    async void OnAddClick()
    {
        long playerId = _playerId;
        var reply = await Player.Current.Phone.RequestAddContactAsync(playerId).While(this);
        if (reply.Result != AddContactR.Success) FlyTip.Refuse(FindFriend.TextOf(reply.Result, ChatManager.Current.StrCfgs));
        else if (playerId == _playerId) ShowSent(true);
    }

    void ShowSent(bool isSent) => (_addBtn.Object.IsActive, _sentHint.IsActive) = (!isSent, isSent);
}
