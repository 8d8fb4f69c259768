namespace Kelvarin.Game;

/// <summary>A contact, with a dot that glows while they can be reached.</summary>
public sealed partial class ContactsPanelItem : PhoneListItem
{
    [Stored] public PlayerHead HeadIcon;
    [Stored] public Image StatusIcon;
    [Stored] public Label StatusText, PhoneText;
    [Stored] public Button CallBtn;
    [Stored] Color _freeColor = Color.White, _awayColor = Color.White;

    protected override Button CallButton => CallBtn;

    public void Display(long playerId) => Display(playerId, HeadIcon, PhoneText);

    protected override void OnCreate()
    {
        base.OnCreate();
        HeadIcon.Drawn.Add(ShowState);
    }

    void ShowState()
    {
        var player = DynamicCaches.GetPlayerCache(PlayerId);
        StatusIcon.Color = player is { Online: true, Idle: true } ? _freeColor : _awayColor;
        StatusText.Text = player.Online ? Manager.PhoneCfg.OnLine : Manager.PhoneCfg.OffLine;
        StatusText.Color = player.Online ? Color.White : _awayColor;
    }
}
