namespace Kelvarin.Game;

// The layouts: which elements are visible, and where.
partial class SimpleMsgBox
{
    public enum MsgboxType
    {
        ChatCaution, ChatCancel, Reward, TitleHint, Egg, Sell, GoodsRwd, HeadRwd, GiftCode,
        InviteMatch, BeInvitedMatch, NpcSendGift, UnlockApp,
        SignEggFull, DiaryReward, NetException, Problem,
    }

    [Flags]
    enum Pieces
    {
        TextTitle = 1,
        ArtTitle = 2,
        ArrowTitle = 4,
        AnyTitle = TextTitle | ArtTitle | ArrowTitle,
        UpperText = 8,
        Picture = 16,
        SubPicture = 32,
        Number = 64,
        LeftNumber = 128,
        LowerText = 256,
        CodeInput = 512,
        Cancel = 1024,
        Confirm = 2048,
        Both = Cancel | Confirm,
    }

    /// <param name="Inset">The space above the contents, from the top of the box.</param>
    /// <param name="Gap">The spacing between the contents.</param>
    /// <param name="Buttons">The position of the button row, unless a long text pushes it down.</param>
    readonly record struct Layout(Pieces Shown, float Inset = 0, float Gap = 16, float Buttons = _btnParentPosYDefault);

    const float _btnParentPosYDefault = -300;

    /// <summary>What the template leaves free above the contents: the box's edge, and the title row if there is one.</summary>
    const float _edgeAbove = 54, _titleAbove = 60;

    /// <summary>The gap between contents and buttons, and the most that a long text can add to the box's height.</summary>
    const float _gapAboveButtons = 36, _maxGrowth = 800;
    const string ConfirmLabel = "确定", CancelLabel = "取消";

    static readonly Vector2 _adjustIconSize = new(220), _eggFrameSize = new(180);

    MsgboxType? _lastShowType;

    static Layout LayoutOf(MsgboxType type) => type switch
    {
        MsgboxType.ChatCaution or MsgboxType.Problem => new(Pieces.Picture | Pieces.LowerText | Pieces.Confirm, Gap: 30),
        MsgboxType.ChatCancel => new(Pieces.LowerText | Pieces.Both, Inset: 50, Buttons: -100),
        MsgboxType.Reward => new(Pieces.ArtTitle | Pieces.Picture | Pieces.Number | Pieces.Confirm),
        MsgboxType.TitleHint => new(Pieces.TextTitle | Pieces.LowerText | Pieces.Both, Inset: 100),
        MsgboxType.Egg => new(Pieces.TextTitle | Pieces.UpperText | Pieces.Picture | Pieces.SubPicture | Pieces.Both,
            Inset: 60, Buttons: -240),
        MsgboxType.Sell => new(Pieces.TextTitle | Pieces.UpperText | Pieces.Picture | Pieces.Number | Pieces.Both,
            Inset: 60, Buttons: -280),
        MsgboxType.GoodsRwd => new(Pieces.ArtTitle | Pieces.Picture | Pieces.LeftNumber | Pieces.LowerText | Pieces.Confirm, Inset: 80),
        MsgboxType.HeadRwd => new(Pieces.ArtTitle | Pieces.Picture | Pieces.LowerText | Pieces.Confirm, Inset: 60),
        MsgboxType.GiftCode => new(Pieces.TextTitle | Pieces.CodeInput | Pieces.Both, Inset: 100),
        MsgboxType.InviteMatch => new(Pieces.ArrowTitle | Pieces.LowerText | Pieces.Cancel, Inset: 100),
        MsgboxType.BeInvitedMatch => new(Pieces.ArrowTitle | Pieces.LowerText | Pieces.Both, Inset: 100),
        MsgboxType.NpcSendGift => new(Pieces.TextTitle | Pieces.Picture | Pieces.LowerText | Pieces.Confirm, Inset: 70),
        MsgboxType.UnlockApp => new(Pieces.TextTitle | Pieces.Picture | Pieces.LowerText | Pieces.Confirm, Inset: 40),
        MsgboxType.SignEggFull => new(Pieces.Picture | Pieces.LowerText | Pieces.Both, Gap: 30),
        MsgboxType.DiaryReward => new(Pieces.TextTitle | Pieces.Picture | Pieces.LowerText | Pieces.LeftNumber | Pieces.Confirm, Inset: 50),
        MsgboxType.NetException => new(Pieces.TextTitle | Pieces.Picture | Pieces.LowerText | Pieces.Both, Gap: 17),
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };

    /// <summary>Empty for questions, which follow a press that was heard.</summary>
    string SoundOf(MsgboxType type) => type switch
    {
        MsgboxType.Reward or MsgboxType.GoodsRwd or MsgboxType.HeadRwd or MsgboxType.NpcSendGift
            or MsgboxType.UnlockApp or MsgboxType.DiaryReward => _rewardSound,
        MsgboxType.ChatCaution or MsgboxType.Problem or MsgboxType.SignEggFull or MsgboxType.NetException => _refusalSound,
        MsgboxType.InviteMatch or MsgboxType.BeInvitedMatch => _invitationSound,
        _ => "",
    };

    /// <summary>Switches the layout. Selecting the current one again keeps the previous display's other changes.</summary>
    void ChangeSytle(MsgboxType type)
    {
        if (type == _lastShowType) return;
        if (_lastShowType == MsgboxType.NetException) _confirmBtn.SwapLook(_cancelBtn);
        _lastShowType = type;
        Arrange(LayoutOf(type));
        SetPlainLook();
        SetLookOf(type);
        MakeRoom();
    }

    void Arrange(in Layout layout)
    {
        var shown = layout.Shown;
        _boxTitle.IsActive = (shown & Pieces.AnyTitle) != 0;
        _textTitle.Object.IsActive = shown.HasFlag(Pieces.TextTitle);
        _artTitle.IsActive = shown.HasFlag(Pieces.ArtTitle);
        _arrowTitle.IsActive = shown.HasFlag(Pieces.ArrowTitle);
        _upperText.Object.IsActive = shown.HasFlag(Pieces.UpperText);
        _mainImg.Object.IsActive = shown.HasFlag(Pieces.Picture);
        _subImg.Object.IsActive = shown.HasFlag(Pieces.SubPicture);
        _numText.Object.IsActive = shown.HasFlag(Pieces.Number);
        _numLeftText.Object.IsActive = shown.HasFlag(Pieces.LeftNumber);
        _loweText.Object.IsActive = shown.HasFlag(Pieces.LowerText);
        _codeInput.Object.IsActive = shown.HasFlag(Pieces.CodeInput);
        _cancelBtn.Object.IsActive = shown.HasFlag(Pieces.Cancel);
        _confirmBtn.Object.IsActive = shown.HasFlag(Pieces.Confirm);
        _boxLayout.Spacing = layout.Gap;
        SetInset(layout.Inset);
    }

    void SetInset(float inset) =>
        _boxLayout.Padding = _boxLayout.Padding with { Top = inset - (_boxTitle.IsActive ? _titleAbove : _edgeAbove) };

    void SetPlainLook()
    {
        _textTitle.Color = Color.White;
        _textTitle.FontSize = _textTitle.ResizeTextMaxSize = 72;
        _upperText.FontStyle = FontStyle.Normal;
        _mainImg.PreserveAspect = false;
        (_loweText.Alignment, _loweText.FontStyle) = (Alignment.Center, FontStyle.Normal);
        _loweText.FontSize = _loweText.ResizeTextMaxSize = 36;
        (_loweText.LineSpacing, _loweText.SupportRichText) = (1, false);
        (_confirmText.Text, _cancelText.Text) = (ConfirmLabel, CancelLabel);
        _cancelBtn.Get<Image>()!.Sprite = _cancelDefaultSprite;
        _boxBkg.Sprite = _cfg.ChatBkgSprite.LoadSprite(this);
        _boxBkg.SetNativeSize();
    }

    void SetLookOf(MsgboxType type)
    {
        switch (type)
        {
            case MsgboxType.ChatCaution or MsgboxType.Problem or MsgboxType.SignEggFull:
                SetPicture(_cfg.ArtCaution.LoadSprite(this));
                break;
            case MsgboxType.TitleHint:
                (_loweText.LineSpacing, _loweText.SupportRichText) = (1.4f, true);
                break;
            case MsgboxType.Egg or MsgboxType.Sell:
                _boxBkg.Sprite = _cfg.EggBkgSprite.LoadSprite(this);
                _boxBkg.RectTransform.Size = _boxBkg.RectTransform.Size with { Y = 480 };
                _upperText.FontStyle = FontStyle.Bold;
                if (type == MsgboxType.Egg) SetPicture(_cfg.EggFrameSprite.LoadSprite(this), _eggFrameSize);
                break;
            case MsgboxType.GiftCode:
                _textTitle.Color = Color.Parse("#FFB454");
                break;
            case MsgboxType.UnlockApp:
                _textTitle.FontSize = _textTitle.ResizeTextMaxSize = 60;
                _loweText.FontStyle = FontStyle.Bold;
                break;
            case MsgboxType.NetException:
                // Its confirm button quits the game, so the way back has the main colour.
                _confirmBtn.SwapLook(_cancelBtn);
                _loweText.FontSize = _loweText.ResizeTextMaxSize = 40;
                _loweText.LineSpacing = 1.5f;
                break;
        }
    }

    /// <summary>Sets the text. A long text makes the box taller, and shrinks only if it would leave the screen.</summary>
    void SetMessage(string text)
    {
        _loweText.Text = text;
        MakeRoom();
    }

    void MakeRoom()
    {
        if (_lastShowType is not { } type) return;
        float buttons = LayoutOf(type).Buttons;
        PlaceButtons(buttons);
        if (!_loweText.Object.IsActiveInTree) return;
        var area = _loweText.RectTransform;
        area.ForceLayout();
        _loweText.CalculateSize(_loweText.Text, area.Width, out _, out float wanted);
        if (wanted > area.Height) PlaceButtons(buttons - Math.Min(wanted - area.Height, _maxGrowth));
    }

    /// <summary>Positions the buttons below the contents and centres the box on the screen.</summary>
    void PlaceButtons(float place)
    {
        _btnParent.Transform.LocalPosition = new(0, place, 0);
        var contents = _boxBkg.RectTransform;
        var first = _boxTitle.IsActive ? _boxTitle.Rect! : contents;
        float top = first.LocalPosition.Y + first.Rect.YMax;
        float row = _btnParent.Rect!.Rect.YMax;
        float floor = contents.LocalPosition.Y + contents.Rect.Y;
        _boxLayout.Padding = _boxLayout.Padding with { Bottom = place + row + _gapAboveButtons - floor };
        _mainContent.Rect!.AnchoredPosition = new(0, -(top + place - row) / 2);
    }

    /// <param name="size">Null uses the sprite's natural size.</param>
    void SetPicture(Sprite sprite, Vector2? size = null)
    {
        _mainImg.Sprite = sprite;
        var room = size ?? sprite.NaturalSize;
        var element = _mainImg.Object.Require<LayoutElement>();
        (element.MinWidth, element.PreferredWidth, element.MinHeight, element.PreferredHeight) = (room.X, room.X, room.Y, room.Y);
    }
}
