namespace Kelvarin.Data;

/// <summary>One stored member of a type, with access to it in any object of that type.</summary>
public sealed class StoredMember(StoredType owner, int index, string name, string[] aliases, Type type)
{
    public StoredType Owner => owner;

    /// <summary>Its index in the stored order.</summary>
    public int Index => index;
    public string Name => name;

    /// <summary>Former names.</summary>
    public IReadOnlyList<string> Aliases => aliases;
    public Type Type => type;

    /// <summary>The element type of an array or list; otherwise null.</summary>
    public Type? ElementType { get; } =
        type.IsArray ? type.GetElementType()
            : type.IsGenericType && type.GenericTypeArguments.Length == 1 && !type.IsValueType ? type.GenericTypeArguments[0]
            : null;

    public object? Get(object target)
    {
        var access = new BoxedAccess();
        ((IStored)target).Access(index, access);
        return access.Value;
    }

    /// <summary>Sets the member through its setter, if it has one. The value must be of the member's own type or derived from it.</summary>
    public void Set(object target, object? value)
    {
        if (value is null ? type.IsValueType && Nullable.GetUnderlyingType(type) is null : !type.IsInstanceOfType(value))
            throw new ArgumentException($"{owner}.{name} is a {type.Name}; it can't hold {value ?? "null"}");
        ((IStored)target).Access(index, new BoxedAccess { Value = value, Sets = true });
    }

    /// <summary>Sets a value-type member without boxing, for animations that do so every frame.</summary>
    public void Set<T>(object target, T value) where T : struct
    {
        var access = TypedAccess<T>.Shared ??= new TypedAccess<T>();
        access.Value = value;
        access.Sets = true;
        access.Done = false;
        ((IStored)target).Access(index, access);
        if (!access.Done) throw new ArgumentException($"{owner}.{name} is a {type.Name}; it can't hold {value}");
    }

    public T Get<T>(object target) where T : struct
    {
        var access = TypedAccess<T>.Shared ??= new TypedAccess<T>();
        access.Sets = access.Done = false;
        ((IStored)target).Access(index, access);
        return access.Done ? access.Value : throw new ArgumentException($"{owner}.{name} is a {type.Name}, not a {typeof(T).Name}");
    }

    public override string ToString() => $"{owner}.{name}";
}
