/*
 * Serves five dialogs with one panel and one pair of answer buttons. Display decides whether a
 * dialog may open, records its type, pauses the round and sets the title; the caller then selects
 * a page and fills it. Back, Continue and Win share a page, and the button handlers read ShowType
 * to learn what an answer means. Closing goes through Hide, which resumes the round before a
 * revival, an exit or the shop's awaiter continues.
 */
namespace Kelvarin.Game.Pinball;

public enum MsgboxShowType { Store, Back, Continue, Win, SkillInfo }

/// <summary>Every dialog of a round. While one is open, the round is paused.</summary>
public sealed partial class PinballMessagePanel : Widget, IPointerClick, IKeyLayer
{
    [Stored] SceneObject _winTitleObj, _batteryObj, _goodsParent;
    [Stored] Label _normalTitle, _skillSubTitle, _backDescText, _coinNum, _storeGold, _hintText, _yesBtnDesc, _noBtnDesc, _revivePrice;
    [Stored] RadioGroup _mainGroup, _subGroup;
    [Stored] MutexShowItem _msgboxMutex, _storeItem, _backItem, _skillInfoMutex;
    [Stored] CandyCounters _candies;
    [Stored] Button _yesBtn, _noBtn, _closeStoreBtn;
    [Stored] Image _coinImg;
    [Stored] LeftPanel _leftPanel;
    [Stored] ParticleSystem _confetti;
    [Stored] Image[] _skillImgs = [];
    [Stored] Label[] _skillTexts = [];

    readonly List<CandyGoodsItem> _goods = [];
    /// <summary>
    /// Set while a caller waits for the shop to close, otherwise null.
    /// </summary>
    ActionAwaiter? _onClose;

    /// <summary>The two buttons' looks in the template. The main one goes to whichever button doesn't give the round up.</summary>
    (Sprite? Sprite, Color Ink) _plainLook, _mainLook;

    /// <summary>The open dialog, or the last one.</summary>
    public MsgboxShowType ShowType { get; private set; }

    static Manager Round => Manager.Instance!;
    static PinballManagerCfg Cfg => Round.ManagerCfg;
    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _yesBtn.Clicked.Add(OnYesClick);
        _noBtn.Clicked.Add(OnNoClick);
        _closeStoreBtn.Clicked.Add(OnCloseStore);
        // Both looks must be read before RefreshBackContent first swaps them. In the template the
        // No button wears the main one.
        _plainLook = (_yesBtn.Get<Image>()!.Sprite, _yesBtnDesc.Color);
        _mainLook = (_noBtn.Get<Image>()!.Sprite, _noBtnDesc.Color);
    }

    protected override void OnWake()
    {
        // The items are kept in _goods so that RefreshScore can update which of them are too dear
        // whenever the gold changes.
        foreach (var goods in Helper.getCfg<PinballShopCfgs>(AssetRoot).Table)
        {
            var item = this.Instantiate<CandyGoodsItem>(_goodsParent);
            item.Display(goods);
            _goods.Add(item);
        }
        _closeStoreBtn.Object.GetInChildren<Label>()!.Text = Cfg.StoreBtnDesc;
        _skillSubTitle.Text = Cfg.TitleSkillInfo;
        _coinImg.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot).Gold.LoadSprite(AssetRoot);
        _revivePrice.Text = $"{Texts.SubSign} {Cfg.RevivePrice}";
    }

    /// <summary>Completes <paramref name="onClose"/> when the player leaves the shop.</summary>
    public void DisplayStore(ActionAwaiter onClose)
    {
        if (!Display(MsgboxShowType.Store, showBall: false)) return;
        _onClose = onClose;
        // The page comes before the numbers, because RefreshScore fills only a visible page.
        SelectPage(_storeItem);
        RefreshScore();
    }

    public void DisplayBack() => DisplayResult(MsgboxShowType.Back, showBall: true);

    public void DisplayContinue() => DisplayResult(MsgboxShowType.Continue, showBall: false);

    public void DisplayWin()
    {
        DisplayResult(MsgboxShowType.Win, showBall: false);
        // Win counts as the end of a round, so Display doesn't refuse it and the confetti can't
        // play without its dialog.
        _confetti.Restart();
    }

    public void DisplaySkillInfo()
    {
        if (!Display(MsgboxShowType.SkillInfo, showBall: true)) return;
        _mainGroup.NotifySelected(_skillInfoMutex);
        var skill = Round.Boss.Skill;
        for (int i = 0; i < _skillTexts.Length; i++)
        {
            // A row needs both a picture and a text: three pictures and two texts fill two rows.
            // The parent of each unused text is hidden, and with it the whole row.
            bool isUsed = i < skill.SkillImgs.Length && i < skill.SkillDescs.Length;
            _skillTexts[i].Object.Parent!.IsActive = isUsed;
            if (isUsed) (_skillImgs[i].Sprite, _skillTexts[i].Text) = (skill.SkillImgs[i].LoadSprite(AssetRoot), skill.SkillDescs[i]);
        }
    }

    /// <summary>A chest or a candy may still pay after a dialog has opened.</summary>
    public void RefreshScore()
    {
        // PinballPanel calls this when gold or candies change, whether or not a dialog is open, so
        // each page is checked first. Gold is padded to four digits: 35 becomes "0035".
        if (_storeItem.IsVisible)
        {
            _storeGold.Text = $"{Round.Gold:D4}";
            foreach (var item in _goods) item.Refresh(Round.Gold);
        }
        if (!_backItem.IsVisible) return;
        _coinNum.Text = $"{Round.Gold:D4}";
        _candies.Display(Round.Candys);
    }

    public override void Hide()
    {
        base.Hide();
        Round.Resume();
    }

    public void OnPointerClick(PointerEvent e)
    {
        // The skill page asks nothing, so a click on the panel closes it. The other dialogs wait
        // for one of their buttons.
        if (ShowType == MsgboxShowType.SkillInfo) Hide();
    }

    public void OnYesClick()
    {
        // Yes continues the game only in Continue, where it pays for a revival. In Back and Win it
        // leaves the round, and in the other dialogs it does nothing.
        if (ShowType == MsgboxShowType.Continue) Revive();
        else if (ShowType is MsgboxShowType.Win or MsgboxShowType.Back) Exit(ShowType == MsgboxShowType.Win);
    }

    public void OnNoClick()
    {
        // No gives the round up in Continue, but in Back it returns to the game.
        if (ShowType == MsgboxShowType.Continue) Exit(false);
        else Hide();
    }

    public void OnCloseStore()
    {
        Hide();
        (var onClose, _onClose) = (_onClose, null);
        // The field is already cleared, so the awaiter is completed only once, and a shop that its
        // continuation opens can store a new one.
        onClose?.Invoke();
    }

    /// <summary>Returns false if another dialog must stay: only the end of a round replaces one.</summary>
    bool Display(MsgboxShowType type, bool showBall)
    {
        bool isEnd = type is MsgboxShowType.Win or MsgboxShowType.Continue;
        // A request to go back while the shop is open is dropped, whereas a win takes the shop's
        // place.
        if (Round.IsPaused && !isEnd) return false;
        // RefreshTitle below, and the page content after it, depend on the new type.
        ShowType = type;
        Show();
        Round.Pause(showBall);
        RefreshTitle();
        return true;
    }

    void DisplayResult(MsgboxShowType type, bool showBall)
    {
        if (!Display(type, showBall)) return;
        SelectPage(_backItem);
        RefreshBackContent();
    }

    void SelectPage(MutexShowItem page)
    {
        // The main group switches between the message box and the skill page, the sub group
        // between the shop and the result page inside the message box.
        _mainGroup.NotifySelected(_msgboxMutex);
        _subGroup.NotifySelected(page);
    }

    void RefreshTitle()
    {
        _winTitleObj.IsActive = ShowType == MsgboxShowType.Win;
        _normalTitle.Object.IsActive = ShowType != MsgboxShowType.Win;
        _skillSubTitle.Object.IsActive = ShowType == MsgboxShowType.SkillInfo;
        // The last case is meant for SkillInfo. Win falls into it too, but its normal title has
        // just been hidden.
        _normalTitle.Text = ShowType switch
        {
            MsgboxShowType.Store => Cfg.TitleStore,
            MsgboxShowType.Back => Cfg.TitleBack,
            MsgboxShowType.Continue => Cfg.TitleContinue,
            _ => Round.Boss.Skill.Name,
        };
    }

    void RefreshBackContent()
    {
        bool isWin = ShowType == MsgboxShowType.Win, isContinue = ShowType == MsgboxShowType.Continue;
        _backDescText.Text = isWin ? Cfg.BackWinDesc : Cfg.BackNormalDesc;
        // Both texts promise that the player keeps the winnings.
        _backDescText.Object.IsActive = Round.HasReward;
        RefreshScore();
        // Win leaves only the Yes button. The default mark and the main look go to No in Back and
        // to Yes in Continue, the answers that keep the game going; in Win, Yes gets them as the
        // only button.
        _noBtn.Object.IsActive = !isWin;
        (_noBtn.IsDefault, _yesBtn.IsDefault) = (!isContinue, isContinue || isWin);
        (_noBtn.Get<Image>()!.Sprite, _noBtnDesc.Color) = _noBtn.IsDefault ? _mainLook : _plainLook;
        (_yesBtn.Get<Image>()!.Sprite, _yesBtnDesc.Color) = _yesBtn.IsDefault ? _mainLook : _plainLook;
        // A free revival shows neither the battery nor a hint. In the texts below, Continue has
        // its No text at index 0, while Back has its Yes text there.
        _batteryObj.IsActive = isContinue && Round.RevivePrice > 0;
        (_hintText.Text, _yesBtnDesc.Text, _noBtnDesc.Text) = ShowType switch
        {
            MsgboxShowType.Back => ("", Cfg.BackBtnDescs[0], Cfg.BackBtnDescs[1]),
            MsgboxShowType.Continue => (Round.RevivePrice > 0 ? Cfg.ContinueHint : "", Cfg.ContinueBtnDescs[1], Cfg.ContinueBtnDescs[0]),
            _ => (string.Format(Cfg.WinHint, Round.Boss.Cfg.Reward), Cfg.WinConfirmBtnDesc, ""),
        };
        _hintText.Object.IsActive = _hintText.Text != "";
    }

    void Revive()
    {
        // If the payment fails, the dialog stays open and the round paused, so the player can
        // still choose No.
        if (!Round.PayRevival())
        {
            SimpleMsgBox.Instance.DisplayCaution(Texts.BTNoPower);
            return;
        }
        // The round is resumed before it restarts. The reset button is then made ready, even if
        // its countdown was still running.
        Hide();
        Round.ReStart();
        _leftPanel.ResetTimer();
    }

    void Exit(bool isWin)
    {
        // Hide resumes the round, so Leave isn't called on a paused one.
        Hide();
        Round.Leave(isWin);
    }
}
