namespace Kelvarin.Game;

/// <summary>A placeholder for the player's seat in a tutorial battle, with the members that guides call.</summary>
public static class TutorialAgent
{
    /// <summary>The kind of event that a guide is waiting for.</summary>
    public static WaitingOpType WaitOpType { get; set; }

    /// <summary>The seat signals it once for each event of <see cref="WaitOpType"/> that has been played.</summary>
    public static AsyncCompletedWaiter? CardOpWaiter { get; set; }
}
