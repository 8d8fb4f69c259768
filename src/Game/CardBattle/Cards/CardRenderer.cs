namespace Kelvarin.Game;

/// <summary>A card's picture, cost, attack and health.</summary>
public partial class CardRenderer : AssetNodeWidget, IRecyclable
{
    [Stored] protected Image _iconImage;
    [Stored] protected Label _powerNum, _attackNum, _hpNum;

    public int SkinId { get; private set; }
    public CardSkinCfg SkinCfg { get; private set; } = null!;
    public CardCfg Cfg { get; private set; } = null!;
    public CardSkillCfg SkillCfg { get; private set; } = null!;

    public RectTransform RectTransform => Object.Rect!;

    /// <param name="source">Supplies attack and health; null shows the card's own.</param>
    public virtual void Display(int skinId, ICardModifiableValueSource? source)
    {
        Object.IsActive = true;
        SkinId = skinId;
        SkinCfg = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId];
        Cfg = Helper.getCfg<CardCfgs>(AssetRoot)[SkinCfg.CardId]!;
        SkillCfg = Helper.getCfg<CardSkillCfgs>(AssetRoot)[SkinCfg.CardId]!;
        source ??= Cfg;
        _hpNum.Text = source.HealthValue.ToString();
        _attackNum.Text = source.AttackValue.ToString();
        _powerNum.Text = Cfg.Price.ToString();
        _iconImage.Sprite = GetBackground();
    }

    public virtual Sprite GetBackground() => SkinCfg.Icon.LoadSprite(AssetRoot);

    public virtual void Recycle() { }

    public virtual void Dispose() { }
}
