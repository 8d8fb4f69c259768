namespace Kelvarin.Game;

/// <summary>A game in real time, which a <see cref="GamePause"/> on the same object can stop.</summary>
public interface IPausable
{
    /// <summary>Whether a player who looks away now could lose something.</summary>
    bool IsInPlay { get; }

    /// <summary>The game has stopped its own time, as at the end of a round.</summary>
    bool IsStopped => false;
}

/// <summary>
/// Stops a real-time game, its clock and its sounds: from the moment when the window is minimized or loses the focus until the player goes
/// on, and while an explanation is open.
/// </summary>
public sealed partial class GamePause : Component
{
    [Stored] SceneObject _pausePanel;
    [Stored] Button _resumeBtn;

    /// <summary>Null in a game that has no button for it.</summary>
    [Stored] Button? _pauseBtn;
    [Stored] SceneObject[] _explanations = [];

    IPausable _game = null!;

    /// <summary>Each reason counts by itself, so the end of one never starts a game that another one holds.</summary>
    bool IsHeld => _game.IsStopped || _pausePanel.IsActive || Array.Exists(_explanations, static panel => panel.IsActive);

    protected override void OnCreate()
    {
        _game = Get<IPausable>()!;
        _pauseBtn?.Clicked.Add(Pause);
        _resumeBtn.Clicked.Add(() => _pausePanel.IsActive = false);
    }

    protected override void OnMinimized() => Pause();

    protected override void OnFrame()
    {
        if (!World.Input.HasFocus) Pause();
        SetHeld(IsHeld);
    }

    protected override void OnDisable() => SetHeld(false);

    void Pause()
    {
        if (_game.IsInPlay && !IsHeld) _pausePanel.IsActive = true;
    }

    void SetHeld(bool isHeld)
    {
        World.Clock.Scale = isHeld ? 0 : 1;
        World.Part<SoundMixer>().IsPaused = isHeld;
    }
}
