using NetMsg.App;
using NetMsg.ParallelWorld;

namespace Kelvarin.Game;

/// <summary>
/// Writes a bottle on a random theme, or shows one that another player has written. The back key does nothing while the panel is open.
/// </summary>
public partial class DriftBottlePanel : Widget, IKeyLayer
{
    const float _sendFlyDistance = 2000, _flyTime = 0.4f;

    /// <summary>Its image shows a picture, and its text the theme's name.</summary>
    [Stored, Child<Label>(0)] Image _theme;
    [Stored] TextField _content;
    [Stored] Label _senderName;

    /// <summary>The caption's own child shows the redraws that are left.</summary>
    [Stored, Child<Label>(0), Child<Label>(0, 0)] Button _leftBtn;
    [Stored] Button _rightBtn, _noteBtn;

    Label _themeText = null!, _leftText = null!, _themeLeftTimes = null!, _noteText = null!;
    ParallelWorldManager _manager = null!;
    int _themeIndex;
    long _bottleSenderId;
    bool _isFlying, _isDrawing;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);
    ParallelWorldCfg Cfg => Helper.getCfg<ParallelWorldCfg>(AssetRoot);
    static ParallelWorld Model => Player.Current.ParallelWorld;

    protected override void OnCreate()
    {
        _manager = Object.GetInParents<ParallelWorldManager>()!;
        _themeText = _theme.Object.GetChildComponent<Label>(0)!;
        _leftText = _leftBtn.Object.GetChildComponent<Label>(0)!;
        _themeLeftTimes = _leftText.Object.GetChildComponent<Label>(0)!;
        _noteText = _noteBtn.Object.GetInChildren<Label>()!;
        _content.CharacterLimit = ParallelWorldCfg.MaxBottleLength;
        _content.EndEdit.Add(text => _content.SetWithoutNotify(WordFilter.Filter(text)));
    }

    protected override void OnEnable() => _manager.ShowBackButton(false);

    protected override void OnDisable() => _manager.ShowBackButton(true);

    /// <summary>Opens the editor.</summary>
    public void Display()
    {
        Show();
        _content.ReadOnly = false;
        _content.SetWithoutNotify("");
        _senderName.Text = "";
        ShowTheme(World.Random.Next(Cfg.Themes.Length));
        RefreshBtns();
        _content.Select();
    }

    /// <summary>Opens the reader.</summary>
    public void Display(DriftBottleInfo bottle)
    {
        Show();
        ShowBottle(bottle);
        RefreshBtns();
    }

    /// <summary>The picture is drawn independently of the theme.</summary>
    void ShowTheme(int index)
    {
        _themeIndex = index;
        _themeText.Text = Cfg.Themes[_themeIndex];
        _theme.Sprite = Cfg.ThemeSprites[World.Random.Next(Cfg.ThemeSprites.Length)].LoadSprite(AssetRoot);
        if (_content.Placeholder is Label hint) hint.Text = Cfg.ThemeDescs[_themeIndex];
    }

    void ShowBottle(DriftBottleInfo bottle)
    {
        _bottleSenderId = bottle.PlayerId;
        _themeText.Text = Cfg.Themes.ElementAtOrDefault(bottle.Theme) ?? "";
        _content.ReadOnly = true;
        _content.SetWithoutNotify(bottle.Info);
        _senderName.Text = string.Format(Texts.ParaSenderName, bottle.PlayerName);
    }

    void RefreshBtns()
    {
        foreach (var button in (Button[])[_leftBtn, _rightBtn, _noteBtn])
        {
            button.Clicked.Clear();
            button.Interactable = true;
        }
        bool isEditor = _manager.State == ParaState.Note;
        _themeLeftTimes.Object.IsActive = isEditor;
        if (isEditor)
        {
            SetButtons(Cfg.EditingBtnTexts, Cfg.LeftBtnSprites[0], Cfg.NoteBtnText[0]);
            ShowThemeTimes();
            _leftBtn.Clicked.Add(OnChangeTheme);
            _rightBtn.Clicked.Add(OnCancelNote);
            _noteBtn.Clicked.Add(SendDriftBottle);
        }
        else if (_manager.State == ParaState.Check)
        {
            SetButtons(Cfg.CheckBtnTexts, Cfg.LeftBtnSprites[1], Cfg.NoteBtnText[1]);
            if (Model.MatchTimes <= 0) EndDraws();
            _leftBtn.Clicked.Add(OnCallClick);
            _rightBtn.Clicked.Add(OnCancelCall);
            _noteBtn.Clicked.Add(OnChangeNote);
        }
    }

    void SetButtons(string[] texts, string leftSprite, string noteText)
    {
        (_leftText.Text, _leftBtn.Get<Image>()!.Sprite) = (texts[0], leftSprite.LoadSprite(AssetRoot));
        _rightBtn.SetText(texts[1]);
        _noteText.Text = noteText;
        SetNoteBtnSize();
    }

    void ShowThemeTimes()
    {
        _themeLeftTimes.Text = string.Format(Cfg.ThemeTimesFmt, Model.ThemeTimes);
        _leftBtn.Interactable = Model.ThemeTimes > 0;
    }

    void EndDraws()
    {
        _noteText.Text = Cfg.NoteBtnText[2];
        _noteBtn.Interactable = false;
        SetNoteBtnSize();
    }

    /// <summary>Fits the button to its text. Its sprite's left border is the room for the sign and the right edge.</summary>
    void SetNoteBtnSize()
    {
        _noteText.CalculateSize(_noteText.Text, CanvasHelper.ScreenWidth, out float width, out _);
        _noteBtn.Object.Rect!.Width = _noteBtn.Get<Image>()!.Sprite!.Border.X + width;
    }

    void OnChangeTheme()
    {
        if (Model.ThemeTimes <= 0) return;
        Model.ChangeThemeReq();
        _content.SetWithoutNotify("");
        _content.Select();
        ShowThemeTimes();
        // A try has been spent, so it must be another theme.
        int others = Cfg.Themes.Length - 1;
        if (others > 0) ShowTheme((_themeIndex + 1 + World.Random.Next(others)) % Cfg.Themes.Length);
    }

    /// <summary>The bottle dips a little and shoots off the top of the screen.</summary>
    void SendDriftBottle()
    {
        if (_isFlying || string.IsNullOrWhiteSpace(_content.Text)) return;
        _isFlying = true;
        AudioManager.Play(AudioChannelType.Foreground, "sound_bottle");
        var rect = Object.Rect!;
        var place = rect.AnchoredPosition;
        rect.MoveYTo(_sendFlyDistance, _flyTime).Ease(Ease.InBack).OnComplete(() =>
        {
            _isFlying = false;
            Hide();
            rect.AnchoredPosition = place;
        });
        _manager.OnSendNote(_themeIndex, _content.Text);
    }

    void OnCancelNote()
    {
        if (_isFlying) return;
        Hide();
        _manager.CancelSendNote();
    }

    /// <summary>Closes this app and puts the sender's number into the phone's dialler.</summary>
    void OnCallClick()
    {
        Hide();
        FrameStack.Backrack();
        if (WindowManager.Show(AppType.Phone) is PhoneManager phone) phone.ShowPhoneNumber($"{_bottleSenderId}");
        _manager.OnCallSenderOrNot();
    }

    void OnCancelCall()
    {
        Hide();
        _manager.OnCallSenderOrNot();
    }

    async void OnChangeNote()
    {
        if (_isDrawing || Model.MatchTimes <= 0) return;
        _isDrawing = true;
        var reply = await Model.GetDriftBottleAsync();
        _isDrawing = false;
        if (IsDestroyed || reply.Result != GetDriftBottleResult.Success) return;
        if (reply.Info is { } bottle) ShowBottle(bottle);
        else _ = SimpleMsgBox.Instance.DisplayCaution(Texts.NoBottle, isAutoHide: false);
        if (Model.MatchTimes <= 0) EndDraws();
    }
}
