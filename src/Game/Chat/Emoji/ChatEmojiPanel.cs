namespace Kelvarin.Game;

/// <summary>The emoji picker under a chat input. Its screen sends each picked emoji as a line of its own.</summary>
public sealed partial class ChatEmojiPanel : Widget, IKeyLayer
{
    /// <summary>Which input is in use; an index into <see cref="ChatCfg.EmojiBtnSps"/>.</summary>
    public enum Icon { KeyBoard, Emoji }

    [Stored] Image _enojiImage;

    /// <summary>Raised with the line that stands for the tapped emoji.</summary>
    public Signal<string> Picked { get; } = new();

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

    public void SendEmoji(int id) => Picked.Invoke("#" + EmojiCfgs[id]!.Picture);

    protected override void OnCreate() => EmojiList = this.CreatePool<EmojiItem>();

    void ShowIcon(Icon icon) => _enojiImage.Sprite = Helper.getCfg<ChatCfg>(AssetRoot).EmojiBtnSps[(int)icon].LoadSprite(AssetRoot);
}
