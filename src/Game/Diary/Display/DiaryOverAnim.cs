namespace Script.UI.Diary;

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
