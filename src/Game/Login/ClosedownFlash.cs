namespace Script.UI.Login;

/// <summary>A screen that is switched off: two black halves meet, and a last light goes out between them.</summary>
public partial class ClosedownFlash : MutexShowItem
{
    [Stored] public RectTransform BlackOne, BlackTwo;
    [Stored] public SceneObject LightImage;

    /// <summary>Seconds until the halves meet.</summary>
    [Stored] public float Duration = 0.5f;

    public Action? onPlayEnd;

    protected override void OnFirstFrame()
    {
        int h = Screen.Height;
        BlackOne.MoveYTo(h / -2, Duration).Ease(Ease.InQuart);
        BlackTwo.MoveYTo(h / 2, Duration).Ease(Ease.InQuart).OnComplete(() =>
        {
            LightImage.IsActive = true;
            // The animation may be missing or broken; role creation continues without it.
            if (LightImage.Get<FrameAnimation>() is { } light) light.Play(onPlayEnd);
            else onPlayEnd?.Invoke();
        });
    }
}
