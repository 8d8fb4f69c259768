namespace Kelvarin.Game;

/// <summary>The large face of a card that is being pressed, with its first lasting state.</summary>
public sealed partial class ViewCardPanel : AssetNodeWidget
{
    [Stored] SceneObject _buffArea;
    [Stored] Image _buffIcon;
    [Stored] Label _buffDesc;
    [Stored] ExhibitCardRenderer _exhibitCard;

    public void Display(FieldCardRenderer fieldCard)
    {
        Show(fieldCard.SkinId, fieldCard);
        if (fieldCard.Buffs is not [var buff, ..]) return;
        _buffArea.IsActive = true;
        _buffIcon.Sprite = buff.Icon.LoadSprite(AssetRoot);
        _buffDesc.Text = buff.Describe;
    }

    public void Display(HandCardRenderer handCard) => Show(handCard.SkinId, handCard);

    public void Hide() => Object.IsActive = false;

    void Show(int skinId, ICardModifiableValueSource values)
    {
        Object.IsActive = true;
        _exhibitCard.Display(skinId, values, true);
        _buffArea.IsActive = false;
    }
}
