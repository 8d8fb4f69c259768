using RewardType = Kelvarin.Rules.Diary.RewardType;

namespace Kelvarin.Game;

public enum MsgBoxRwdType { DiamondRwd, BatteryRwd, GoldRwd, EquipRwd }

public enum MsgBoxEggType { Hatch, Identify, Analysis, Sacrifice }

// The public displays. Each opens the box, selects a layout and fills it.
partial class SimpleMsgBox
{
    /// <param name="isAutoHide">Closes the box after two seconds.</param>
    /// <param name="sound">Replaces the sound of a refusal.</param>
    public ActionAwaiter<MessageBoxButton> DisplayCaution(string content, bool isAutoHide = true, string? sound = null)
    {
        Open(MsgboxType.ChatCaution, sound: sound);
        SetMessage(content);
        _hidesItself = isAutoHide;
        HideSoon();
        return _awaiter;
    }

    /// <summary>For trouble with the machine or the data: unlike a caution, it stays until the player has read it.</summary>
    public ActionAwaiter<MessageBoxButton> DisplayProblem(string content)
    {
        Open(MsgboxType.Problem);
        SetMessage(content);
        return _awaiter;
    }

    public ActionAwaiter<MessageBoxButton> DisplayCancel(string content, Action? confirmAction = null)
    {
        Open(MsgboxType.ChatCancel, confirmAction);
        SetMessage(content);
        return _awaiter;
    }

    /// <param name="confirmDesc">The confirm button's caption; null keeps the current one.</param>
    /// <param name="cancelDesc">The same for the cancel button.</param>
    public ActionAwaiter<MessageBoxButton> DisplayTitleHint(string title, string content,
        string? confirmDesc = null, Action? confirmAction = null, string? cancelDesc = null)
    {
        Open(MsgboxType.TitleHint, confirmAction);
        _textTitle.Text = title;
        if (confirmDesc is not null) _confirmText.Text = confirmDesc;
        if (cancelDesc is not null) _cancelText.Text = cancelDesc;
        SetMessage(content);
        return _awaiter;
    }

    /// <param name="hint">Stands above the question.</param>
    public ActionAwaiter<MessageBoxButton> DisplayEgg(
        MsgBoxEggType type, Sprite eggSprite, Action? confirmAction = null, string? hint = null)
    {
        Open(MsgboxType.Egg, confirmAction);
        var texts = Texts;
        (_textTitle.Text, _upperText.Text) = type switch
        {
            MsgBoxEggType.Hatch => (texts.EggHatch, texts.EggHatchMsgboxDesc),
            MsgBoxEggType.Identify => (texts.Identify, texts.EggIdenMsgBoxDesc),
            MsgBoxEggType.Analysis => (texts.EggAnalysis, texts.EggAnalMsgBoxDesc),
            MsgBoxEggType.Sacrifice => (texts.Sacrifice, texts.SacrEggMsgBoxDesc),
            _ => (_textTitle.Text, _upperText.Text),
        };
        if (hint is not null) _upperText.Text = $"{hint}\n{_upperText.Text}";
        _subImg.Sprite = eggSprite;
        return _awaiter;
    }

    public ActionAwaiter<MessageBoxButton> DisplaySell(int gold, Action? onConfirmAction = null)
    {
        Open(MsgboxType.Sell, onConfirmAction);
        (_textTitle.Text, _upperText.Text) = (Texts.EggSell, Texts.EggSellMsgBoxDesc);
        SetPicture(_cfg.IconGold.LoadSprite(this), _adjustIconSize);
        _numText.Text = gold.ToString();
        return _awaiter;
    }

    public void DisplayRwd(MsgBoxRwdType rwdType, int num)
    {
        OpenReward(MsgboxType.Reward);
        bool isEquip = rwdType == MsgBoxRwdType.EquipRwd;
        _numText.Text = isEquip ? "" : $"+{num}";
        var (art, icon) = rwdType switch
        {
            MsgBoxRwdType.DiamondRwd => (_cfg.ArtDiamond, _cfg.IconDiamond),
            MsgBoxRwdType.BatteryRwd => (_cfg.ArtPower, _cfg.IconBattery),
            MsgBoxRwdType.GoldRwd => (_cfg.ArtGold, _cfg.IconGold),
            _ => (_cfg.ArtEquip, _cfg.IconDragonBall),
        };
        SetArtTitle(art);
        SetPicture(icon.LoadSprite(this), rwdType is MsgBoxRwdType.GoldRwd or MsgBoxRwdType.EquipRwd ? _adjustIconSize : null);
        _loweText.Object.IsActive = isEquip;
        if (!isEquip) return;
        _loweText.Alignment = Alignment.Top;
        SetInset(30);
        SetMessage("[龙珠]");
    }

    public ActionAwaiter<MessageBoxButton> DisplayGoodsRwd(Sprite goodsSprite, string goodsName, int num, bool isGift = false)
    {
        OpenReward(MsgboxType.GoodsRwd);
        SetArtTitle(isGift ? _cfg.ArtGift : _cfg.ArtRwd);
        _mainImg.PreserveAspect = true;
        SetPicture(goodsSprite, new(256, 128));
        _numLeftText.Text = $"×{num}";
        SetMessage($"{goodsName} ×{num}");
        return _awaiter;
    }

    /// <summary>Shows any reward in the layout that suits its type.</summary>
    public ActionAwaiter<MessageBoxButton> DisplayReward(NetMsg.Player.RewardType type, RewardDisplay reward, bool isGift = false)
    {
        var icon = reward.Icon.LoadSprite(this);
        return type == NetMsg.Player.RewardType.Head
            ? DisplayHeadRwd(icon, isGift)
            : DisplayGoodsRwd(icon, reward.Name, reward.Amount, isGift);
    }

    public ActionAwaiter<MessageBoxButton> DisplayHeadRwd(Sprite headSprite, bool isGift = false)
    {
        OpenReward(MsgboxType.HeadRwd);
        SetArtTitle(isGift ? _cfg.ArtGift : _cfg.ArtRwd);
        SetPicture(headSprite);
        SetMessage("隐藏头像 x1");
        return _awaiter;
    }

    /// <param name="onConfirmAction">Receives the code as typed, which may be empty.</param>
    public ActionAwaiter<MessageBoxButton> DisplayExchangeGiftCode(Action<string> onConfirmAction)
    {
        Open(MsgboxType.GiftCode, () => onConfirmAction(_codeInput.Text));
        (_codeInput.Text, _textTitle.Text, _confirmText.Text) = ("", "礼品兑换", "兑换");
        _codeInput.Select();
        return _awaiter;
    }

    public ActionAwaiter<MessageBoxButton> DisplayInviteMatch(string hint) =>
        DisplayMatch(MsgboxType.InviteMatch, hint, _cfg.ArtInviteMatch);

    public ActionAwaiter<MessageBoxButton> DisplayBeInviteMatch(string hint)
    {
        DisplayMatch(MsgboxType.BeInvitedMatch, hint, _cfg.ArtBeInvitedMatch);
        (_confirmText.Text, _cancelText.Text) = ("接受", "拒绝");
        _cancelBtn.Get<Image>()!.Sprite = _cfg.BtnRefuseprite.LoadSprite(this);
        return _awaiter;
    }

    ActionAwaiter<MessageBoxButton> DisplayMatch(MsgboxType type, string hint, string art)
    {
        Open(type);
        SetMessage(hint);
        _arrowMiddArt.Sprite = art.LoadSprite(this);
        _arrowMiddArt.SetNativeSize();
        foreach (var arrow in _arrowTweeners) arrow.Play();
        return _awaiter;
    }

    public void DisplayNpcSendGift(Sprite giftSprite, string giftName, Action? onConfirmAction = null)
    {
        Open(MsgboxType.NpcSendGift, onConfirmAction);
        (_textTitle.Text, _confirmText.Text) = ("获得礼物", ConfirmLabel);
        SetPicture(giftSprite);
        SetMessage(giftName);
    }

    public ActionAwaiter<MessageBoxButton> DisplayUnlockApp(AppCfg cfg, string title)
    {
        OpenReward(MsgboxType.UnlockApp);
        _textTitle.Text = title;
        SetPicture(cfg.CurThemeAppIcon.LoadSprite(this), new(180));
        SetMessage(cfg.Name);
        return _awaiter;
    }

    /// <summary>Cancel only closes the box; confirm leads to the screen where eggs can be sold.</summary>
    public void DisplaySginEggFull(Action? confirmAction = null)
    {
        Open(MsgboxType.SignEggFull, confirmAction);
        var cfg = Helper.getCfg<ParallelWorldCfg>(this);
        (_cancelText.Text, _confirmText.Text) = (Texts.Ok, cfg.GoSellBtnTxt);
        SetMessage(cfg.EggFullHint);
    }

    public ActionAwaiter<MessageBoxButton> DisplayDiaryReward(DiaryReward reward)
    {
        Open(MsgboxType.DiaryReward);
        _textTitle.Text = Helper.getCfg<DiaryCfgs>(this).Strings.RewardTitle;
        _numLeftText.Object.IsActive = reward.Type is RewardType.Fruit or RewardType.Diamond or RewardType.EquipMaterial;
        switch (reward.Type)
        {
            case RewardType.Fruit or RewardType.Diamond or RewardType.EquipMaterial:
                Fill(reward.RwdIcon, reward.RwdName);
                _numLeftText.Text = $"×{reward.RwdAmount}";
                break;
            case RewardType.App when Helper.getCfg<AppCfgs>(this)[reward.AppId] is { } app:
                Fill(app.CurThemeAppIcon, reward.UnlockDesc, new(150));
                break;
            case RewardType.NpcGift when Helper.getCfg<GiftItemCfg>(this)[reward.GiftId] is { } gift:
                Fill(gift.Icon, gift.Name);
                break;
        }
        return _awaiter;

        void Fill(string icon, string text, Vector2? size = null)
        {
            SetPicture(icon.LoadSprite(this), size);
            SetMessage(text);
        }
    }

    /// <summary>
    /// Reports that the account or update service is unreachable. Confirm quits the game; cancel lets the player try again.
    /// </summary>
    /// <param name="service">Its address. Only one on another machine can be cut off by the network.</param>
    public void DisplayNetException(string service)
    {
        Open(MsgboxType.NetException, () => World.WantsToQuit = true);
        var cfg = Helper.getCfg<LoginCfg>(this);
        bool isRemote = Uri.TryCreate(service, UriKind.Absolute, out var address) && !address.IsLoopback;
        (_cancelText.Text, _confirmText.Text) = ("返回", "退出游戏");
        _textTitle.Text = isRemote ? cfg.NetExceptionTitle : cfg.ServicesSilentTitle;
        SetPicture(cfg.NetExceptionImage.LoadSprite(this));
        SetMessage(isRemote ? cfg.NetException : cfg.ServicesSilent);
    }

    StringCfg Texts => Helper.getCfg<StringCfg>(this);

    /// <summary>Opens a reward layout, which grows from size 0.</summary>
    void OpenReward(MsgboxType type) => Open(type, popFrom: 0);

    void SetArtTitle(string second)
    {
        _artTitleFirst.Sprite = _cfg.ArtGain.LoadSprite(this);
        _artTitleSecond.Sprite = second.LoadSprite(this);
    }
}
