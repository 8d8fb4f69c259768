namespace Kelvarin.Game;

/// <summary>A card's large face, with its name, type and skill.</summary>
public partial class ExhibitCardRenderer : CardRenderer
{
    [Stored] protected Image outlineImage;
    [Stored] protected Label Name, SkillDesc;
    [Stored] protected Image SkillTag;
    [Stored] Label _cardTypeText;

    public virtual void Display(int skinId, ICardModifiableValueSource? source, bool showOutline)
    {
        Display(skinId, source);
        var texts = Helper.getCfg<DragonShareCfg>(AssetRoot);
        _cardTypeText.Text = texts.CardTypes[(int)Cfg.Type];
        outlineImage.Object.IsActive = showOutline;
        Name.Text = Cfg.Name;
        SkillDesc.Text = SkillCfg.Describe;
        SkillTag.Sprite = texts.SkillUseTime[(int)SkillCfg.UseTime].LoadSprite(AssetRoot);
    }
}
