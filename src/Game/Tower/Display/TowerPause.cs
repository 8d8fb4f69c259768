namespace Script.UI.BabelTowers;

/// <summary>Stops the game and offers to give up. It also opens when the window is minimized.</summary>
public sealed partial class TowerPause : Component
{
    [Stored] Button _pauseBtn, _resumeBtn;
    [Stored] SceneObject _pausePanel;

    protected override void OnCreate()
    {
        _pauseBtn.Clicked.Add(() => SetPaused(true));
        _resumeBtn.Clicked.Add(() => SetPaused(false));
    }

    protected override void OnMinimized() => SetPaused(true);

    void SetPaused(bool isPaused)
    {
        // The death banner and the victory screen have their own ways out.
        if (isPaused && BabelTower.Instance is not { IsWon: false, Player.IsAlive: true }) return;
        _pausePanel.IsActive = isPaused;
        World.Clock.Scale = isPaused ? 0 : 1;
        World.Part<SoundMixer>().IsPaused = isPaused;
    }
}
