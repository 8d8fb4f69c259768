namespace Kelvarin.Game;

/// <summary>Presents the card that an evolution brought.</summary>
public sealed partial class GainCardPanel : BreedOverlay
{
    [Stored] Label _title, _hinText;
    [Stored] Transform _cardParent;
    [Stored] RectTransform _hintRect;
    [Stored] Button _confirmBtn;
    [Stored, Sound] string _sound = "";

    DragonCardItem _cardItem = null!;

    protected override void OnWake()
    {
        _cardItem = this.Instantiate<DragonCardItem>(_cardParent.Object);
        _confirmBtn.Clicked.Add(Hide);
        _confirmBtn.Clicked.Add(BreedManager.Instance.Cheer);
    }

    public void DisplayByEvolve(int skinId)
    {
        Show();
        _title.Text = BreedManager.Instance.BreedCfg.EvolveTitle;
        _hinText.Text = BreedManager.Instance.BreedCfg.EvolveHint;
        _hintRect.Object.IsActive = _hinText.Text != "";
        _cardItem.Display(skinId);
        AudioManager.Play(AudioChannelType.Foreground, _sound);
    }
}
