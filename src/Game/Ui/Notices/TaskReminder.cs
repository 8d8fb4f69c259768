namespace Kelvarin.Game;

/// <summary>The banner for a new or completed wish. A completed one also shows its rewards, each dismissed by a tap.</summary>
public partial class TaskReminder : AssetRootWidget
{
    const float _animDura01 = 0.1f, _animDura03 = 0.3f, _animDura07 = 0.7f;

    static readonly Color Dimmed = new(0.5f, 0.5f, 0.5f, 0.5f);
    [Stored] public Image ImgBgLeft;
    [Stored] public Image ImgBgRight;
    [Stored] public Image ImgLogoFirst;
    [Stored] public Image ImgLogoSecond;
    [Stored] public Image ImgLogoThird;
    [Stored] public Transform ObjLogoNumber;
    [Stored] public Curve? AnimCurve4Tip;
    [Stored] public Curve? AnimCurve4LogoNumber;

    /// <summary>The parent of the two labels.</summary>
    [Stored, Child<Label>(0), Child<Label>(1)] public Transform ObjTip;
    [Stored] public Image ImgMaskBg;
    [Stored] public TweenAnimation RewardBox;

    [Stored] Ease _animLogoEase = Ease.InQuart;

    /// <summary>Seconds for which the two texts move.</summary>
    [Stored] float _animTipDura = 1.5f;

    readonly ActionAwaiter _awaiter = new();
    Image _bkg = null!, _rewardIcon = null!;
    Color _bkgColor;
    Label _rewardNum = null!, _rewardName = null!, _textTipTop = null!, _textTipBot = null!;
    StringCfg _strCfg = null!;
    Tween _seq;
    WishMissionCfg? _completeMission;
    int _rewardShowIndex;

    public static TaskReminder Instance => CanvasHelper.Popup<TaskReminder>(static banner => banner.Initialize());

    void Initialize()
    {
        _strCfg = Helper.getCfg<StringCfg>(this);
        _bkg = Get<Image>()!;
        _bkgColor = _bkg.Color;
        _textTipTop = ObjTip.GetChildComponent<Label>(0)!;
        _textTipBot = ObjTip.GetChildComponent<Label>(1)!;
        var button = RewardBox.Object.GetInChildren<Button>()!;
        button.Clicked.Add(OnConfirmReward);
        _rewardIcon = RewardBox.Object.Find("icon")!.Get<Image>()!;
        _rewardNum = RewardBox.Object.Find("number")!.Get<Label>()!;
        _rewardName = RewardBox.Object.Find("name")!.Get<Label>()!;
        _seq = this.Sequence()
            .Insert(0, ImgBgLeft.RectTransform.MoveXTo(-1000, _animDura03)).Insert(0, ImgBgRight.RectTransform.MoveXTo(1000, _animDura03))
            .Insert(0.3f, Fly(ImgLogoFirst, new(-472, 298)))
            .Insert(0.4f, Fly(ImgLogoSecond, new(-314, 300)))
            .Insert(0.5f, Fly(ImgLogoThird, new(-485, 131)))
            .Insert(0.6f, ObjLogoNumber.ScaleTo(1, _animDura03).Ease(AnimCurve4LogoNumber))
            .Insert(_animDura07, Slide(_textTipTop, new(209, 42), 0.1f)).Insert(_animDura07, Slide(_textTipBot, new(-140, 99), 0.3f))
            .Insert(2.2f, ImgBgLeft.RectTransform.MoveXTo(-1800, _animDura03).Ease(Ease.InBack))
            .Insert(2.2f, ImgBgRight.RectTransform.MoveXTo(1800, _animDura03).Ease(Ease.InBack))
            .Insert(2.5f, ImgMaskBg.FadeTo(1, _animDura03))
            .OnComplete(OnAnimEnd).KeepAlive().Pause();

        Tween Fly(Image part, Vector2 place) => part.RectTransform.MoveTo(place, _animDura01).Ease(_animLogoEase);
        Tween Slide(Label tip, Vector2 place, float delay) =>
            tip.RectTransform.MoveTo(place, _animTipDura).Ease(AnimCurve4Tip).Delay(delay);
    }

    /// <summary>Completes when the banner and all rewards have been dismissed.</summary>
    /// <param name="mission">Null for a mere announcement.</param>
    public ActionAwaiter ShowMessage(string topTip, string botTip, WishMissionCfg? mission)
    {
        _completeMission = mission;
        (_textTipTop.Text, _textTipBot.Text) = (topTip, botTip);
        Object.MoveToFront();
        Show();
        ShowRewards(false);
        // The dimmed background stays for the rewards that follow.
        ImgMaskBg.Object.IsActive = mission is { Rewards.Length: > 0 };
        _seq.Restart();
        if (Helper.getCfg<WishMissionCfgs>(this).StartAudio is { Length: > 0 } sound) AudioManager.Play(AudioChannelType.Foreground, sound);
        return _awaiter;
    }

    void OnAnimEnd()
    {
        if (_completeMission is not { Rewards.Length: > 0 })
        {
            End();
            return;
        }
        ShowRewards(true);
        DisplayMissionReward(_rewardShowIndex = 0);
    }

    /// <summary>Switches between the banner and the reward box.</summary>
    void ShowRewards(bool areShown)
    {
        foreach (var child in Object.Children) child.IsActive = !areShown;
        RewardBox.Object.IsActive = areShown;
        _bkg.Color = areShown ? Dimmed : _bkgColor;
    }

    void DisplayMissionReward(int index)
    {
        var reward = _completeMission!.Rewards[index];
        _rewardIcon.Sprite = reward.Icon.LoadSprite(this);
        _rewardNum.Text = reward is EquipReward equip ? string.Format(_strCfg.Level, equip.Level) : $"{_strCfg.MulSign}{reward.Number}";
        _rewardName.Text = reward.Desc;
        RewardBox.Restart();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");
    }

    void OnConfirmReward()
    {
        RewardBox.Rewind();
        if (++_rewardShowIndex < _completeMission!.Rewards.Length)
        {
            DisplayMissionReward(_rewardShowIndex);
            return;
        }
        ShowRewards(false);
        End();
    }

    void End()
    {
        Hide();
        _awaiter.Invoke();
    }
}
