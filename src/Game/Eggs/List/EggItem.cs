using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>What is still to be found out about an egg.</summary>
public enum EggStateType { Identify, Analysis, None }

/// <summary>A row of the egg app. While it is selected, its buttons take the place of its description.</summary>
public partial class EggItem : Selectable, IRecyclable, IAssetNode
{
    const float FlashSecondsPerSlot = 0.3f;

    [Stored] public Image EggIcon, PropertyIcon;
    [Stored] public Label NameText, DescribeText;
    [Stored] public FrameAnimation IdentifyFrameAnimation, DNARollEffectFrame;

    /// <summary>Seconds in which the rolling DNA of an unidentified egg fades out.</summary>
    [Stored] public float DNARollTime;
    [Stored] public SceneObject PropertyIconList, ButtonPanel;
    [Stored] public Image[] DNAs = [];

    /// <summary>The width of a revealed slot with its gap.</summary>
    [Stored] public float DNAItemWight;
    [Stored] public SceneObject FlashBg;
    [Stored] public Button IdentifyBt, HatchBt, SellBt;
    [Stored] Label _identifyBtName, _identifyCost, _getGoldCountText;
    [Stored] Image _expendIcon, _sellIcon, _dnaRollEffect;
    [Stored] RectTransform _flash;
    [Stored] SceneObject _selectedMark;
    [Stored, Sound] string _identifyAudio = "";

    EggManager _manager = null!;
    Tween _dnaRollTween;

    public IAssetRoot AssetRoot => _manager;

    public EggInfo EggInfo { get; private set; } = null!;

    public EggStateType Type => EggInfo.CfgId == EggCfgs.UndefinedCfgId ? EggStateType.Identify
        : EggInfo.Analyzed ? EggStateType.None
        : EggStateType.Analysis;

    EggCfg Cfg => _manager.GetEggConfig(EggInfo.CfgId);

    /// <summary>While true the row still shows the unidentified egg, so its buttons are ignored.</summary>
    bool IsRevealing => IdentifyFrameAnimation.Object.IsActive;

    public void Initialize(EggManager manager)
    {
        _manager = manager;
        _sellIcon.Sprite = manager.MoneyCfg.Gold.LoadSprite(AssetRoot);
        IdentifyBt.Clicked.Add(OnIdentifyClick);
        HatchBt.Clicked.Add(OnHatchClick);
        SellBt.Clicked.Add(OnSellClick);
    }

    public void Display(EggInfo eggInfo)
    {
        EggInfo = eggInfo;
        Object.Name = $"Egg{eggInfo.EggId}";
        Refresh();
    }

    public void Refresh()
    {
        EggIcon.Sprite = Cfg.Icon.LoadSprite(AssetRoot);
        (NameText.Text, DescribeText.Text) = (Cfg.Name, Cfg.Describe);
        _getGoldCountText.Text = $"{_manager.GetSellPrice(EggInfo)}";
        RefreshIdentify();
    }

    public void RefreshIdentify()
    {
        PropertyIcon.Object.IsActive = Type != EggStateType.Identify;
        PropertyIcon.Sprite = EggPlates.Load(Cfg.EggType, AssetRoot);
        RefreshButtonState();
    }

    public void RefreshButtonState()
    {
        bool isUnknown = Type == EggStateType.Identify;
        IdentifyBt.Object.IsActive = Type != EggStateType.None;
        HatchBt.Object.IsActive = PropertyIconList.IsActive = !isUnknown;
        DNARollEffectFrame.Object.IsActive = isUnknown;
        ChangeEggButtonType();
        DisplayDnaIconList();
        if (isUnknown) ShowDnaRoll();
        else _dnaRollTween.Kill();
    }

    public void ChangeEggButtonType()
    {
        var (money, texts) = (_manager.MoneyCfg, _manager.StrCfgs);
        var (icon, label, cost) = Type == EggStateType.Identify
            ? (money.Gold, texts.Identify, Cfg.IdentifyGold)
            : (money.Diamond, texts.EggAnalysis, Cfg.AnalyzeDiamond);
        (_expendIcon.Sprite, _identifyBtName.Text, _identifyCost.Text) = (icon.LoadSprite(AssetRoot), label, $"{cost}");
    }

    public void DisplayDnaIconList() => EggPlates.ShowSlots(DNAs, EggInfo, AssetRoot);

    /// <summary>Starts the endless pulse of the rolling DNA, unless it runs.</summary>
    public void ShowDnaRoll()
    {
        if (_dnaRollTween.IsPlaying) return;
        _dnaRollTween = this.Sequence()
            .Append(_dnaRollEffect.FadeTo(0.1f, DNARollTime).Ease(Ease.Linear))
            .Append(_dnaRollEffect.FadeTo(1, DNARollTime * 0.5f).Ease(Ease.Linear))
            .Repeat(-1);
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        Choose();
    }

    /// <summary>Shows this row's buttons, and hides those of the previous one.</summary>
    public void Choose()
    {
        _manager.LastSelectedEggItem?.ShowButtons(false);
        ShowButtons(true);
        _manager.LastSelectedEggItem = this;
    }

    void ShowButtons(bool isSelected)
    {
        ButtonPanel.IsActive = _selectedMark.IsActive = isSelected;
        DescribeText.Object.IsActive = !isSelected;
    }

    public void OnIdentifyClick()
    {
        if (IsRevealing || Type == EggStateType.None) return;
        // Each question keeps its egg: after a call, the row may show another one.
        var egg = EggInfo;
        var box = Type == EggStateType.Identify ? MsgBoxEggType.Identify : MsgBoxEggType.Analysis;
        SimpleMsgBox.Instance.DisplayEgg(box, EggIcon.Sprite!, () => _manager.IdentifyEgg(egg));
    }

    public void OnHatchClick()
    {
        var egg = EggInfo;
        int slots = egg.Slot.Count;
        var cfg = Helper.getCfg<HatchCfg>(AssetRoot);
        string growth = cfg.DescribeGrowth(slots, cfg.InitGrowthExp, slots);
        SimpleMsgBox.Instance.DisplayEgg(MsgBoxEggType.Hatch, EggIcon.Sprite!, () => _manager.HatchEgg(egg), growth);
    }

    public void OnSellClick()
    {
        if (IsRevealing) return;
        var egg = EggInfo;
        SimpleMsgBox.Instance.DisplaySell(_manager.GetSellPrice(egg), () => _manager.SellEgg(egg));
    }

    /// <summary>Plays the reveal, and then shows the identified egg.</summary>
    public void PlayIdentifyFrameAnimation()
    {
        AudioManager.Play(AudioChannelType.Foreground, _identifyAudio);
        IdentifyFrameAnimation.Object.IsActive = true;
        IdentifyFrameAnimation.Play(() =>
        {
            IdentifyFrameAnimation.Object.IsActive = false;
            Refresh();
            EggIcon.Transform.LocalScale = new(1.3f);
            EggIcon.Transform.ScaleTo(1, 0.35f).Ease(Ease.OutBack);
        });
    }

    /// <summary>Shows the analysed slots, with a flash that runs over them.</summary>
    public void OnAnalysisAnimationStop()
    {
        RefreshButtonState();
        FlashBg.IsActive = true;
        int slots = EggInfo.Slot.Count;
        _flash.MoveXTo(DNAItemWight * slots, FlashSecondsPerSlot * slots).Ease(Ease.Linear).OnComplete(EndFlash);
    }

    void EndFlash()
    {
        _flash.KillTweens();
        _flash.AnchoredPosition = default;
        FlashBg.IsActive = false;
    }

    public void Recycle()
    {
        Object.IsActive = IdentifyFrameAnimation.Object.IsActive = false;
        _dnaRollTween.Kill();
        EndFlash();
        ShowButtons(false);
    }

    public void Dispose() => Object.Destroy();
}
