namespace Kelvarin.Game;

/// <summary>A contact, with a dot that glows while they can be reached.</summary>
public sealed partial class ContactsPanelItem : PhoneListItem
{
    [Stored] public Image StatusIcon, HeadIcon, FrameIcon;
    [Stored] public Label StatusText, NameText, PhoneText;
    [Stored] public Button CallBtn;
    [Stored] Color _freeColor = Color.White, _awayColor = Color.White;

    protected override Button CallButton => CallBtn;

    public void Display(long playerId)
    {
        Display(playerId, HeadIcon, FrameIcon, NameText, PhoneText);
        var player = DynamicCaches.GetPlayerCache(playerId);
        StatusIcon.Color = player is { Online: true, Idle: true } ? _freeColor : _awayColor;
        StatusText.Text = player.Online ? Manager.PhoneCfg.OnLine : Manager.PhoneCfg.OffLine;
        StatusText.Color = player.Online ? Color.White : _awayColor;
    }

    protected override void Redisplay() => Display(PlayerId);
}
