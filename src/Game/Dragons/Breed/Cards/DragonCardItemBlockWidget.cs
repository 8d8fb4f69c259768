namespace Kelvarin.Game;

/// <summary>A cover over a dragon's card that tells how it is gained. A tap on the card shows and hides it.</summary>
public sealed partial class DragonCardItemBlockWidget : AssetNodeWidget
{
    [Stored] Transform _block;
    [Stored] Label _cardName, _gainDesc, _extraDesc;
    [Stored] Button _previewBtn;

    DragonCfg.Card? _card;

    protected override void OnCreate()
    {
        _block.Get<Toggle>()!.ValueChanged.Add(ShowBlock);
        _previewBtn.Clicked.Add(() => BreedManager.Instance.PropertyPanel.ViewCardPanel.DisplayEntityView(_card!.SkinId));
    }

    public void Refresh(DragonCfg.Card card)
    {
        _card = card;
        _cardName.Text = Helper.getCfg<CardSkinCfgs>(AssetRoot)[card.SkinId].Name;
        _gainDesc.Text = card.GainDesc;
        _extraDesc.Text = card.ExtraDesc;
        _block.Get<Toggle>()!.SetWithoutNotify(false);
        ShowBlock(false);
    }

    void ShowBlock(bool isOn)
    {
        _block.Get<CanvasGroup>()!.Alpha = isOn ? 1 : 0;
        // An invisible button would swallow the tap that is meant for the card.
        _previewBtn.Object.IsActive = isOn;
    }
}
