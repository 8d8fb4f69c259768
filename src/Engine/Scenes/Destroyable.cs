using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Something of the scene that can be destroyed while others still keep a reference to it.</summary>
public abstract class Destroyable : IStoredReference
{
    /// <summary>True from the moment of its destruction on. Ask through <see cref="DestroyableExtensions.Live"/>.</summary>
    public bool IsDestroyed { get; private protected set; }
}

public static class DestroyableExtensions
{
    /// <summary>The thing itself, or null when it was destroyed: <c>_last.Live()?.Hide()</c>.</summary>
    public static T? Live<T>(this T? thing) where T : Destroyable => thing is { IsDestroyed: false } ? thing : null;
}
