namespace Kelvarin.Game;

/// <summary>
/// Marks a type parameter whose class is instantiated from the template that has its stored name. The content build finds every call
/// of such a method and fails if that template is missing or lacks the component on its root.
/// </summary>
[AttributeUsage(AttributeTargets.GenericParameter)]
public sealed class FromTemplateAttribute : Attribute;
