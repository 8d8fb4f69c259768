namespace Kelvarin.Game;

/// <summary>Presents the card that a dragon gives for its friendship: the plain picture turns into the full card.</summary>
public sealed partial class BreakAnimPanel : BreedOverlay
{
    [Stored] Image _initialCard;
    [Stored] Label _initialName, _title, _desc;
    [Stored] Transform _cardParent;
    [Stored] Button _confirmBtn;

    DragonCardItem _dragonCard = null!;

    protected override void OnWake()
    {
        var window = BreedManager.Instance;
        _title.Text = window.StringCfgs.BreakAnimPanelTitle;
        _desc.Text = window.StringCfgs.BreakAnimPanelDesc;
        _confirmBtn.Clicked.Add(Hide);
        _confirmBtn.Clicked.Add(window.Cheer);
        _dragonCard = this.Instantiate<DragonCardItem>(_cardParent.Object);
        AudioManager.Play(AudioChannelType.Foreground, window.BreedCfg.BreakAnimAudio);
    }

    public void Display(GetMailableCardEvent mailableCardEvent)
    {
        Show();
        int skinId = Helper.getCfg<MailableCardCfgs>(AssetRoot).Mailables[mailableCardEvent.MailableCfgId].CfgId;
        var skin = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId];
        _initialCard.Sprite = skin.Icon.LoadSprite(AssetRoot);
        _initialName.Text = skin.Name;
        _dragonCard.Display(skinId);
    }
}
