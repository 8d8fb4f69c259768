using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>A card in the album. Each of its slots opens one illustration below it.</summary>
public sealed partial class CardIllustratedItem : AssetNodeWidget
{
    /// <summary>How far the open slot is pulled out.</summary>
    const float PullOut = 20;

    [Stored] Label _number, _name;
    [Stored] Image _propertyBkg;

    /// <summary>The slots. A picture lies in each, with a mark for all but the card's first look.</summary>
    [Stored] Toggle[] _skinToggles = [];
    [Stored] SceneObject _dropMenu, _questionMark, _getDifficult;
    [Stored] CardNormalItem _cardItem;
    [Stored] Button _cardBtn;
    [Stored] IllustratedLineItem[] _lineItems = [];
    [Stored] SceneObject[] _starIcons = [];

    CardIllustratedCfg _card = null!;
    float _closedHeight;
    int _itemIndex;

    CardIllustratedCfgs Cfg => Helper.getCfg<CardIllustratedCfgs>(AssetRoot);

    public void Initialize(CardIllustratedPanel panel)
    {
        _closedHeight = Object.Rect!.Height;
        foreach (var (slot, toggle) in _skinToggles.Index())
            toggle.ValueChanged.Add(isOn => panel.OnSelectStateChanged(_itemIndex, slot, isOn));
    }

    public void Display(CardIllustratedCfg card, int index)
    {
        (_card, _itemIndex) = (card, index);
        _number.Text = card.Id < 10 ? $"00{card.Id}" : $"0{card.Id}";
        _name.Text = Helper.getCfg<CardSkinCfgs>(AssetRoot)[card.Illustrates[0].SkinId].Name;
        _propertyBkg.Sprite = Cfg.PropertyBkgs[(int)card.Property].LoadSprite(AssetRoot);
        for (int i = 0; i < _skinToggles.Length; i++)
        {
            var picture = _skinToggles[i].GetChildComponent<Image>(0)!;
            picture.Object.IsActive = i < card.Illustrates.Length;
            if (!picture.Object.IsActive) continue;
            picture.Sprite = card.Illustrates[i].Icon.LoadSprite(AssetRoot);
            picture.Object.Child(0).IsActive = i > 0;
        }
    }

    /// <param name="slot">The illustration to show; null closes the entry.</param>
    public void Open(int? slot)
    {
        for (int i = 0; i < _skinToggles.Length; i++)
        {
            _skinToggles[i].SetWithoutNotify(i == slot);
            var place = _skinToggles[i].RectTransform;
            place.AnchoredPosition = place.AnchoredPosition with { Y = i == slot ? -PullOut : 0 };
        }
        _dropMenu.IsActive = slot is not null;
        Object.Rect!.Height = _closedHeight + (slot is null ? 0 : _dropMenu.Rect!.Height);
        if (slot is { } open) ShowIllustration(_card.Illustrates.ElementAtOrDefault(open));
    }

    void ShowIllustration(Illustrated? illustration)
    {
        bool exists = illustration is not null;
        _cardItem.Object.IsActive = _getDifficult.IsActive = exists;
        _questionMark.IsActive = !exists;
        var lines = illustration?.LineInfos ?? Cfg.NoIllustratedLineInfos;
        for (int i = 0; i < _lineItems.Length; i++) _lineItems[i].Display(lines.ElementAtOrDefault(i));
        if (illustration is null) return;
        _cardItem.DisplaySkin(illustration.SkinId);
        _cardBtn.Clicked.Clear();
        _cardBtn.Clicked.Add(() => CardPhotoBox.Instance.Display(illustration.SkinId));
        for (int i = 0; i < _starIcons.Length; i++) _starIcons[i].IsActive = i < illustration.StarLevel;
    }
}

/// <summary>A fact about an illustration, with a picture or a way to learn more.</summary>
public sealed partial class IllustratedLineItem : AssetNodeWidget
{
    [Stored] Label _title, _content;
    [Stored] Image _appIconObj, _equipIconObj;
    [Stored] Button _checkBtnObj, _goBtnObj;

    public void Display(IllustratedLineInfo? line)
    {
        Object.IsActive = line is not null;
        if (line is null) return;
        (_title.Text, _content.Text) = (line.Title, line.Content);
        _appIconObj.Object.IsActive = line.LineSuffix == LineSuffixType.AppIcon;
        _equipIconObj.Object.IsActive = line.LineSuffix == LineSuffixType.EquipIcon;
        _checkBtnObj.Object.IsActive = line.LineSuffix == LineSuffixType.CheckBtn;
        _goBtnObj.Object.IsActive = line.LineSuffix == LineSuffixType.GoBtn;
        if (line.LineSuffix == LineSuffixType.AppIcon) _appIconObj.Sprite = IconOf(line).LoadSprite(AssetRoot);
        if (line.LineSuffix == LineSuffixType.EquipIcon) _equipIconObj.Sprite = line.EquipIcon.LoadSprite(AssetRoot);
    }

    protected override void OnCreate()
    {
        _checkBtnObj.Clicked.Add(() => ChatManager.Current.IllustratedStrategy.OnIllustratedCheckClick());
        _goBtnObj.Clicked.Add(OnGoBtnClick);
    }

    string IconOf(IllustratedLineInfo line) => line.Type switch
    {
        AppRoughType.Dragon => Helper.getCfg<DragonCfgs>(AssetRoot)[line.CfgId]!.CurThemeAppIcon,
        AppRoughType.Egg => Helper.getCfg<EggCfgs>(AssetRoot)[line.CfgId]!.CurThemeAppIcon,
        _ => Helper.getCfg<AppCfgs>(AssetRoot)[line.CfgId]!.CurThemeAppIcon,
    };

    /// <summary>Leaves the chat app for the shop's page where cards are drawn.</summary>
    async void OnGoBtnClick()
    {
        if (Player.Current.AppSets.GetAppByCfgId((int)AppType.Buy) is not { } shop)
        {
            FlyTip.Refuse($"先去应用商店安装「{Helper.getCfg<AppCfgs>(AssetRoot)[(int)AppType.Buy]!.Name}」吧");
            return;
        }
        FrameStack.Backrack(2);
        if (WindowManager.Show(shop) is not BuyManager window) return;
        // The window first loads its data, and then shows its main page.
        while (window.Live() is { IsVisible: false }) await AwaiterHelper.Yield;
        window.Live()?.PickCardPanel.Show();
    }
}

/// <summary>A card as a photo of the real thing, over everything else.</summary>
public sealed partial class CardPhotoBox : AssetRootWidget
{
    [Stored] Image _photoImg;
    [Stored] Button _confirmBtn;

    public static CardPhotoBox Instance => CanvasHelper.Popup<CardPhotoBox>();

    public void Display(int skinId)
    {
        Object.MoveToFront();
        _photoImg.Sprite = Helper.getCfg<CardSkinCfgs>(this)[skinId].EntityIcon.LoadSprite(this);
        Show();
    }

    protected override void OnCreate() => _confirmBtn.Clicked.Add(Hide);
}
