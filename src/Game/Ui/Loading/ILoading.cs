namespace Kelvarin.Game;

/// <summary>
/// What is seen while scenes change. It is a component of an object that survives the change; a switch that ends early destroys that
/// object.
/// </summary>
public interface ILoading
{
    void Display();

    /// <summary>Called when the new scene is awake; ends when the screen has gone.</summary>
    Task OnCompleted();
}

/// <summary>Makes the loading screen of one switch.</summary>
/// <param name="completedWaiter">What the screen waits for after the scene is awake; none: nothing more.</param>
public delegate ILoading LoadingCreator(AsyncCompletedWaiter? completedWaiter);
