namespace Kelvarin.Game;

public enum FriendState { Busy, Idle, Offline }

/// <summary>A contact who can be invited to a friend match.</summary>
public sealed partial class FriendlyMatchInviteItem : Widget
{
    [Stored] PlayerHead _head;
    [Stored] Label _state;
    [Stored] Image _stateDot;
    [Stored] Button _inviteBtn;
    [Stored] Color _idleColor, _busyColor, _offlineColor;

    FriendlyMatchPanel _panel = null!;

    public long Contact { get; private set; }

    static StringCfg Texts => DuelManager.Current.StrCfg;

    public void Initialize(FriendlyMatchPanel panel)
    {
        _panel = panel;
        _inviteBtn.Clicked.Add(OnInviteClick);
        _head.Drawn.Add(ShowState);
    }

    public void Display(long contact)
    {
        Contact = contact;
        RefreshPlayerInfo();
    }

    public void RefreshPlayerInfo() => _head.Display(Contact);

    public void OnInviteClick() => _panel.OnInviteFriendMatch(Contact);

    void ShowState()
    {
        var player = DynamicCaches.GetPlayerCache(Contact);
        var state = !player.Online ? FriendState.Offline : player.Idle ? FriendState.Idle : FriendState.Busy;
        (_state.Text, _stateDot.Color) = state switch
        {
            FriendState.Offline => (Texts.FrdStateOffline, _offlineColor),
            FriendState.Idle => (Texts.FrdStateIdle, _idleColor),
            _ => (Texts.FrdStateBusy, _busyColor),
        };
        _inviteBtn.Interactable = state == FriendState.Idle;
    }
}
