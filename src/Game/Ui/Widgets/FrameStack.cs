namespace Kelvarin.Game;

/// <summary>The frames that the back key closes one after the other.</summary>
public static class FrameStack
{
    /// <summary>Before a scene goes.</summary>
    public static void Clear() { }
}
