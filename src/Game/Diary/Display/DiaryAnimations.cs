namespace Script.UI.Diary;

/// <summary>A seal on a diary's cover, which can be torn off.</summary>
public sealed partial class SealItemAnim : Component
{
    const float Seconds = 0.5f;
    static readonly Vector2 _tornSize = new(-100, 84);

    /// <summary>The scraps that fly while it is torn.</summary>
    [Stored] Transform effect;

    Vector2 _wholeSize;

    protected override void OnCreate() => _wholeSize = Object.Rect!.SizeDelta;

    protected override void OnWake() => effect.Object.IsActive = true;

    public void StartAnim()
    {
        var rect = Object.Rect!;
        effect.Object.IsActive = true;
        this.TweenTo(() => rect.SizeDelta, size => rect.SizeDelta = size, _tornSize, Seconds)
            .OnComplete(() => effect.Object.IsActive = false);
        Get<Image>()!.FadeTo(0, Seconds).OnComplete(() => Object.IsActive = false);
    }

    /// <summary>Puts a whole seal on the next diary.</summary>
    public void Restore()
    {
        this.KillTweens();
        Get<Image>()!.KillTweens();
        Get<Image>()!.Color = Color.White;
        (Object.Rect!.SizeDelta, Object.IsActive) = (_wholeSize, true);
    }
}

/// <summary>What the diary shows where its story isn't available: back to the launcher, or to the game's page.</summary>
public sealed partial class NoSignal : Component
{
    [Stored, Child<Image>(0)] Button _backBtn, _jumpBtn;

    protected override void OnWake()
    {
        _backBtn.Clicked.Add(static () => LoadScene.Load(LoadScene.DiaryLaunch));
        _jumpBtn.Clicked.Add(static () => WebPage.Show(DiaryScene.Current.DiaryCfs.BookingUrl));
        foreach (var button in (Button[])[_backBtn, _jumpBtn])
        {
            var highlight = button.Object.GetChildComponent<Image>(0)!;
            var trigger = button.Object.Require<EventTrigger>();
            trigger.On(PointerEventKind.Down).Add(_ => highlight.IsEnabled = true);
            trigger.On(PointerEventKind.Up).Add(_ => highlight.IsEnabled = false);
        }
    }
}

/// <summary>An overlay that hides itself until it is started, and again when it is tapped.</summary>
public sealed partial class DiaryOverAnim : Component
{
    protected override void OnWake()
    {
        Get<Button>()!.Clicked.Add(() => Object.IsActive = false);
        Object.IsActive = false;
    }

    public void StartAnim() => Object.IsActive = true;
}
