namespace Kelvarin.Game;

/// <summary>A toast: <c>FlyTip.Show("已保存");</c> A new toast replaces the visible one.</summary>
[Child<Label>(0, 1)]
public partial class FlyTip : AssetRootWidget
{
    const float _defaultShowTime = 2, _defaultAnchorPosY = 100, _defaultAnimDuration = 0.4f, _fadeTime = 0.15f;

    /// <summary>The width at which the text wraps.</summary>
    const float _textWidth = 780;

    [Stored, Sound] string _audio = "", _refusalAudio = "";

    RectTransform _hintRect = null!;
    Label _hintText = null!;
    Tween _anim;

    public static FlyTip Instance => CanvasHelper.Popup<FlyTip>(static tip => tip.Initialize());

    /// <param name="sound">Replaces the toast's own sound.</param>
    public static void Show(string hint, string? sound = null) => Instance.ShowFlyTip(hint, sound ?? Instance._audio);

    /// <summary>Shows why something can't be done, and sounds like it.</summary>
    public static void Refuse(string hint) => Show(hint, Instance._refusalAudio);

    void Initialize()
    {
        _hintRect = Object.Child(0).Rect!;
        _hintText = _hintRect.GetChildComponent<Label>(1)!;
        var group = _hintRect.Object.Require<CanvasGroup>();
        _anim = this.Sequence()
            .Append(_hintRect.MoveYTo(_defaultAnchorPosY, _defaultAnimDuration).Ease(Ease.OutQuint)).Join(group.FadeTo(1, _fadeTime))
            .Insert(_defaultShowTime - _fadeTime, group.FadeTo(0, _fadeTime))
            .Append(() => Object.IsActive = false)
            .KeepAlive().Pause();
    }

    void ShowFlyTip(string hint, string sound)
    {
        if (sound != "") AudioManager.PlayNoWait(AudioChannelType.Foreground, sound);
        Object.MoveToFront();
        _hintText.SupportRichText = TextHelper.IsRichText(hint);
        _hintText.Text = hint;
        var room = _hintText.Object.Require<LayoutElement>();
        room.PreferredWidth = Math.Min(_hintText.Layout.PreferredWidth, _textWidth);
        Object.IsActive = true;
        // While a scene is loading, the toast waits for its canvas. Its time must not run out meanwhile.
        if (Object.IsActiveInTree) _anim.Restart();
    }

    /// <summary>Starts the animation; the toast may have been waiting for the next scene's canvas.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        _anim.Restart();
    }
}
