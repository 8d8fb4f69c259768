/*
 * Rebuilds values from a flat run of bytes with a single moving position. The constructor checks
 * the form byte and reads the header's table of type names and layouts; after that, calls must
 * follow the order in which the values were written, since most bytes don't say what they are.
 * Objects are numbered in the order in which they begin, and a later reference to one gives only
 * its number. If a type's layout has changed, Members goes by a plan that matches old members to
 * present ones and skips the rest. An object inside a skipped member is noted by its offset, so
 * that Known can go back and read it when something refers to it.
 */
using System.ComponentModel;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Kelvarin.Data;

/// <summary>
/// Reads stored values from untrusted bytes. Only generated code calls it directly; use <see cref="Serializer"/> instead.
/// </summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class StoredReader
{
    /// <summary>The first byte identifies the form and the format's version.</summary>
    internal const byte ValueForm = (byte)'v', ObjectsForm = (byte)'o';

    const int MaxDepth = 1000;

    /// <summary>
    /// May be the caller's own array rather than a copy, so it must not change while reading goes
    /// on.
    /// </summary>
    readonly byte[] _data;
    /// <summary>
    /// The offset just past the data. Like _at, it counts from the start of the array, which may
    /// begin before the data does.
    /// </summary>
    readonly int _end;
    readonly StoredResolver? _resolve;
    readonly StoredFileType[] _types;
    /// <summary>
    /// The index is the object's id.
    /// </summary>
    readonly List<Slot> _objects = [];
    /// <summary>
    /// _next is the id that the next object gets, whether it is read or skipped; _depth counts the
    /// levels of members now open.
    /// </summary>
    int _at, _next, _depth;

    /// <summary>An object by id: its value once read, or the offset at which it was skipped.</summary>
    record struct Slot(object? Value, int Place);

    internal StoredReader(ReadOnlyMemory<byte> data, byte form, StoredResolver? resolve)
    {
        // Memory that isn't backed by an array is copied into one.
        if (!MemoryMarshal.TryGetArray(data, out var part)) part = data.ToArray();
        (_data, _at, _end, _resolve) = (part.Array ?? [], part.Offset, part.Offset + part.Count, resolve);
        if (Raw<byte>() != form) throw new StoredException(data.Span[0] is ValueForm or ObjectsForm
            ? "a stored value was read as a group of objects, or the reverse" : "unknown data format or version");
        // This count is stored as it is, not one higher as for arrays. Each type has a name and a
        // layout, of at least one byte each.
        _types = new StoredFileType[Length(2)];
        for (int i = 0; i < _types.Length; i++) _types[i] = new StoredFileType(Text() ?? "", Text() ?? "");
    }

    /// <summary>
    /// Copies the value's bytes as they lie in memory, so they are taken in the machine's byte
    /// order. The length check must come first, because the read itself has no bounds check.
    /// </summary>
    public T Raw<T>() where T : unmanaged
    {
        int at = _at;
        if (_end - at < Unsafe.SizeOf<T>()) throw Cut();
        _at = at + Unsafe.SizeOf<T>();
        return Unsafe.ReadUnaligned<T>(ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(_data), at));
    }

    /// <summary>
    /// Any byte but 0 becomes a proper true, where a raw copy could produce a bool that is neither
    /// 0 nor 1.
    /// </summary>
    public bool Bool() => Raw<byte>() != 0;

    public DateTime Time()
    {
        try
        {
            // FromBinary also restores whether the time is local or UTC, and it rejects ticks
            // outside the range of DateTime.
            return DateTime.FromBinary(Raw<long>());
        }
        catch (ArgumentException)
        {
            throw Damaged("no such date");
        }
    }

    public decimal Decimal()
    {
        // This is the order of the fields in a decimal's memory, while the constructor wants low,
        // middle, high. The sign is the top bit of the flags and the scale is in bits 16 to 23, so
        // 1.5 has flags 0x00010000 and low 15. Other flag bits must be 0 and the scale at most 28.
        int flags = Raw<int>(), high = Raw<int>(), low = Raw<int>(), middle = Raw<int>();
        return (flags & 0x7F00FFFF) == 0 && (flags >> 16 & 255) <= 28
            ? new decimal(low, middle, high, flags < 0, (byte)(flags >> 16))
            : throw Damaged("no such number");
    }

    public string? Text()
    {
        // The stored size is one higher than the number of UTF-8 bytes: 0 is null, 1 the empty
        // text, 6 a text of five bytes.
        int size = Length(1) - 1;
        if (size < 0) return null;
        string text = Encoding.UTF8.GetString(_data, _at, size);
        _at += size;
        return text;
    }

    /// <summary>
    /// Reads seven bits per byte, the lowest first; a set high bit means that another byte follows.
    /// The bytes 0xAC 0x02 give 44 + (2 &lt;&lt; 7) = 300. The fifth byte must be the last, and the
    /// result is never negative.
    /// </summary>
    internal int Count()
    {
        uint value = Raw<byte>();
        if (value < 128) return (int)value;
        value &= 127;
        for (int shift = 7; shift < 35; shift += 7)
        {
            uint next = Raw<byte>();
            value |= (next & 127) << shift;
            if (next < 128) return value <= int.MaxValue ? (int)value : throw Damaged("a number is too large");
        }
        throw Damaged("a number is truncated");
    }

    /// <summary>Reads a count and checks it against the remaining bytes, so that corrupt data can't cause a huge allocation.</summary>
    internal int Length(int least)
    {
        int count = Count();
        // Counts are usually one higher than the number of items, hence the subtraction. With a
        // count of 5 and least 4, 16 bytes must remain. The product is a long so that it can't
        // overflow.
        return (long)(count - 1) * least <= _end - _at ? count : throw Damaged($"{count} values in {_end - _at} bytes");
    }

    public T? Reference<T>() where T : class
    {
        // 0 is null, 1 is followed by an external name, and a higher tag is an id plus 2. Null
        // needs no resolver.
        int tag = Count();
        if (tag == 0) return null;
        var link = tag == 1 ? new StoredLink(0, Text() ?? "") : new StoredLink(tag - 2);
        if (_resolve is null)
            throw new StoredException($"{typeof(T).Name} \"{link.Name ?? link.Id.ToString()}\": references can't be resolved here");
        object? found = _resolve(link, typeof(T));
        // A null from the resolver is passed on, but an object of the wrong type is an error.
        return found as T ?? (found is null ? null : throw new StoredException(
            $"\"{link.Name ?? link.Id.ToString()}\" is a {found.GetType().Name}, not a {typeof(T).Name}"));
    }

    public T? Object<T>() where T : class
    {
        int tag = Count();
        if (tag == 0) return null;
        // Tag 1 refers to an object by its id; a higher one starts a new object whose type index
        // is the tag minus 2.
        object? value = tag == 1 ? Known(Count()) : New(tag - 2);
        return value as T ?? (value is null ? null : throw Damaged($"expected a {typeof(T).Name}, found a {value.GetType().Name}"));
    }

    /// <summary>
    /// Expects the tag to have been read already. Primitives and references return early and take
    /// no id.
    /// </summary>
    object? New(int type)
    {
        var stored = FileType(type);
        if (stored.Plain == StoredKind.Reference) return Reference<object>();
        if (stored.Plain != '\0') return StoredPrimitive.Read(this, stored.Plain);
        int number = _next++;
        // Known may have read this object ahead of its turn, while it lay in a skipped part. Its
        // members are then passed over, so that position and ids advance, and the same instance is
        // returned.
        if (number < _objects.Count && _objects[number].Value is { } earlier)
        {
            SkipMembers(stored);
            return earlier;
        }
        if (typeof(IStoredReference).IsAssignableFrom(stored.Known.Type)) throw Damaged($"a {stored.Name} can't be part of a value");
        object made = stored.Known.Create();
        var target = (IStored)made;
        // The object must be listed before its members are read, so that a member that refers back
        // to it finds it. In a cycle, that member gets an object that is only partly filled.
        if (number < _objects.Count) _objects[number] = new Slot(made, 0);
        else _objects.Add(new Slot(made, 0));
        Members(stored, target);
        return made;
    }

    object Known(int number)
    {
        if (number >= _objects.Count) throw Damaged("a reference to an object that isn't there");
        // A slot without a value was skipped earlier. Reading goes back to the object's tag, with
        // _next set to its id so that it and the objects inside it get the same ids as before.
        // Then the old position and id return.
        if (_objects[number] is { Value: null, Place: var place })
        {
            var (at, next) = (_at, _next);
            (_at, _next) = (place, number);
            New(Count() - 2);
            (_at, _next) = (at, next);
        }
        return _objects[number].Value!;
    }

    public T Struct<T>() where T : struct, IStored
    {
        var stored = FileType(Count() - 2);
        if (stored.Known.Type != typeof(T)) throw Damaged($"expected a {typeof(T).Name}, found a {stored.Name}");
        var value = new T();
        if (stored.IsCurrent) value.Read(this);
        else
        {
            // Members fills its target through an interface, which for a struct means a boxed
            // copy, so the result must be taken out of the box.
            object boxed = value;
            Members(stored, (IStored)boxed);
            value = (T)boxed;
        }
        return value;
    }

    /// <summary>Reads an object's members: in sequence if the type is unchanged, otherwise by name.</summary>
    internal void Members(StoredFileType stored, IStored target)
    {
        IncreaseDepth(ref _depth);
        if (stored.IsCurrent) target.Read(this);
        else
            foreach (var (index, kind) in stored.Plan)
            {
                // A negative index marks a stored member that the type no longer has.
                if (index >= 0) target.Read(index, this);
                else Skip(kind);
            }
        _depth--;
    }

    internal IReadOnlyList<StoredFileType> FileTypes => _types;

    /// <summary>
    /// As uint, a negative index becomes a huge one, so a single comparison also rejects the tags 0
    /// and 1 after 2 has been subtracted.
    /// </summary>
    internal StoredFileType FileType(int index) =>
        (uint)index < (uint)_types.Length ? _types[index] : throw Damaged("a type that the header doesn't name");

    void Skip(StoredKind kind)
    {
        if (kind.Size > 0)
        {
            if (_end - _at < kind.Size) throw Cut();
            _at += kind.Size;
            return;
        }
        switch (kind.Code)
        {
            case StoredKind.Text:
                _at += Math.Max(0, Length(1) - 1);
                break;
            case StoredKind.Reference:
                if (Count() == 1) Skip(new StoredKind(StoredKind.Text));
                break;
            case StoredKind.Optional:
                if (Bool()) Skip(kind.First!);
                break;
            case StoredKind.Sequence or StoredKind.Map:
                for (int left = Length(1); left > 1; left--)
                {
                    Skip(kind.First!);
                    if (kind.Second is not null) Skip(kind.Second);
                }
                break;
            case StoredKind.Object or StoredKind.Structure:
                SkipObject(kind.Code == StoredKind.Object);
                break;
        }
    }

    void SkipObject(bool numbered)
    {
        // The place is that of the tag, not of the members, because Known reads the tag again.
        int place = _at, tag = Count();
        if (tag == 1) Count();
        if (tag < 2) return;
        var stored = FileType(tag - 2);
        if (stored.Plain != '\0')
        {
            Skip(new StoredKind(stored.Plain));
            return;
        }
        // Ids must advance for skipped objects too. A slot is added only the first time, as an
        // object can be passed over again when an outer one is read later. Structs have no id.
        if (numbered && _next++ == _objects.Count) _objects.Add(new Slot(null, place));
        SkipMembers(stored);
    }

    void SkipMembers(StoredFileType stored)
    {
        IncreaseDepth(ref _depth);
        foreach (var (_, kind) in stored.Plan) Skip(kind);
        _depth--;
    }

    public T? Optional<T>(Func<StoredReader, T> one) where T : struct => Bool() ? one(this) : null;

    public T[]? RawArray<T>() where T : unmanaged
    {
        int count = Length(Unsafe.SizeOf<T>()) - 1;
        if (count <= 0) return count < 0 ? null : [];
        // Needn't be cleared, since Length has made sure that enough bytes remain to overwrite all
        // of it.
        var values = GC.AllocateUninitializedArray<T>(count);
        RawSpan<T>(values);
        return values;
    }

    public List<T>? RawList<T>() where T : unmanaged
    {
        int count = Length(Unsafe.SizeOf<T>()) - 1;
        if (count < 0) return null;
        var values = new List<T>(count);
        CollectionsMarshal.SetCount(values, count);
        RawSpan(CollectionsMarshal.AsSpan(values));
        return values;
    }

    /// <summary>
    /// The caller must have checked the length with Length; the slice is bounded only by the array,
    /// not by _end.
    /// </summary>
    void RawSpan<T>(Span<T> values) where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(values);
        _data.AsSpan(_at, bytes.Length).CopyTo(bytes);
        _at += bytes.Length;
        // Copied bytes other than 0 and 1 are turned into a valid true, as in Bool.
        if (typeof(T) == typeof(bool))
            foreach (ref byte one in bytes) one = one == 0 ? (byte)0 : (byte)1;
    }

    public T[]? Array<T>(Func<StoredReader, T> element)
    {
        int count = Length(1) - 1;
        if (count <= 0) return count < 0 ? null : [];
        var values = new T[count];
        for (int i = 0; i < count; i++) values[i] = element(this);
        return values;
    }

    public List<T>? List<T>(Func<StoredReader, T> element)
    {
        int count = Length(1) - 1;
        if (count < 0) return null;
        var values = new List<T>(count);
        for (int i = 0; i < count; i++) values.Add(element(this));
        return values;
    }

    public HashSet<T>? Set<T>(Func<StoredReader, T> element)
    {
        int count = Length(1) - 1;
        if (count < 0) return null;
        // The capacity is limited because an entry takes far more memory than the single byte that
        // Length asks for; the set still grows as needed. Equal elements merge without an error.
        var values = new HashSet<T>(Math.Min(count, 4096));
        for (int i = 0; i < count; i++) values.Add(element(this));
        return values;
    }

    public Dictionary<TKey, TValue>? Map<TKey, TValue>(Func<StoredReader, TKey> key, Func<StoredReader, TValue> value) where TKey : notnull
    {
        // A key and a value take at least one byte each. Unlike in a set, a repeated key is an
        // error.
        int count = Length(2) - 1;
        if (count < 0) return null;
        var values = new Dictionary<TKey, TValue>(Math.Min(count, 4096));
        for (int i = 0; i < count; i++)
        {
            var k = key(this) ?? throw Damaged("a map with an empty key");
            if (!values.TryAdd(k, value(this))) throw Damaged($"a map with the key {k} twice");
        }
        return values;
    }

    /// <summary>For members whose type is a type parameter.</summary>
    public T Any<T>()
    {
        char code = StoredKindOf<T>.Code;
        object? value = code switch
        {
            StoredKind.Object => Object<object>(),
            StoredKind.Reference => Reference<object>(),
            _ => StoredPrimitive.Read(this, code),
        };
        // The value is the enum's underlying number in a box, so it must be converted before the
        // type test below.
        if (typeof(T).IsEnum) return (T)Enum.ToObject(typeof(T), value!);
        return value is null or T ? (T)value! : throw Damaged($"expected a {typeof(T).Name}, found a {value.GetType().Name}");
    }

    /// <summary>Enters one level of nesting; throws beyond a depth that real data never has, or when the stack runs low.</summary>
    internal static void IncreaseDepth(ref int depth)
    {
        // The stack is checked at every 16th level only. Running out of it would end the process,
        // whereas this exception can be caught. Callers lower the depth again when they leave.
        if (++depth > MaxDepth || ((depth & 15) == 0 && !RuntimeHelpers.TryEnsureSufficientExecutionStack()))
            throw new StoredException("values are nested too deeply");
    }

    /// <summary>The types of the objects that follow.</summary>
    internal StoredFileType[] ObjectTypes()
    {
        // The tags of all objects come first and their members follow in the same order, so this
        // must be called before any of them is filled.
        var types = new StoredFileType[Math.Max(0, Length(1) - 1)];
        foreach (ref var type in types.AsSpan()) type = FileType(Count() - 2);
        return types;
    }

    StoredException Cut() => new("the data ends too early");

    /// <summary>
    /// The position is where reading has got to, so it lies after the value found to be wrong.
    /// </summary>
    StoredException Damaged(string what) => new($"damaged data at byte {_at}: {what}");
}
