namespace Kelvarin.Data;

/// <summary>
/// Turns a value with stored members into bytes and back. The bytes name types and members, so that data outlives changes of the code:
/// a member they lack keeps its default, and one that is gone or has another type now is passed over.
/// </summary>
public static class Serializer
{
    /// <summary>A plain value, a text, or an object or structure with stored members. References need a <paramref name="link"/>.</summary>
    public static byte[] Write(object? value, StoredLinker? link = null)
    {
        var writer = new StoredWriter(link);
        writer.Object(value);
        return writer.ToArray(StoredReader.ValueForm);
    }

    /// <summary>
    /// Reads what <see cref="Write"/> wrote. Throws a <see cref="StoredException"/> for damaged bytes, for types that the game doesn't
    /// declare and for a value of another type than T.
    /// </summary>
    public static T Read<T>(ReadOnlyMemory<byte> data, StoredResolver? resolve = null)
    {
        object? value = new StoredReader(data, StoredReader.ValueForm, resolve).Object<object>();
        if (value is T wanted) return wanted;
        if (typeof(T).IsEnum && value is not null && value.GetType() == Enum.GetUnderlyingType(typeof(T)))
            return (T)Enum.ToObject(typeof(T), value);
        return value is null && default(T) is null
            ? default!
            : throw new StoredException($"stored is {value?.GetType().Name ?? "nothing"}, not a {typeof(T).Name}");
    }

    /// <summary>Stored data as text that a person can read, also where types have changed or are unknown.</summary>
    public static string Print(ReadOnlyMemory<byte> data) => new StoredPrinter(data).Print();
}
