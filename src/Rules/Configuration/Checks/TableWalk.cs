/*
 * Lists by reflection what a table stores, including the members of objects nested in it. Members
 * asks Own for the direct members of an object, then Parts for the objects inside each value, and
 * calls itself on those. The sequence is lazy, so values are read while the caller enumerates.
 */
using System.Collections;
using System.Reflection;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A stored member of a row or of the table itself.</summary>
public readonly record struct TableMember(object Owner, MemberInfo Info, object? Value)
{
    public string Name => Info.Name;

    public T? Mark<T>() where T : Attribute => Info.GetCustomAttribute<T>();

    /// <summary>The texts in the member, whether it is one text, a list or a map of them.</summary>
    public IEnumerable<string> Texts => Value switch
    {
        string text => [text],
        IDictionary map => map.Values.OfType<string>(),
        IEnumerable<string> list => list,
        _ => [],
    };
}

/// <summary>Visits everything that a table stores.</summary>
public static class TableWalk
{
    /// <summary>
    /// A member comes before the members of its parts: for DiaryCfgs, "_table" comes first, then
    /// the members of its first DiaryCfg. The recursion ends only where values have no further
    /// parts, so stored objects must not contain themselves.
    /// </summary>
    public static IEnumerable<TableMember> Members(object table)
    {
        foreach (var member in Own(table))
        {
            yield return member;
            foreach (object part in Parts(member.Value))
                foreach (var inner in Members(part)) yield return inner;
        }
    }

    static IEnumerable<TableMember> Own(object owner)
    {
        // Public fields count only with the Stored attribute. Public properties need no attribute,
        // only a setter, and are skipped for value types.
        foreach (var field in owner.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public))
            if (field.IsDefined(typeof(StoredAttribute))) yield return new(owner, field, field.GetValue(owner));
        if (!owner.GetType().IsValueType) yield break;
        foreach (var property in owner.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (property.CanWrite) yield return new(owner, property, property.GetValue(owner));
    }

    /// <summary>
    /// The order of the cases matters. A string is also a sequence, and a map enumerated as a plain
    /// sequence would give key and value pairs, which are dropped because their type belongs to
    /// another assembly. Lists within lists are flattened.
    /// </summary>
    static IEnumerable<object> Parts(object? value) => value switch
    {
        null or string => [],
        IDictionary map => map.Values.Cast<object?>().SelectMany(Parts),
        IEnumerable list => list.Cast<object?>().SelectMany(Parts),
        _ => value.GetType().Assembly == typeof(TableWalk).Assembly && !value.GetType().IsEnum ? [value] : [],
    };
}
