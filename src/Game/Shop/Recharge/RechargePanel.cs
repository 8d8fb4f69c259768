namespace Kelvarin.Game;

/// <summary>Sells gold and diamonds for real money, beside a television that comments on the player's taps.</summary>
public sealed partial class RechargePanel : Frame
{
    [Stored] Button _tvScreenBtn;

    /// <summary>The tube: a raw image and a video player.</summary>
    [Stored] Transform _tvScreen;

    /// <summary>What the television says.</summary>
    [Stored] Label _textExpression;

    /// <summary>Blinks until the player taps the screen.</summary>
    [Stored] Label _arrowText;
    [Stored] Color _openColor;
    [Stored] ToggleGroup _goodsToggleGroup;
    [Stored] Button _buyBtn;
    [Stored] SceneObject _previewPanel;
    [Stored] Image _previewImg;
    [Stored] Label _previewDesc;
    [Stored] Button _confirmBtn;

    RechargeItem[] _items = [];
    RenderTexture _texture = null!;
    VideoPlayer _videoPlayer = null!;
    RawImage _screen = null!;
    Tween _arrowTweener;
    Color _arrowColor;

    /// <summary>The selected recharge; -1 for none.</summary>
    public int SelectIndex { get; private set; } = -1;

    /// <summary>Whether the player has tapped the screen since the page opened.</summary>
    public bool IsTvOpen { get; private set; }

    static BuyManager Manager => BuyManager.Current;

    RechargeCfg RechargeCfg => Helper.getCfg<RechargeCfg>(AssetRoot);
    PayCfg PayCfg => Helper.getCfg<PayCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _tvScreenBtn.Clicked.Add(OnTvClick);
        _buyBtn.Clicked.Add(OnBuyClick);
        _confirmBtn.Clicked.Add(() => _previewPanel.IsActive = false);
        _arrowColor = _arrowText.Color;
    }

    protected override void OnWake()
    {
        _previewDesc.Text = RechargeCfg.PreviewDesc;
        _arrowTweener = _arrowText.ColorTo(Color.White, 0.2f).BackAndForth(-1).KeepAlive().Pause();
        _texture = new RenderTexture("shop television", 1280, 720);
        _videoPlayer = _tvScreen.Get<VideoPlayer>()!;
        _screen = _tvScreen.Get<RawImage>()!;
        _screen.Texture = _videoPlayer.Target = _texture;
        _videoPlayer.Source = RechargeCfg.Video.GetVideoPath();
        _items = [.. RechargeCfg.PayCfgIds.Select(_ => this.Instantiate<RechargeItem>(_goodsToggleGroup.Object))];
        foreach (var (i, item) in _items.Index())
        {
            item.Initialize($"Recharge{i}", () => OnItemSelected(i));
            item.BonusClicked.Add(() => ShowPreviewImage(CommodityAt(i)));
        }
    }

    PayRechargeCommodityCfg CommodityAt(int index) => (PayRechargeCommodityCfg)PayCfg[RechargeCfg.PayCfgIds[index]]!;

    /// <summary>The picture behind the tube is there until the film has its first one, and in a build without films.</summary>
    protected override void OnFrame() => _screen.IsEnabled = _videoPlayer.FramesShown > 0;

    public override async void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitleRecharge);
        _videoPlayer.Play();
        _arrowTweener.Restart();
        await Display();
    }

    async CoroutineTask Display()
    {
        var flags = await Player.Current.GetPayFlags().While(this.BeginRefresh());
        ClearSelection();
        foreach (var (i, item) in _items.Index()) item.Display(CommodityAt(i), flags[CommodityAt(i).Id]);
    }

    void ClearSelection()
    {
        SelectIndex = -1;
        _goodsToggleGroup.SwitchAllOff();
    }

    public override void Hide()
    {
        ClearSelection();
        base.Hide();
        IsTvOpen = false;
        _arrowTweener.Pause();
        _arrowText.Color = _arrowColor;
        _textExpression.Text = "";
        _videoPlayer.Pause();
        _previewPanel.IsActive = false;
    }

    /// <summary>Switches the commentary on, and then teases it.</summary>
    public void OnTvClick()
    {
        ClearSelection();
        ShowEmotion(IsTvOpen ? RechargeCfg.ClickEmotions : RechargeCfg.StartEmotions);
        if (IsTvOpen) return;
        IsTvOpen = true;
        _arrowTweener.Pause();
        _arrowText.Color = _openColor;
    }

    public void OnItemSelected(int index)
    {
        SelectIndex = index;
        if (IsTvOpen) ShowEmotion(CommodityAt(index).Emotions);
    }

    /// <summary>Shows and plays one of these, at random.</summary>
    void ShowEmotion(Emotion[] emotions)
    {
        if (emotions is []) return;
        var emotion = emotions[World.Random.Next(emotions.Length)];
        _textExpression.Text = emotion.Expression;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, emotion.Voice);
    }

    /// <summary>Shows what the first purchase brings.</summary>
    public void ShowPreviewImage(PayRechargeCommodityCfg cfg)
    {
        _previewPanel.IsActive = true;
        _previewImg.Sprite = cfg.FirstChargeImg.LoadSprite(AssetRoot);
    }

    void OnBuyClick()
    {
        if (SelectIndex < 0)
        {
            FlyTip.Refuse(Manager.BuyCfg.BuyNothingHint);
            return;
        }
        var commodity = CommodityAt(SelectIndex);
        PayManager.Instance.Display(commodity, () => OnPaid(commodity));
    }

    async void OnPaid(PayRechargeCommodityCfg commodity)
    {
        if (IsDestroyed || !IsVisible) return;
        Manager.BuyAnimPanel.Display(commodity);
        await Display();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _texture?.Dispose();
    }
}
