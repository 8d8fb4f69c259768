using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Base of scene objects and components, which can be destroyed while others still refer to them.</summary>
public abstract class Destroyable : IStoredReference
{
    /// <summary>True from the moment it is destroyed. Usually checked through <see cref="DestroyableExtensions.Live"/>.</summary>
    public bool IsDestroyed { get; private protected set; }
}

public static class DestroyableExtensions
{
    /// <summary>Returns the reference, or null if it was destroyed: <c>_last.Live()?.Hide()</c>.</summary>
    public static T? Live<T>(this T? reference) where T : Destroyable => reference is { IsDestroyed: false } ? reference : null;
}
