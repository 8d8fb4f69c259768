namespace Kelvarin.Game;

/// <summary>The guide's speech box. It types a message and offers up to two replies. Only its buttons catch pointers.</summary>
public sealed partial class DialogueMessageBox : AssetRootWidget
{
    /// <summary>What the box needs around itself: the buttons below, the speaker's head above.</summary>
    const float SpaceBelow = 160, SpaceAbove = 120;

    /// <summary>From the top of the screen to the box, when it has moved there.</summary>
    const float TopMargin = 260;

    [Stored] Button Button1, Button2;
    [Stored] public SceneObject Background;
    [Stored] RectTransform _B1TyingBox;
    [Stored] public Label B1TypingText;
    [Stored] SceneObject _speaker, _continueHint;
    [Stored] Image _speakerHead;
    [Stored] Label _speakerName;

    float _boxDefaultH, _boxDefaultY;
    Vector2 _txtDefaultSize;

    /// <summary>The box, created on first use.</summary>
    public static DialogueMessageBox Instance => CanvasHelper.Popup<DialogueMessageBox>();

    /// <summary>The box if there is one, shown or not.</summary>
    public static DialogueMessageBox? Existing => CanvasHelper.Existing<DialogueMessageBox>();

    /// <summary>The seconds in which a text is typed at a comfortable pace.</summary>
    public static float TypingTime(string content) => 0.15f + 0.05f * content.Length;

    protected override void OnWake()
    {
        base.OnWake();
        (_boxDefaultH, _txtDefaultSize) = (_B1TyingBox.Height, B1TypingText.RectTransform.Size);
        _boxDefaultY = _B1TyingBox.AnchoredPosition.Y;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        B1TypingText.KillTweens();
    }

    /// <summary>Shows the head and name of the guide's speaker on the box, if it has one.</summary>
    public void SetSpeaker(DialogueGuideCfg? guide)
    {
        _speaker.IsActive = guide is { Head: not "" };
        if (guide is { Head: not "" }) (_speakerHead.Sprite, _speakerName.Text) = (guide.Head.LoadSprite(AssetRoot), guide.Speaker);
    }

    /// <summary>Types the content over <paramref name="time"/> seconds, then calls back. A message that is replaced never does.</summary>
    public void Say(string content, float time, bool useMask, Action? completedCb)
    {
        Object.MoveToFront();
        Show();
        Background.IsActive = useMask;
        _continueHint.IsActive = false;
        HideButtons();
        B1TypingText.KillTweens();
        CheckFitBoxSize(content);
        B1TypingText.Text = "";
        B1TypingText.TypeTo(content, time).OnComplete(() => completedCb?.Invoke());
    }

    /// <summary>Types the content, then shows each button whose name isn't blank.</summary>
    public void Say(string content, float time, bool useMask, string btn1Name, Action btn1Cb, string btn2Name, Action btn2Cb) =>
        Say(content, time, useMask, () =>
        {
            ShowButton(Button1, btn1Name, btn1Cb);
            ShowButton(Button2, btn2Name, btn2Cb);
        });

    /// <summary>Shows that a tap anywhere goes on, until the next message.</summary>
    public void ShowContinueHint() => _continueHint.IsActive = true;

    /// <summary>Moves the box to the top of the screen while it would cover something that the guide points at.</summary>
    public void KeepClearOf(GuideSpotlight spotlight)
    {
        if (!Object.IsActive) return;
        float height = _B1TyingBox.Height;
        bool isInTheWay = spotlight.Overlaps(new Rect(0, _boxDefaultY - SpaceBelow, Screen.Width, SpaceBelow + height + SpaceAbove));
        _B1TyingBox.AnchoredPosition = new(0, isInTheWay ? Screen.Height - TopMargin - height : _boxDefaultY);
    }

    void ShowButton(Button button, string name, Action callback)
    {
        if (string.IsNullOrWhiteSpace(name)) return;
        button.Object.IsActive = true;
        button.SetText(name);
        button.Clicked.Clear();
        button.Clicked.Add(() =>
        {
            HideButtons();
            callback();
        });
    }

    void HideButtons() => Button1.Object.IsActive = Button2.Object.IsActive = false;

    void CheckFitBoxSize(string content)
    {
        var size = B1TypingText.BubbleSize(content, _txtDefaultSize.X);
        size.Y = Math.Max(_txtDefaultSize.Y, size.Y);
        B1TypingText.RectTransform.Size = size;
        _B1TyingBox.Height = _boxDefaultH * size.Y / _txtDefaultSize.Y;
    }
}
