namespace Script.UI.Diary;

/// <summary>What the diary shows where its story isn't available: back to the launcher, or to the game's page.</summary>
public sealed partial class NoSignal : Component
{
    [Stored, Child<Image>(0)] Button _backBtn, _jumpBtn;

    protected override void OnWake()
    {
        _backBtn.Clicked.Add(static () => LoadScene.Load(LoadScene.DiaryLaunch));
        _jumpBtn.Clicked.Add(static () => AboutPage.Show(DiaryScene.Current.DiaryCfs));
        foreach (var button in (Button[])[_backBtn, _jumpBtn])
        {
            var highlight = button.Object.GetChildComponent<Image>(0)!;
            var trigger = button.Object.Require<EventTrigger>();
            trigger.On(PointerEventKind.Down).Add(_ => highlight.IsEnabled = true);
            trigger.On(PointerEventKind.Up).Add(_ => highlight.IsEnabled = false);
        }
    }
}
