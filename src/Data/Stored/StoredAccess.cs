using System.ComponentModel;

namespace Kelvarin.Data;

/// <summary>A visitor for one member. Generated code passes it the field, or a copy of a property's value.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public abstract class StoredAccess
{
    /// <summary>Returns true if it changed the value, so that a property must be written back.</summary>
    public bool Member<T>(ref T member)
    {
        if (this is TypedAccess<T> typed) return typed.Access(ref member);
        return this is BoxedAccess boxed && boxed.Access(ref member);
    }
}

sealed class BoxedAccess : StoredAccess
{
    public object? Value;
    public bool Sets;

    public bool Access<T>(ref T member)
    {
        if (Sets) member = (T)Value!;
        else Value = member;
        return Sets;
    }
}

sealed class TypedAccess<T> : StoredAccess
{
    [ThreadStatic] public static TypedAccess<T>? Shared;

    public T Value = default!;
    public bool Sets, Done;

    public bool Access(ref T member)
    {
        Done = true;
        if (Sets) member = Value;
        else Value = member;
        return Sets;
    }
}
