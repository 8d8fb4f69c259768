namespace Kelvarin.Data;

/// <summary>
/// Marks a field or property of a partial type as stored. On a type, it stores only the type's name and, for a record, its constructor
/// parameters. Types derived from a stored type don't need it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class StoredAttribute : Attribute;

/// <summary>
/// Sets the name used in stored data, when the name in code clashes or has changed. Data written under an alias stays readable.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class StoredNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
    public string[] Aliases { get; set; } = [];
}
