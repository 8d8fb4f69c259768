namespace Kelvarin.Game;

public enum MessageBoxButton { Ok, Cancel }

/// <summary>Which elements a <see cref="MessageBox"/> shows.</summary>
[Flags]
public enum MessageBoxStyle
{
    Picture = 1,
    Text = 2,
    Ok = 4,
    Cancel = 8,
}

/// <summary>
/// A message box styled by its caller: <c>if (await MessageBox.ShowCommon("再见") == MessageBoxButton.Ok)</c>. To use your own style, apply
/// it whenever <see cref="Tag"/> isn't your name, then set the tag.
/// </summary>
[Child<Image>(0), Child<Image>(0, 0), Child<Label>(0, 1), Child<Button>(0, 2, 0), Child<Button>(0, 2, 1)]
public partial class MessageBox : AssetRootWidget, IPointerClick, IKeyLayer
{
    const float _commonTextwidth = 810, TapHintMargins = 96;
    const string CommonTag = "Common";

    static readonly Vector2 _commonBackground = new(820, 220);

    /// <summary>The name of the style applied last.</summary>
    [Stored] public string Tag = "";

    /// <summary>Whether a tap on the box itself counts as Ok.</summary>
    [Stored] public bool BGClickable;

    /// <summary>Tells the player that a tap closes a box without buttons.</summary>
    [Stored] SceneObject? _tapHint;
    [Stored, Sound] string _sound = "", _refusalSound = "";

    readonly ActionAwaiter<MessageBoxButton> _awaiter = new();
    readonly TimerValueRef _closing = new();
    Image _background = null!, _picture = null!;
    Label _text = null!;
    SceneObject _buttons = null!;
    Button _ok = null!, _cancel = null!;
    Sprite? _defaultBkg;
    string _lastMsgTag = "";
    Color _lastTextColor = Color.White;

    public static MessageBox Instance => CanvasHelper.Popup<MessageBox>(static box => box.Initialize());

    void Initialize()
    {
        _background = this.GetChildComponent<Image>(0)!;
        var content = _background.Object;
        _picture = content.GetChildComponent<Image>(0)!;
        _text = content.GetChildComponent<Label>(1)!;
        _buttons = content.Child(2);
        _ok = _buttons.GetChildComponent<Button>(0)!;
        _cancel = _buttons.GetChildComponent<Button>(1)!;
        _defaultBkg = _background.Sprite;
        _ok.Clicked.Add(() => OnButtonClick(MessageBoxButton.Ok));
        _cancel.Clicked.Add(() => OnButtonClick(MessageBoxButton.Cancel));
    }

    public void SetBackground(Sprite? sprite, Vector2 size)
    {
        (_background.Sprite, _background.Type) = (sprite, ImageType.Sliced);
        _background.RectTransform.Size = size;
    }

    public void SetPicture(Sprite? sprite, Vector2 size)
    {
        _picture.Sprite = sprite;
        _picture.RectTransform.Size = size;
    }

    /// <summary>Sets the text and resizes its label, up to this width.</summary>
    public void SetText(string text, float widthLimit)
    {
        _text.CalculateSize(text, widthLimit, out float width, out float height);
        _text.Text = text;
        _text.RectTransform.Size = new(width, height);
    }

    public void SetTextColor(Color color) => _text.Color = _lastTextColor = color;

    /// <summary>Styles the visible buttons. An empty caption keeps the previous one.</summary>
    public void SetButton(Sprite? sprite, Vector2 size, Color color, string ok, string cancel)
    {
        Dress(_ok, ok);
        Dress(_cancel, cancel);

        void Dress(Button button, string label)
        {
            if (!button.Object.IsActive) return;
            var face = button.Get<Image>()!;
            (face.Sprite, face.Color, face.RectTransform.Size) = (sprite, color, size);
            if (label != "") button.Object.GetInChildren<Label>()!.Text = label;
        }
    }

    public void SetStyle(MessageBoxStyle style)
    {
        _picture.Object.IsActive = style.HasFlag(MessageBoxStyle.Picture);
        _text.Object.IsActive = style.HasFlag(MessageBoxStyle.Text);
        _ok.Object.IsActive = style.HasFlag(MessageBoxStyle.Ok);
        _cancel.Object.IsActive = style.HasFlag(MessageBoxStyle.Cancel);
        _buttons.IsActive = _ok.Object.IsActive || _cancel.Object.IsActive;
        // Without buttons, a tap must close the box.
        BGClickable = !_buttons.IsActive;
    }

    /// <param name="seconds">Presses Ok automatically after this time; 0 for never.</param>
    /// <param name="sound">Replaces the box's own sound.</param>
    public MessageBox Show(float seconds, string? sound = null)
    {
        if (Tag == _lastMsgTag) _text.Color = _lastTextColor;
        _lastMsgTag = Tag;
        _tapHint?.IsActive = BGClickable;
        Object.MoveToFront();
        Show();
        sound ??= _sound;
        if (sound != "") AudioManager.PlayNoWait(AudioChannelType.Foreground, sound);
        _closing.Stop();
        if (seconds > 0) this.AddTimer(seconds, () => OnButtonClick(MessageBoxButton.Ok), valueRef: _closing);
        return this;
    }

    /// <summary>Shows a plain text that a tap closes.</summary>
    public static MessageBox ShowCommon(string content, float seconds = 0) => ShowCommon(content, seconds, null);

    /// <summary>Shows why something can't be done, with the sound of a refusal; a tap closes it.</summary>
    public static MessageBox Refuse(string content, float seconds = 0) => ShowCommon(content, seconds, Instance._refusalSound);

    static MessageBox ShowCommon(string content, float seconds, string? sound)
    {
        var box = Instance;
        box.SetText(content, _commonTextwidth);
        if (box.Tag != CommonTag)
        {
            box.SetStyle(MessageBoxStyle.Text);
            box.Tag = CommonTag;
            box.SetTextColor(Color.White);
        }
        // A long text needs a taller box.
        box.SetBackground(
            box._defaultBkg, _commonBackground with { Y = Math.Max(_commonBackground.Y, box._text.RectTransform.Height + TapHintMargins) });
        return box.Show(seconds, sound);
    }

    public ActionAwaiter<MessageBoxButton> GetAwaiter() => _awaiter;

    void OnButtonClick(MessageBoxButton button)
    {
        Hide();
        _awaiter.Invoke(button);
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!BGClickable) return;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_tap");
        OnButtonClick(MessageBoxButton.Ok);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _closing.Stop();
        if (_text is not null) _text.Color = Color.White;
    }
}
