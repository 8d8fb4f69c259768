namespace Kelvarin.Game;

/// <summary>A loading screen. Its object survives the scene switch, and is destroyed if the switch is cancelled.</summary>
public interface ILoading
{
    void Display();

    /// <summary>Called when the new scene is awake; completes when the loading screen has disappeared.</summary>
    Task OnCompleted();
}

/// <summary>Creates the loading screen of one switch.</summary>
/// <param name="completedWaiter">An extra signal to wait for after the scene is awake, or null.</param>
public delegate ILoading LoadingCreator(AsyncCompletedWaiter? completedWaiter);
