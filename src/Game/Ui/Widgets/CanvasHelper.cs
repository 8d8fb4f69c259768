namespace Kelvarin.Game;

/// <summary>The canvas of the scene.</summary>
public static class CanvasHelper
{
    /// <summary>Before a scene goes.</summary>
    public static void Clear() { }
}
