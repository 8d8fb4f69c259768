using System.Runtime.CompilerServices;

namespace Kelvarin.Data;

/// <summary>
/// Deep-copies stored members. One instance serves a whole tree, so a value shared by two members is shared in the copy too.
/// </summary>
public abstract class StoredCopy
{
    /// <summary>Returns a deep copy of a value, such as a table row that is to be modified. References keep their targets.</summary>
    public static T Of<T>(T value) where T : class, IStored => new ValueCopy().Object(value)!;

    sealed class ValueCopy : StoredCopy
    {
        protected override IStoredReference Resolve(IStoredReference original) => original;
    }

    readonly Dictionary<object, object> _made = new(ReferenceEqualityComparer.Instance);
    int _depth;

    /// <summary>Maps a reference: to its copy if the object is inside the tree, otherwise to itself.</summary>
    protected abstract IStoredReference Resolve(IStoredReference original);

    /// <summary>Registers a copy before its members are filled, so that cycles are preserved.</summary>
    internal void Begin(object source, object target)
    {
        if (source is not IStoredReference) _made[source] = target;
    }

    public T? Reference<T>(T? original) where T : class =>
        original is null ? null : Unsafe.As<T>(Resolve((IStoredReference)(object)original));

    /// <summary>Copies an owned value into a new object with the same stored members.</summary>
    public T? Object<T>(T? original) where T : class
    {
        if (original is IStoredReference reference) return Unsafe.As<T>(Resolve(reference));
        if (original is not IStored) return original;
        if (_made.TryGetValue(original, out object? made)) return Unsafe.As<T>(made);
        StoredReader.IncreaseDepth(ref _depth);
        made = StoredType.Of(original).Create();
        _made[original] = made;
        ((IStored)made).CopyFrom(original, this);
        _depth--;
        return Unsafe.As<T>(made);
    }

    public T Struct<T>(T original) where T : struct, IStored
    {
        var made = new T();
        made.CopyFrom(original, this);
        return made;
    }

    public T? Optional<T>(T? original, Func<StoredCopy, T, T> one) where T : struct => original is { } value ? one(this, value) : null;

    public static T[]? Plain<T>(T[]? original) => (T[]?)original?.Clone();
    public static List<T>? Plain<T>(List<T>? original) => original is null ? null : [.. original];

    public T[]? Array<T>(T[]? original, Func<StoredCopy, T, T> element)
    {
        if (original is null) return null;
        var made = new T[original.Length];
        for (int i = 0; i < made.Length; i++) made[i] = element(this, original[i]);
        return made;
    }

    public List<T>? List<T>(List<T>? original, Func<StoredCopy, T, T> element)
    {
        if (original is null) return null;
        var made = new List<T>(original.Count);
        foreach (var value in original) made.Add(element(this, value));
        return made;
    }

    public HashSet<T>? Set<T>(HashSet<T>? original, Func<StoredCopy, T, T> element)
    {
        if (original is null) return null;
        var made = new HashSet<T>(original.Count);
        foreach (var value in original) made.Add(element(this, value));
        return made;
    }

    public Dictionary<TKey, TValue>? Map<TKey, TValue>(
        Dictionary<TKey, TValue>? original, Func<StoredCopy, TKey, TKey> key, Func<StoredCopy, TValue, TValue> value)
        where TKey : notnull
    {
        if (original is null) return null;
        var made = new Dictionary<TKey, TValue>(original.Count);
        foreach (var (k, v) in original) made.Add(key(this, k), value(this, v));
        return made;
    }

    /// <summary>For members whose type is a type parameter.</summary>
    public T Any<T>(T original) => typeof(T).IsValueType ? original : (T)Object<object>(original)!;
}
