namespace Kelvarin.Game;

/// <summary>The player who is logged in.</summary>
public static partial class Player
{
    /// <summary>A screen opened that says whether the player counts as idle.</summary>
    public static void PushIdle(bool isIdle) { }

    /// <summary>It closed: what the one before said holds again.</summary>
    public static void PopIdle() { }
}
