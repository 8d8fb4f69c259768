using NetMsg.Map;

namespace Kelvarin.Game.Fight;

/// <summary>The end of a fight: two halves slide over it, the name assembles or lies broken, and a win shows what it has brought.</summary>
public sealed partial class FightResultAnimation : AssetRootWidget
{
    const float _animDura01 = 0.1f, _animDura03 = 0.3f, _animDura05 = 0.5f, _animDura07 = 0.7f;
    const int OpenX = 1000, ClosedX = 1800;

    /// <summary>Where the four letters and the word of the name belong.</summary>
    static readonly Vector2[] _places = [new(-578, 348), new(-420, 350), new(-591, 181), new(-457, 231), new(-370, 221)];

    /// <summary>How far they turn when they break.</summary>
    static readonly float[] _turns = [30, -20, 30, 30, -20];

    [Stored] Image _imgMainBkg;
    [Stored] public RectTransform ImgBgLeft, ImgBgRight;
    [Stored] public RectTransform ImgLogoFirst, ImgLogoSecond, ImgLogoThird, ImgLogoFourth, ImgKelvarin;
    [Stored] public RectTransform ObjLogoNumber, ObjLogoChinese;
    [Stored] public Button ButtonContinue;
    [Stored] public Curve AnimCurve4Tip = new(), AnimCurve4LogoNumber = new();

    /// <summary>Its children show the player's name and the result.</summary>
    [Stored, Child<Label>(0), Child<Label>(1)] public RectTransform ObjTip;

    /// <summary>The reward panel, which its fill reveals.</summary>
    [Stored] public RectTransform ObjAward;
    /// <summary>Asks for the first win's guide, and shows the dragon that it speaks about.</summary>
    [Stored] public SceneObject WinGuideGo;
    [Stored] Image _winner;
    [Stored] public Image ImgMaskBg;
    [Stored] public Image GoldImage, ExpImg, ExtraRewardImg;
    [Stored] public Label GoldText, ExpText, ExtraRawradText;
    [Stored] public SceneObject ExtraPanel, EggFullImg, EggFullTip;
    [Stored] Color _mainColorWin = Color.White, _mainColorLose = Color.White, _textColorWin = Color.White;

    /// <summary>Tints the banner after a defeat, so that the broken name lies on cold paper.</summary>
    [Stored] Color _paperColorLose = Color.White;

    /// <summary>The lines of the reward, which appear with its panel.</summary>
    [Stored] CanvasGroup _awardLines;

    /// <summary>Shown after a defeat in place of the reward: one for a fallen dragon, one for a monster that outlasted the clock.</summary>
    [Stored] SceneObject _advice, _timeUpAdvice;
    [Stored, Sound] string _winSound = "", _loseSound = "";

    readonly Ease _animLogoEase = Ease.InQuart;
    readonly float _animTipDura = 1;
    FightManager _manager = null!;
    Label _textID = null!, _textIsSucc = null!;
    bool _isWin;

    RectTransform[] Logo => [ImgLogoFirst, ImgLogoSecond, ImgLogoThird, ImgLogoFourth, ImgKelvarin];

    public static void Play(FightManager manager, bool isWin, bool isEggFull)
    {
        var popup = Helper.getAssetRoot<FightResultAnimation>();
        popup.Object.SetParent(Loader.Instance!.Canvas.Object);
        popup.Object.MoveToFront();
        popup.Show();
        popup.PlayAnimation(manager, isWin, isEggFull);
    }

    public void PlayAnimation(FightManager manager, bool isWin, bool isEggFull)
    {
        (_manager, _isWin) = (manager, isWin);
        SetTint();
        bool isTimeUp = manager.PlayerFightActor.Hp > 0;
        _advice.IsActive = !isWin && !isTimeUp;
        _timeUpAdvice.IsActive = !isWin && isTimeUp;
        if (isWin) ShowReward(isEggFull);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, isWin ? _winSound : _loseSound);
        _textIsSucc.Text = isWin ? manager.FightCfg.SuccessMessage : manager.FightCfg.FailedMessage;

        var sequence = this.Sequence()
            .Insert(0, ImgBgLeft.MoveXTo(-OpenX, _animDura03)).Insert(0, ImgBgRight.MoveXTo(OpenX, _animDura03));
        if (isWin) AssembleLogo(sequence);
        else BreakLogo(sequence);
        sequence
            .Insert(_animDura07, _textID.RectTransform.MoveXTo(-150, _animTipDura).Ease(AnimCurve4Tip))
            .Insert(_animDura07, _textIsSucc.RectTransform.MoveXTo(-140, _animTipDura).Ease(AnimCurve4Tip));
        if (isWin)
        {
            sequence.Insert(_animTipDura + 0.3f, ObjAward.Object.Require<Image>().FillTo(1, _animDura03))
                .Insert(_animTipDura + 0.4f, _awardLines.FadeTo(1, _animDura03));
        }
        sequence.Insert(_animTipDura + 0.6f, ButtonContinue.Transform.ScaleTo(1, _animDura03));
    }

    public void ButtonContinueClick()
    {
        ButtonContinue.Interactable = false;
        this.Sequence()
            .Insert(0, ImgBgLeft.MoveXTo(-ClosedX, _animDura03).Ease(Ease.InBack))
            .Insert(0, ImgBgRight.MoveXTo(ClosedX, _animDura03).Ease(Ease.InBack))
            .Insert(_animDura03, ImgMaskBg.FadeTo(1, _animDura03))
            .OnComplete(Leave);
    }

    protected override void OnWake()
    {
        (_textID, _textIsSucc) = (ObjTip.GetChildComponent<Label>(0)!, ObjTip.GetChildComponent<Label>(1)!);
        _textID.Text = DynamicCaches.GetPlayerCache(Player.Current.PlayerId).Name;
        GoldImage.Sprite = Helper.getCfg<MoneyCfg>(this).Gold.LoadSprite(this);
        ButtonContinue.Clicked.Add(ButtonContinueClick);
    }

    void AssembleLogo(Tween sequence)
    {
        for (int i = 0; i < 3; i++)
            sequence.Insert(_animDura03 + i * _animDura01, Logo[i].MoveTo(_places[i], _animDura01).Ease(_animLogoEase));
        sequence.Insert(2 * _animDura03, ObjLogoNumber.ScaleTo(1, _animDura05).Ease(AnimCurve4LogoNumber));
    }

    void BreakLogo(Tween sequence)
    {
        foreach (var group in (RectTransform[])[ObjLogoChinese, ObjLogoNumber])
        {
            group.LocalScale = new(0.001f, 0.001f, 1);
            sequence.Insert(_animDura03, group.ScaleTo(1, _animDura01));
        }
        for (int i = 0; i < Logo.Length; i++)
        {
            Logo[i].AnchoredPosition = _places[i];
            sequence.Insert(_animDura05, Logo[i].TurnBy(_turns[i], _animDura03));
        }
        // Otherwise the black word would end on the dark ribbon.
        ImgKelvarin.LocalAngles = new(0, 0, 11);
        sequence.Insert(_animDura05, ImgLogoThird.MoveBy(new(0, -50), _animDura01));
    }

    void SetTint()
    {
        _imgMainBkg.Color = _isWin ? _mainColorWin : _mainColorLose;
        foreach (var part in Logo) part.Object.Require<Image>().Color = _isWin ? Color.White : Color.Black;
        ImgBgLeft.Object.Require<Image>().Color = ImgBgRight.Object.Require<Image>().Color = _isWin ? Color.White : _paperColorLose;
        _textID.Color = _textIsSucc.Color = _isWin ? _textColorWin : Color.White;
    }

    void ShowReward(bool isEggFull)
    {
        var reward = _manager.Reward;
        var map = Player.Current.Map;
        int centre = map.Info!.Fighters[(int)FighterPos.Centre];
        GoldText.Text = $"+{reward.Gold}";
        ExpText.Text = $"+{reward.GetExp(centre)}";
        ExpImg.Sprite = map.GetFighter((int)FighterPos.Centre)!.Cfg.RewardIcon.LoadSprite(this);
        ExtraRawradText.Text = $"+{reward.Extra.Number}";

        ExtraPanel.IsActive = isEggFull || reward.Extra.Type != MonsterExtraRawardType.None;
        ExtraRawradText.Object.IsActive = !isEggFull;
        EggFullImg.IsActive = EggFullTip.IsActive = isEggFull;
        if (ExtraPanel.IsActive) ExtraRewardImg.Sprite = ExtraIcon(reward.Extra, isEggFull).LoadSprite(this);
    }

    string ExtraIcon(MonsterExtraReward extra, bool isEggFull)
    {
        if (isEggFull) extra = _manager.MonsterCfg.Reward.Extras.Items.First(entry => entry.Type == MonsterExtraRawardType.Egg);
        return extra.Type switch
        {
            MonsterExtraRawardType.Food => Helper.getCfg<FoodCfgs>(this)[extra.Param]!.Icon,
            MonsterExtraRawardType.Egg => Helper.getCfg<EggCfgs>(this)[extra.Param]!.Icon,
            _ => Helper.getCfg<MoneyCfg>(this).Diamond,
        };
    }

    /// <summary>After the first win a guide goes on from here. If none starts, the map opens as after any other.</summary>
    void Leave()
    {
        if (_isWin && !Player.Current.Guides[GuideNameEnum.FirstWin])
        {
            // The guide's layer must come to lie above this one.
            Object.SetParent(CanvasHelper.Instanse!.DisplayArea.Object);
            _winner.Sprite = Player.Current.Map.GetFighter((int)FighterPos.Centre)!.Cfg.Image.LoadSprite(this);
            WinGuideGo.IsActive = true;
            if (GuideManager.IsGraphRunning)
            {
                Run(ReturnAfterGuide());
                return;
            }
        }
        _manager.ReturnToMapPlugin();
    }

    /// <summary>The guide ends by leaving the scene. If it is aborted, there is no other way out.</summary>
    IEnumerator<Wait> ReturnAfterGuide()
    {
        while (GuideManager.IsGraphRunning) yield return Wait.Frame;
        if (AssetManager.CurrentScene == LoadScene.Fight && !Gate.IsLeaving) _manager.ReturnToMapPlugin();
    }
}
