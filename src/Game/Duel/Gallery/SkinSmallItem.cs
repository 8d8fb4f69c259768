namespace Kelvarin.Game;

/// <summary>One skin slot of the album's selected card. A tap puts the skin on, if the card is owned.</summary>
public sealed partial class SkinSmallItem : Button, IAssetNode
{
    /// <summary>The padlock of a skin that the player doesn't have.</summary>
    [Stored] Image _noSkinSlot;
    [Stored] Image _skinImg;

    /// <summary>Marks the skin that the card wears.</summary>
    [Stored] SceneObject _selectedObj;

    GalleryPanel _gallery = null!;
    int _cardId, _skinId;

    public IAssetRoot AssetRoot => _gallery.AssetRoot;

    public void Initialize(GalleryPanel gallery)
    {
        _gallery = gallery;
        Clicked.Add(OnItemClick);
        DisplayLock(canBeWon: false);
    }

    public void Display(int cardId, int skinId, bool isWorn)
    {
        (_cardId, _skinId) = (cardId, skinId);
        Object.Name = $"Skin{skinId}";
        _skinImg.Sprite = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId].Icon.LoadSprite(AssetRoot);
        _skinImg.Object.IsActive = Interactable = true;
        _noSkinSlot.Object.IsActive = false;
        _selectedObj.IsActive = isWorn;
    }

    /// <param name="canBeWon">False for a slot beyond the card's last skin, which stays blank.</param>
    public void DisplayLock(bool canBeWon)
    {
        _skinImg.Object.IsActive = _selectedObj.IsActive = Interactable = false;
        _noSkinSlot.Object.IsActive = canBeWon;
    }

    public void OnItemClick()
    {
        if (Player.Current.Card.OwnsCard(_cardId)) _gallery.OnDressSkin(_cardId, _skinId);
    }
}
