namespace Kelvarin.Data;

/// <summary>
/// Serializes values with stored members. The data names its types and members, so it survives code changes: a missing member keeps its
/// default, and one that was removed or has changed its type is skipped.
/// </summary>
public static class Serializer
{
    /// <summary>
    /// Serializes a primitive, a string, or a class or struct with stored members. References need a <paramref name="link"/>.
    /// </summary>
    public static byte[] Write(object? value, StoredLinker? link = null)
    {
        var writer = new StoredWriter(link);
        writer.Object(value);
        return writer.ToArray(StoredReader.ValueForm);
    }

    /// <summary>
    /// Deserializes the output of <see cref="Write"/>. Throws a <see cref="StoredException"/> for corrupt data, unknown types, or a value
    /// that isn't a T.
    /// </summary>
    public static T Read<T>(ReadOnlyMemory<byte> data, StoredResolver? resolve = null)
    {
        object? value = new StoredReader(data, StoredReader.ValueForm, resolve).Object<object>();
        if (value is T wanted) return wanted;
        if (typeof(T).IsEnum && value is not null && value.GetType() == Enum.GetUnderlyingType(typeof(T)))
            return (T)Enum.ToObject(typeof(T), value);
        return value is null && default(T) is null
            ? default!
            : throw new StoredException($"the stored value is {value?.GetType().Name ?? "nothing"}, not a {typeof(T).Name}");
    }

    /// <summary>
    /// Returns the types and members of stored data that are lost when it is read: they have gone, changed their kind, or were renamed
    /// without an alias.
    /// </summary>
    public static IEnumerable<string> FindLost(ReadOnlyMemory<byte> data) =>
        new StoredReader(data, data.Span[0], null).FileTypes.Where(type => type.Plain == '\0').SelectMany(type => type.Lost);

    /// <summary>Returns stored data as readable text, even if its types have changed or are unknown.</summary>
    public static string Print(ReadOnlyMemory<byte> data) => new StoredPrinter(data).Print();
}
