namespace Kelvarin.Game.Fight;

/// <summary>Stops the fight when the window is minimized or loses the focus, until the player taps.</summary>
public sealed partial class FightPause : Component
{
    [Stored] SceneObject _pausePanel;
    [Stored] Button _resumeBtn;

    protected override void OnCreate() => _resumeBtn.Clicked.Add(() => SetPaused(false));

    protected override void OnMinimized() => SetPaused(true);

    protected override void OnFrame()
    {
        foreach (ref readonly var input in World.Input.Events)
            if (input.Kind == InputEventKind.FocusLost) SetPaused(true);
    }

    void SetPaused(bool isPaused)
    {
        if (isPaused && Loader.Fight.State is not (FightState.Wait or FightState.Running)) return;
        _pausePanel.IsActive = isPaused;
        World.Clock.Scale = isPaused ? 0 : 1;
        World.Part<SoundMixer>().IsPaused = isPaused;
    }
}
