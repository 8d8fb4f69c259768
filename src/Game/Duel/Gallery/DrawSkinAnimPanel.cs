using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>Reveals what a skin draw gave: a card arrives face down, trembles and turns over.</summary>
public sealed partial class DrawSkinAnimPanel : Widget
{
    const float ArriveTime = 0.3f, TrembleTime = 0.45f, HalfTurnTime = 0.14f;

    [Stored] Label _title;
    [Stored] Transform _cardParent;
    [Stored] Button _confirmBtn;
    [Stored] Label _hint;

    /// <summary>Turns over; it holds the card's back and <see cref="_cardParent"/>.</summary>
    [Stored] Transform _flipper;
    [Stored] SceneObject _cardBack;

    /// <summary>What appears with the card's face, for any result and only for a skin.</summary>
    [Stored] SceneObject[] _revealed = [], _celebration = [];

    CardNormalItem _face = null!;
    CardItemControlWidget _control = null!;
    Tween _reveal;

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
        PlayReveal(isSkin);
    }

    void DisplaySkin(int skinId)
    {
        (_title.Text, _hint.Text) = (Cfg.DrawTitleSkin, Cfg.DrawDescSkin);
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

    void PlayReveal(bool isSkin)
    {
        _reveal.Kill();
        SetFaceUp(false, false);
        _flipper.LocalScale = new(0.2f, 0.2f, 1);
        _reveal = this.Sequence()
            .Append(_flipper.ScaleTo(1, ArriveTime).Ease(Ease.OutBack))
            .Append(_flipper.TurnBy(new Vector3(0, 0, 4), TrembleTime / 6).BackAndForth(6))
            .Append(_flipper.ScaleTo(new Vector3(0, 1.1f, 1), HalfTurnTime).Ease(Ease.InQuad))
            .Append(() => SetFaceUp(true, isSkin))
            .Append(_flipper.ScaleTo(1, 2 * HalfTurnTime).Ease(Ease.OutBack));
    }

    void SetFaceUp(bool isFaceUp, bool isCelebrated)
    {
        _cardBack.IsActive = !isFaceUp;
        _cardParent.Object.IsActive = isFaceUp;
        foreach (var part in _revealed) part.IsActive = isFaceUp;
        foreach (var part in _celebration) part.IsActive = isCelebrated;
    }
}
