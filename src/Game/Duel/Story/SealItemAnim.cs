namespace Script.UI.Diary;

/// <summary>A seal on a diary's cover, which can be torn off.</summary>
public sealed partial class SealItemAnim : Component
{
    const float Seconds = 0.5f;
    static readonly Vector2 _tornSize = new(-100, 84);

    /// <summary>The tab that says that the seal can be torn. It flies off with it.</summary>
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
        (Object.Rect!.SizeDelta, Object.IsActive, effect.Object.IsActive) = (_wholeSize, true, true);
    }
}
