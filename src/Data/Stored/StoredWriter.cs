using System.ComponentModel;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Kelvarin.Data;

/// <summary>Writes stored values. Only generated code calls it directly; use <see cref="Serializer"/> instead.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class StoredWriter(StoredLinker? link = null)
{
    readonly Dictionary<object, int> _objects = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<string, int> _types = [];
    readonly List<string> _header = [];
    byte[] _data = new byte[1024];
    int _at, _depth;

    /// <summary>Returns the form byte, the header, and everything written so far.</summary>
    internal byte[] ToArray(byte form)
    {
        var body = _data.AsSpan(0, _at);
        _data = new byte[256];
        _at = 0;
        Raw(form);
        Count(_header.Count / 2);
        foreach (string text in _header) Text(text);
        byte[] all = new byte[_at + body.Length];
        _data.AsSpan(0, _at).CopyTo(all);
        body.CopyTo(all.AsSpan(_at));
        return all;
    }

    public void Raw<T>(T value) where T : unmanaged
    {
        int size = Unsafe.SizeOf<T>();
        Unsafe.WriteUnaligned(ref Grow(size), value);
    }

    public void Time(DateTime value) => Raw(value.ToBinary());

    public void Text(string? value)
    {
        if (value is null)
        {
            Count(0);
            return;
        }
        int size = Encoding.UTF8.GetByteCount(value);
        Count(size + 1);
        if (size > 0) Encoding.UTF8.GetBytes(value, MemoryMarshal.CreateSpan(ref Grow(size), size));
    }

    /// <summary>Writes a varint: seven bits per byte, lowest first.</summary>
    public void Count(int value)
    {
        uint rest = (uint)value;
        for (; rest > 127; rest >>= 7) Raw((byte)(rest | 128));
        Raw((byte)rest);
    }

    public void Reference(object? target)
    {
        if (target is null)
        {
            Count(0);
            return;
        }
        if (link is null) throw new StoredException($"{target.GetType()} can't be stored here: it is a reference, and no linker was given");
        var (id, name) = link((IStoredReference)target);
        if (name is null) Count(id + 2);
        else
        {
            Count(1);
            Text(name);
        }
    }

    public void Object(object? value)
    {
        if (value is null)
        {
            Count(0);
            return;
        }
        if (StoredPrimitive.Write(this, value)) return;
        if (_objects.TryGetValue(value, out int known))
        {
            Count(1);
            Count(known);
            return;
        }
        _objects.Add(value, _objects.Count);
        StoredReader.IncreaseDepth(ref _depth);
        var type = StoredType.Of(value);
        TypeTag(type.Name, type.Layout);
        ((IStored)value).Write(this);
        _depth--;
    }

    public void Struct<T>(T value) where T : struct, IStored
    {
        var type = StoredTypeOf<T>.Type;
        TypeTag(type.Name, type.Layout);
        value.Write(this);
    }

    internal void TypeTag(string name, string layout)
    {
        if (!_types.TryGetValue(name, out int index))
        {
            _types.Add(name, index = _types.Count);
            _header.Add(name);
            _header.Add(layout);
        }
        Count(index + 2);
    }

    public void Optional<T>(T? value, Action<StoredWriter, T> one) where T : struct
    {
        Raw(value.HasValue);
        if (value is { } present) one(this, present);
    }

    public void RawSequence<T>(T[]? values) where T : unmanaged
    {
        Count(values is null ? 0 : values.Length + 1);
        RawSpan<T>(values);
    }

    public void RawSequence<T>(List<T>? values) where T : unmanaged
    {
        Count(values is null ? 0 : values.Count + 1);
        RawSpan<T>(CollectionsMarshal.AsSpan(values));
    }

    void RawSpan<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        if (values.IsEmpty) return;
        var bytes = MemoryMarshal.AsBytes(values);
        bytes.CopyTo(MemoryMarshal.CreateSpan(ref Grow(bytes.Length), bytes.Length));
    }

    public void Sequence<T>(T[]? values, Action<StoredWriter, T> element)
    {
        Count(values is null ? 0 : values.Length + 1);
        foreach (var value in values.AsSpan()) element(this, value);
    }

    public void Sequence<T>(List<T>? values, Action<StoredWriter, T> element)
    {
        Count(values is null ? 0 : values.Count + 1);
        foreach (var value in CollectionsMarshal.AsSpan(values)) element(this, value);
    }

    public void Sequence<T>(HashSet<T>? values, Action<StoredWriter, T> element)
    {
        Count(values is null ? 0 : values.Count + 1);
        foreach (var value in values ?? []) element(this, value);
    }

    public void Map<TKey, TValue>(Dictionary<TKey, TValue>? values, Action<StoredWriter, TKey> key, Action<StoredWriter, TValue> value)
        where TKey : notnull
    {
        Count(values is null ? 0 : values.Count + 1);
        foreach (var (k, v) in values ?? [])
        {
            key(this, k);
            value(this, v);
        }
    }

    /// <summary>For members whose type is a type parameter.</summary>
    public void Any<T>(T value)
    {
        char code = StoredKindOf<T>.Code;
        if (code == StoredKind.Object) Object(value);
        else if (code == StoredKind.Reference) Reference(value);
        else StoredPrimitive.WritePlain(this, value);
    }

    ref byte Grow(int size)
    {
        int at = _at;
        if (_data.Length - at < size)
            Array.Resize(ref _data, Math.Max(checked(at + size), (int)Math.Min(_data.Length * 2L, Array.MaxLength)));
        _at = at + size;
        return ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(_data), at);
    }
}

static class StoredTypeOf<T>
{
    public static readonly StoredType Type = StoredType.Of(typeof(T));
}

static class StoredKindOf<T>
{
    public static readonly char Code = StoredKind.Of<T>()[0];
}
