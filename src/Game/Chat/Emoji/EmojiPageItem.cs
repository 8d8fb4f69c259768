namespace Kelvarin.Game;

/// <summary>One page of the emoji picker.</summary>
public sealed partial class EmojiPageItem : Component, IPageable
{
    const int MaxEmoji = 24;

    readonly List<EmojiItem> _showEmojiList = new(MaxEmoji);
    ChatEmojiPanel _chatEmojiPanel = null!;

    public void Initialize(PageView pageView) => _chatEmojiPanel = pageView.Object.GetInParents<ChatEmojiPanel>()!;

    public void Refresh(int pageIndex)
    {
        foreach (var shown in _showEmojiList) _chatEmojiPanel.EmojiList.Free(shown);
        _showEmojiList.Clear();
        foreach (var emoji in _chatEmojiPanel.EmojiCfgs.Table.Skip(pageIndex * MaxEmoji).Take(MaxEmoji))
        {
            var item = _chatEmojiPanel.EmojiList.Alloc(Object);
            item.Display(_chatEmojiPanel, emoji.Picture, emoji.Id);
            _showEmojiList.Add(item);
        }
    }
}
