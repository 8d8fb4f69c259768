namespace Kelvarin.Game;

/// <summary>A button of the emoji picker.</summary>
public sealed partial class EmojiItem : Button
{
    [Stored] Image _emojImage;

    ChatEmojiPanel _chatEmojiPanel = null!;
    int _id;

    public void Display(ChatEmojiPanel panel, string sprite, int index)
    {
        (_chatEmojiPanel, _id) = (panel, index);
        _emojImage.Sprite = sprite.LoadSprite(panel.AssetRoot);
    }

    protected override void OnCreate() => Clicked.Add(() => _chatEmojiPanel.SendEmoji(_id));
}
