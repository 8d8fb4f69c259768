namespace Kelvarin.Game;

/// <summary>A toast: <c>FlyTip.Show("已保存");</c> It stays as long as its text takes to read, or until the next one.</summary>
[Child<Label>(0, 1)]
public partial class FlyTip : AssetRootWidget
{
    const float _defaultAnchorPosY = 100, _defaultAnimDuration = 0.4f, _fadeTime = 0.15f;

    /// <summary>The width at which the text wraps.</summary>
    const float _textWidth = 780;

    [Stored, Sound] string _audio = "", _refusalAudio = "";

    RectTransform _hintRect = null!;
    Label _hintText = null!;
    CanvasGroup _group = null!;
    Tween _anim;

    public static FlyTip Instance => CanvasHelper.Popup<FlyTip>();

    /// <param name="sound">Replaces the toast's own sound.</param>
    public static void Show(string hint, string? sound = null) => Instance.ShowFlyTip(hint, sound ?? Instance._audio);

    /// <summary>Shows why something can't be done, and sounds like it.</summary>
    public static void Refuse(string hint) => Show(hint, Instance._refusalAudio);

    protected override void OnCreate()
    {
        _hintRect = Object.Child(0).Rect!;
        _hintText = _hintRect.GetChildComponent<Label>(1)!;
        _group = _hintRect.Object.Require<CanvasGroup>();
    }

    void ShowFlyTip(string hint, string sound)
    {
        if (sound != "") AudioManager.PlayNoWait(AudioChannelType.Foreground, sound);
        Object.MoveToFront();
        _hintText.SupportRichText = TextHelper.IsRichText(hint);
        _hintText.Text = hint;
        var room = _hintText.Object.Require<LayoutElement>();
        room.PreferredWidth = Math.Min(_hintText.Layout.PreferredWidth, _textWidth);
        if (Object.IsActiveInTree) Play();
        else Object.IsActive = true;
    }

    /// <summary>Also when a scene has loaded: the toast waits for its canvas, and its time must not run out meanwhile.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        Play();
    }

    void Play()
    {
        _anim.Kill();
        (_hintRect.AnchoredPosition, _group.Alpha) = (_hintRect.AnchoredPosition with { Y = 0 }, 0);
        _anim = this.Sequence()
            .Append(_hintRect.MoveYTo(_defaultAnchorPosY, _defaultAnimDuration).Ease(Ease.OutQuint)).Join(_group.FadeTo(1, _fadeTime))
            .Insert(TextHelper.ReadingTime(_hintText.Text) - _fadeTime, _group.FadeTo(0, _fadeTime))
            .Append(() => Object.IsActive = false);
    }
}
