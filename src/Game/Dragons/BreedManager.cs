namespace Kelvarin.Game;

/// <summary>The scene in which a dragon is cared for.</summary>
public static class BreedManager
{
    /// <summary>The dragon that the scene shows when it opens.</summary>
    public static int DragonId { get; set; }
}
