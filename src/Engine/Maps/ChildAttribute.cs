namespace Kelvarin.Engine;

/// <summary>Non-generic base of <see cref="ChildAttribute{T}"/>, through which the content build finds it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public abstract class ChildAttribute(Type component, int[] path) : Attribute
{
    public Type Component => component;
    public IReadOnlyList<int> Path => path;
}

/// <summary>
/// Declares that code looks up a T by child index, so that the content build can check it. The path starts at the component's own object,
/// or at the object that the marked member refers to. <c>[Child&lt;Label&gt;(0, 1)]</c> is the second child of the first child; use
/// <see cref="Transform"/> to accept any object.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public sealed class ChildAttribute<T>(params int[] path) : ChildAttribute(typeof(T), path) where T : Component;
