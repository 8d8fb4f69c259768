namespace Kelvarin.Engine;

/// <summary>The content build finds <see cref="ChildAttribute{T}"/> of any kind by this.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public abstract class ChildAttribute(Type component, int[] way) : Attribute
{
    public Type Component => component;
    public IReadOnlyList<int> Path => way;
}

/// <summary>
/// Says that code finds a T by number, so that the content build can insist on it: below a component's own object, or below the one that a
/// stored member points to. <c>[Child&lt;Label&gt;(0, 1)]</c> is the second child of the first; any object is a <see cref="Transform"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public sealed class ChildAttribute<T>(params int[] way) : ChildAttribute(typeof(T), way) where T : Component;
