using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>Reveals what a skin draw gave: a card arrives face down, trembles and turns over.</summary>
public sealed partial class DrawSkinAnimPanel : Widget
{
    [Stored] Label _title;
    [Stored] Transform _cardParent;
    [Stored] Button _confirmBtn;
    [Stored] Label _hint;

    /// <summary>Turns <see cref="_cardParent"/> face up.</summary>
    [Stored] CardFlip _flipper;

    /// <summary>What appears with the card's face, for any result and only for a skin.</summary>
    [Stored] SceneObject[] _revealed = [], _celebration = [];

    CardNormalItem _face = null!;
    CardItemControlWidget _control = null!;

    DuelCfg Cfg => Helper.getCfg<DuelCfg>(AssetRoot);

    protected override void OnWake()
    {
        var card = Cfg.DrawPrefabName.LoadGameObject(AssetRoot).Copy(_cardParent.Object);
        (_face, _control) = (card.Get<CardNormalItem>()!, card.Get<CardItemControlWidget>()!);
        _confirmBtn.Clicked.Add(Hide);
    }

    public void Display(PickSkinP pickResult)
    {
        Show();
        bool isSkin = pickResult.Result == PickSkinResult.Success;
        if (isSkin) DisplaySkin(pickResult.SkinId);
        else DisplayFood();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Cfg.DrawAnimAudio);
        ShowRevealed(false, false);
        _flipper.TurnOver(onFaceUp: () => ShowRevealed(true, isSkin));
    }

    void DisplaySkin(int skinId)
    {
        bool canWear = Player.Current.Card.OwnsCard(Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId].CardId);
        (_title.Text, _hint.Text) = (Cfg.DrawTitleSkin, canWear ? Cfg.DrawDescSkin : Cfg.DrawDescSkinToCome);
        _hint.Object.IsActive = true;
        _control.ChangeToCardMode();
        _face.DisplaySkin(skinId);
    }

    void DisplayFood()
    {
        var cfg = Cfg;
        _title.Text = cfg.DrawTitleFood;
        _hint.Object.IsActive = false;
        _control.ChangeToFoodMode();
        _control.Icon.Sprite = cfg.DrawFoodCardIcon.LoadSprite(AssetRoot);
        string food = Helper.getCfg<FoodCfgs>(AssetRoot)[cfg.DrawFoodId]!.Name;
        _control.FoodDesc.Text = string.Format(cfg.DrawDescFoodFmt, food, cfg.DrawFoodNum);
    }

    void ShowRevealed(bool isRevealed, bool isCelebrated)
    {
        foreach (var part in _revealed) part.IsActive = isRevealed;
        foreach (var part in _celebration) part.IsActive = isCelebrated;
    }
}
