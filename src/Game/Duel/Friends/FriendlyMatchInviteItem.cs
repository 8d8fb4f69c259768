namespace Kelvarin.Game;

public enum FriendState { Busy, Idle, Offline }

/// <summary>A contact who can be invited to a friend match.</summary>
public sealed partial class FriendlyMatchInviteItem : Widget, INotifierEventListener
{
    [Stored] Image _head;
    [Stored] Label _name, _state;
    [Stored] Image _stateDot;
    [Stored] Button _inviteBtn;
    [Stored] Color _idleColor, _busyColor, _offlineColor;

    FriendlyMatchPanel _panel = null!;
    long _contact;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    static StringCfg Texts => DuelManager.Current.StrCfg;

    public void Initialize(FriendlyMatchPanel panel)
    {
        _panel = panel;
        _inviteBtn.Clicked.Add(OnInviteClick);
    }

    public void Display(long contact)
    {
        _contact = contact;
        RefreshPlayerInfo();
    }

    public void RefreshPlayerInfo()
    {
        var player = DynamicCaches.GetPlayerCache(_contact);
        _head.Sprite = HeadSprites.Head(player.Head, AssetRoot);
        _name.Text = player.Name;
        var state = !player.Online ? FriendState.Offline : player.Idle ? FriendState.Idle : FriendState.Busy;
        (_state.Text, _stateDot.Color) = state switch
        {
            FriendState.Offline => (Texts.FrdStateOffline, _offlineColor),
            FriendState.Idle => (Texts.FrdStateIdle, _idleColor),
            _ => (Texts.FrdStateBusy, _busyColor),
        };
        _inviteBtn.Interactable = state == FriendState.Idle;
    }

    public void OnInviteClick() => _panel.OnInviteFriendMatch(_contact);

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && e is PlayerInfoUpdateEvent update && update.PlayerId == _contact) RefreshPlayerInfo();
    }
}
