namespace Kelvarin.Game;

/// <summary>The emoji picker under a chat input. A tap sends the emoji as a line of its own, through the screen's send button.</summary>
public sealed partial class ChatEmojiPanel : Widget, IKeyLayer
{
    /// <summary>Which input is in use; an index into <see cref="ChatCfg.EmojiBtnSps"/>.</summary>
    public enum Icon { KeyBoard, Emoji }

    [Stored] TextField _inputField;
    [Stored] Button _sendBtn;
    [Stored] Image _enojiImage;

    /// <summary>One pool serves all pages.</summary>
    public FreeUsedList<EmojiItem> EmojiList { get; private set; } = null!;

    public Action BackAction => Hide;

    public ChatEmojiCfgs EmojiCfgs => Helper.getCfg<ChatEmojiCfgs>(AssetRoot);

    public override void Show()
    {
        base.Show();
        ShowIcon(Icon.Emoji);
    }

    public override void Hide()
    {
        if (!Object.IsActive) return;
        base.Hide();
        ShowIcon(Icon.KeyBoard);
    }

    /// <summary>A half-written line stays in the input.</summary>
    public void SendEmoji(int id)
    {
        string written = _inputField.Text;
        _inputField.Text = "#" + EmojiCfgs[id]!.Picture;
        _sendBtn.Clicked.Invoke();
        _inputField.Text = written;
    }

    protected override void OnCreate() => EmojiList = this.CreatePool<EmojiItem>();

    void ShowIcon(Icon icon) => _enojiImage.Sprite = Helper.getCfg<ChatCfg>(AssetRoot).EmojiBtnSps[(int)icon].LoadSprite(AssetRoot);
}
