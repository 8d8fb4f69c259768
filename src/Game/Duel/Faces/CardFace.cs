namespace Kelvarin.Game;

/// <summary>Draws a whole card. The part <c>cardface</c> supplies its members; it is 420 × 560, so screens scale it.</summary>
public abstract partial class CardFace : Widget
{
    [Stored] protected Image _cardIcon;
    [Stored] Label _typeText;
    [Stored] Image _apImage;
    [Stored] Label _nameText;
    [Stored] Image _hpImage, _attackImage, _skilltag;
    [Stored] protected Label _skilldesc;

    /// <summary>Shows the face with this card in this skin.</summary>
    protected void Draw(int cardId, int skinId)
    {
        Show();
        var card = Cfg<CardCfgs>()[cardId] ?? throw new ArgumentOutOfRangeException(nameof(cardId), cardId, "There is no such card");
        var numbers = Cfg<NumberCfg>();
        var shared = Cfg<DragonShareCfg>();
        DrawSkin(skinId);
        _nameText.Text = card.Name;
        _typeText.Text = shared.CardTypes[(int)card.Type];
        _apImage.Sprite = numbers.MediumSizedNumbers[card.Price].LoadSprite(AssetRoot);
        _hpImage.Sprite = numbers.MediumSizedNumbers[card.Hp].LoadSprite(AssetRoot);
        _attackImage.Sprite = numbers.LargeSizeNumbers[card.Attack].LoadSprite(AssetRoot);

        var skill = Cfg<CardSkillCfgs>()[card.Id];
        _skilltag.Object.IsActive = _skilldesc.Object.IsActive = skill is not null;
        if (skill is null) return;
        _skilltag.Sprite = shared.SkillUseTime[(int)skill.UseTime].LoadSprite(AssetRoot);
        _skilldesc.Text = skill.Describe;
    }

    /// <summary>Shows a skin on the card that it belongs to, under the skin's own name.</summary>
    protected void DrawNamedSkin(int skinId)
    {
        var skin = Cfg<CardSkinCfgs>()[skinId];
        Draw(skin.CardId, skinId);
        _nameText.Text = skin.Name;
    }

    protected void DrawSkin(int skinId) => _cardIcon.Sprite = Cfg<CardSkinCfgs>()[skinId].Icon.LoadSprite(AssetRoot);

    protected T Cfg<T>() where T : class => Helper.getCfg<T>(AssetRoot);
}
