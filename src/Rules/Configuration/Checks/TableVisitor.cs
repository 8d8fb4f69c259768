using System.Collections;
using System.Reflection;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>
/// A stored member of a row or of the table itself. The row is the owner, or the object around an owner that is only a value.
/// </summary>
public readonly record struct TableMember(object Owner, object Row, MemberInfo Info, object? Value)
{
    public string Name => Info.Name;

    public T? GetAttribute<T>() where T : Attribute => Info.GetCustomAttribute<T>();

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
public static class TableVisitor
{
    public static IEnumerable<TableMember> Members(object table) => Members(table, table);

    static IEnumerable<TableMember> Members(object owner, object row)
    {
        foreach (var member in Own(owner, row))
        {
            yield return member;
            foreach (object part in Parts(member.Value))
                foreach (var inner in Members(part, part is ValueType ? row : part)) yield return inner;
        }
    }

    static IEnumerable<TableMember> Own(object owner, object row)
    {
        foreach (var field in owner.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public))
            if (field.IsDefined(typeof(StoredAttribute))) yield return new(owner, row, field, field.GetValue(owner));
        if (!owner.GetType().IsValueType) yield break;
        foreach (var property in owner.GetType().GetProperties(BindingFlags.Instance | BindingFlags.Public))
            if (property.CanWrite) yield return new(owner, row, property, property.GetValue(owner));
    }

    static IEnumerable<object> Parts(object? value) => value switch
    {
        null or string => [],
        IDictionary map => map.Values.Cast<object?>().SelectMany(Parts),
        IEnumerable list => list.Cast<object?>().SelectMany(Parts),
        _ => value.GetType().Assembly == typeof(TableVisitor).Assembly && !value.GetType().IsEnum ? [value] : [],
    };
}
