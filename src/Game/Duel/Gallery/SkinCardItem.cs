namespace Kelvarin.Game;

/// <summary>One card of the album, in the skin that it wears.</summary>
public sealed partial class SkinCardItem : Button, IAssetNode
{
    const int NotOwnedLabel = 0, NewSkinLabel = 1;
    static readonly Color NotOwnedTint = new(0.42f, 0.44f, 0.56f), NotOwnedRibbonTint = new(0.66f, 0.7f, 0.88f);

    [Stored] Image _cardIcon, _nameRibbon, _selectedBkg;
    [Stored] Label _cardName, _skinNum;

    /// <summary>The number of skins with its caption; hidden for a card that has only its first look.</summary>
    [Stored] SceneObject _skinCount;

    /// <summary>The label for a card that isn't owned or has a new skin.</summary>
    [Stored] Image _inactiveObj;
    [Stored] Label _inactiveText;
    [Stored] SceneObject _newSymbol;

    GalleryPanel _gallery = null!;

    public int CardId { get; private set; }

    public IAssetRoot AssetRoot => _gallery.AssetRoot;

    public void Initialize(GalleryPanel gallery)
    {
        _gallery = gallery;
        Clicked.Add(OnItemClick);
    }

    public void Display(int cardId, bool selected)
    {
        var (manager, cards) = (DuelManager.Current, Player.Current.Card);
        var card = manager.CardCfgs[cardId]!;
        var (isOwned, hasNewSkin) = (cards.OwnsCard(cardId), cards.HasNewSkin(cardId));
        Object.IsActive = true;
        CardId = cardId;
        Object.Name = $"Album{cardId}";
        Interactable = !selected;
        _selectedBkg.Color = selected ? Color.White : Color.Clear;
        _cardIcon.Sprite = manager.CardSkinCfgs[cards.GetCardSKin(cardId)].Icon.LoadSprite(AssetRoot);
        _cardIcon.Color = isOwned ? Color.White : NotOwnedTint;
        _nameRibbon.Color = isOwned ? Color.White : NotOwnedRibbonTint;
        _cardName.Text = card.Name;
        int extraSkins = CountExtraSkins(card);
        _skinCount.IsActive = extraSkins > 0;
        _skinNum.Text = $"{extraSkins}";
        _newSymbol.IsActive = hasNewSkin;

        _inactiveObj.Object.IsActive = hasNewSkin || !isOwned;
        int label = hasNewSkin ? NewSkinLabel : NotOwnedLabel;
        var cfg = manager.DuelCfg;
        _inactiveObj.Sprite = cfg.SkinCardLabelBkgs[label].LoadSprite(AssetRoot);
        (_inactiveText.Text, _inactiveText.Color) = (cfg.SkinCardLabelTexts[label], cfg.SkinCardLabelColors[label]);
    }

    static int CountExtraSkins(CardCfg card)
    {
        int count = 0;
        foreach (int skinId in card.Skins)
            if (skinId != card.Id && Player.Current.Card.OwnsSkin(skinId)) count++;
        return count;
    }

    public void OnItemClick() => _gallery.OnSkinCardSelceted(CardId, Player.Current.Card.HasNewSkin(CardId));
}
