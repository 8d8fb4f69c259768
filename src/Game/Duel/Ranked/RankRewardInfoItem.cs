namespace Kelvarin.Game;

/// <summary>The season reward of one tier. Each amount is the text below its icon.</summary>
public sealed partial class RankRewardInfoItem : Widget
{
    [Stored] Image _danIcon, _coinIcon, _duelIcon, _diamondIcon, _skinBoardIcon;

    protected override void OnWake()
    {
        var money = Helper.getCfg<MoneyCfg>(AssetRoot);
        _coinIcon.Sprite = money.Gold.LoadSprite(AssetRoot);
        _duelIcon.Sprite = money.DuelCoin.LoadSprite(AssetRoot);
        _diamondIcon.Sprite = money.Diamond.LoadSprite(AssetRoot);
    }

    public void Display(DuelDanCfg cfg)
    {
        bool isCard = cfg.SeasonRwd == SeasonRwdType.Card;
        _danIcon.Sprite = cfg.DanIcon.LoadSprite(AssetRoot);
        SetText(_danIcon, cfg.DanName);
        SetText(_coinIcon, $"{cfg.CoinAmount}");
        SetText(_duelIcon, $"{cfg.DuelAmount}");
        SetText(_diamondIcon, $"{cfg.DiamondAmount}");
        _diamondIcon.Object.IsActive = !isCard;
        _skinBoardIcon.Object.IsActive = isCard;
        if (isCard) _skinBoardIcon.Sprite = Helper.getCfg<CardSkinCfgs>(AssetRoot)[cfg.SkinId].BoardIcon.LoadSprite(AssetRoot);
    }

    static void SetText(Image icon, string text) => icon.Object.GetInChildren<Label>()!.Text = text;
}
