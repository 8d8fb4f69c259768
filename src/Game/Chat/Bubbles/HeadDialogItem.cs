using NetMsg.Journal;

namespace Kelvarin.Game;

/// <summary>
/// One line of a conversation in a <see cref="ListView"/>: head, name and a bubble that fits its text or shows an emoji. The template's
/// sizes are those of the empty bubble, and the border of the bubble's sprite is the padding around the text.
/// </summary>
public partial class HeadDialogItem : Widget
{
    const float GrowSeconds = 0.3f;

    [Stored] protected PlayerHead HeadIcon;
    [Stored] protected Image Picture;
    [Stored] protected SceneObject Crown;
    [Stored] protected Label Content;
    [Stored] protected RectTransform BubbleRect;
    [Stored] protected VopiceInputAnimation InputAnimation;
    [Stored] protected ChatVoiceAnimation VoiceAnim;

    Vector2 _bubbleRectDefault, _textRectDefault, _picRectDefault, _reserveOffset, _bubbleReserveOffset;
    float _defaultHeight;

    public ListItem LoopListitem { get; private set; } = null!;

    /// <summary>The player that a tap on the head leads to; 0 for none.</summary>
    public long SayerId { get; private set; }

    protected virtual Vector2 EmojiSize => new(84);

    protected Button? BubbleButton => BubbleRect.Get<Button>();
    protected Button? PictureButton => Picture.Get<Button>();
    protected Button? HeadButton => HeadIcon.Get<Button>();

    ChatEmojiCfgs Emojis => Helper.getCfg<ChatEmojiCfgs>(AssetRoot);

    /// <summary>Call it once for a new list item, before its first refresh.</summary>
    public virtual void Initialize()
    {
        LoopListitem = Get<ListItem>()!;
        _reserveOffset = Vector2.Abs(BubbleRect.AnchoredPosition);
        _bubbleReserveOffset = BubbleText.Inset(Content, BubbleRect.Get<Image>()!);
        (_bubbleRectDefault, _textRectDefault, _picRectDefault) = (BubbleRect.Size, Content.RectTransform.Size, Picture.RectTransform.Size);
        _defaultHeight = Object.Rect!.Height;
        HeadButton?.Clicked.Add(OnHeadClick);
    }

    public void Refresh(long playerId)
    {
        SayerId = playerId;
        SetRoleInfo(playerId);
    }

    public void Refresh(FriendChatData chatInfo)
    {
        Refresh(chatInfo.SayerId);
        Display(chatInfo.Content, chatInfo.IsNew);
    }

    public void Refresh(RoomChatData chatInfo, bool isRoomOwner)
    {
        Refresh(chatInfo.SayerId);
        ShowCrown(isRoomOwner);
        Display(chatInfo.Content, chatInfo.IsNew);
    }

    public void Refresh(NoticeChatP chatInfo, bool isNew)
    {
        Refresh(chatInfo.PlayerId);
        Display(chatInfo.Info, isNew);
    }

    /// <param name="isNew">The bubble first grows to its size, and shows the text when it has.</param>
    public void Display(string display, bool isNew)
    {
        int emoji = ChatText.EmojiOf(display, Emojis.Length);
        ShowPicture(emoji > 0);
        if (emoji > 0)
        {
            DisplayEmoji(emoji);
            return;
        }

        float limit = LoopListitem.List!.RectTransform.Width - (2 * _reserveOffset.X + _bubbleReserveOffset.X);
        var textSize = Content.BubbleSize(display, limit);
        var bubbleSize = textSize + _bubbleReserveOffset;
        FitHeight(bubbleSize);
        if (isNew) Grow(bubbleSize, display, textSize);
        else
        {
            BubbleRect.Size = bubbleSize;
            SetText(display, textSize);
        }
    }

    public void DisplayEmoji(int emojiCode)
    {
        Picture.Sprite = Emojis[emojiCode]!.Picture.LoadSprite(AssetRoot);
        Picture.RectTransform.Size = EmojiSize;
        BubbleRect.Size = _bubbleRectDefault;
        FitHeight(_bubbleRectDefault);
    }

    public void SetRoleInfo(long playerId) => HeadIcon.Display(playerId);

    public void ShowCrown(bool show) => Crown.IsActive = show;

    /// <summary>Returns to the template's layout; the list calls it before the item shows another line.</summary>
    public virtual void Recycle()
    {
        SayerId = 0;
        BubbleRect.KillTweens();
        InputAnimation.Object.IsActive = VoiceAnim.Object.IsActive = Crown.IsActive = false;
        ShowPicture(false);
        SetText("", _textRectDefault);
        (BubbleRect.Size, Picture.RectTransform.Size) = (_bubbleRectDefault, _picRectDefault);
        Object.Rect!.Height = _defaultHeight;
    }

    /// <summary>Shows a picture as large as fits the template's size, with the bubble around it.</summary>
    protected void DisplayPicture(Sprite sprite)
    {
        ShowPicture(true);
        Picture.Sprite = sprite;
        var scale = _picRectDefault / sprite.NaturalSize;
        Picture.RectTransform.Size = sprite.NaturalSize * Math.Min(scale.X, scale.Y);
        BubbleRect.Size = Picture.RectTransform.Size + new Vector2(_bubbleReserveOffset.Y);
        FitHeight(BubbleRect.Size);
    }

    /// <summary>Scrolls to the end after the last line has grown.</summary>
    protected void KeepInView()
    {
        var list = LoopListitem.List!;
        if (LoopListitem.Index == list.Count - 1 && !list.IsDragging) list.MoveTo(int.MaxValue);
    }

    void ShowPicture(bool show) => (Picture.Object.IsActive, Content.Object.IsActive) = (show, !show);

    void FitHeight(Vector2 bubbleSize) => Object.Rect!.Height = Math.Max(bubbleSize.Y + _reserveOffset.Y, _defaultHeight);

    void SetText(string text, Vector2 size) => (Content.RectTransform.Size, Content.Text) = (size, text);

    void Grow(Vector2 bubbleSize, string text, Vector2 textSize) =>
        BubbleRect.SizeTo(bubbleSize, GrowSeconds).Ease(Ease.OutQuint).OnComplete(() =>
        {
            SetText(text, textSize);
            KeepInView();
        });

    void OnHeadClick()
    {
        if (SayerId == 0 || SayerId == Player.Current.PlayerId || ChatManager.Instance is not { IsVisible: true } manager) return;
        manager.ContactsPanel.FindFriend.DisplayAdd(SayerId);
    }
}

/// <summary>A line in the diary's chat room, where emoji are smaller.</summary>
public sealed partial class DiaryDialogItem : HeadDialogItem
{
    protected override Vector2 EmojiSize => new(50);
}
