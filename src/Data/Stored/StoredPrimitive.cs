/*
 * Converts single values between .NET types and stored bytes, for places where the declared type
 * doesn't tell what a value is. Write puts a type tag made from the kind letter before the bytes,
 * WritePlain adds the bytes alone, and Read turns a letter and the bytes that follow into a boxed
 * value. The letters in Read must agree with the table in StoredKind, and each type must be read
 * in the same form in which WritePlain wrote it.
 */
using System.Numerics;

namespace Kelvarin.Data;

/// <summary>Primitives stored in members of type <c>object</c>. Their type name is "#" followed by their kind letter.</summary>
static class StoredPrimitive
{
    public const char Mark = '#';

    /// <summary>Writes a primitive or a reference with its kind, and nothing for other objects. Enums become numbers.</summary>
    public static bool Write(StoredWriter writer, object value)
    {
        // This test comes first because a reference can also be an IStored, which the next test
        // leaves to the caller.
        if (value is IStoredReference)
        {
            writer.TypeTag($"{Mark}{StoredKind.Reference}", "");
            writer.Reference(value);
            return true;
        }
        if (value is IStored) return false;
        // An enum is looked up by its underlying type, so one based on int gets the tag "#i" and
        // is read back as a plain int.
        char code = StoredKind.CodeOf(value.GetType());
        if (code == '\0') return false;
        writer.TypeTag($"{Mark}{code}", "");
        return WritePlain(writer, value);
    }

    /// <summary>Returns false if the value isn't a primitive.</summary>
    public static bool WritePlain<T>(StoredWriter writer, T value)
    {
        // ChangeType returns a boxed number, so the inner call runs with T as object and the
        // switch goes by the runtime type.
        if (value is Enum) return WritePlain(writer, Convert.ChangeType(value, Enum.GetUnderlyingType(value.GetType())));
        switch (value)
        {
            case bool v: writer.Raw(v); return true;
            case sbyte v: writer.Raw(v); return true;
            case byte v: writer.Raw(v); return true;
            case short v: writer.Raw(v); return true;
            case ushort v: writer.Raw(v); return true;
            case char v: writer.Raw(v); return true;
            case int v: writer.Raw(v); return true;
            case uint v: writer.Raw(v); return true;
            case long v: writer.Raw(v); return true;
            case ulong v: writer.Raw(v); return true;
            case float v: writer.Raw(v); return true;
            case double v: writer.Raw(v); return true;
            case decimal v: writer.Raw(v); return true;
            case DateTime v: writer.Time(v); return true;
            case TimeSpan v: writer.Raw(v); return true;
            case Guid v: writer.Raw(v); return true;
            case Vector2 v: writer.Raw(v); return true;
            case Vector3 v: writer.Raw(v); return true;
            case Vector4 v: writer.Raw(v); return true;
            case Quaternion v: writer.Raw(v); return true;
            case Matrix4x4 v: writer.Raw(v); return true;
            case Color v: writer.Raw(v); return true;
            case Rect v: writer.Raw(v); return true;
            case string v: writer.Text(v); return true;
        }
        // Null and unsupported types get here. A null is still a text if T is string; with T as
        // object nothing is written.
        if (typeof(T) != typeof(string)) return false;
        writer.Text(null);
        return true;
    }

    /// <summary>
    /// A text may come back as null. The letter of a reference isn't accepted here, so callers must
    /// handle it beforehand.
    /// </summary>
    public static object? Read(StoredReader reader, char code) => code switch
    {
        't' => reader.Bool(),
        'b' => reader.Raw<sbyte>(),
        'B' => reader.Raw<byte>(),
        'h' => reader.Raw<short>(),
        'H' => reader.Raw<ushort>(),
        'c' => reader.Raw<char>(),
        'i' => reader.Raw<int>(),
        'I' => reader.Raw<uint>(),
        'l' => reader.Raw<long>(),
        'L' => reader.Raw<ulong>(),
        'f' => reader.Raw<float>(),
        'd' => reader.Raw<double>(),
        'm' => reader.Decimal(),
        'T' => reader.Time(),
        'D' => reader.Raw<TimeSpan>(),
        'G' => reader.Raw<Guid>(),
        '2' => reader.Raw<Vector2>(),
        '3' => reader.Raw<Vector3>(),
        '4' => reader.Raw<Vector4>(),
        'q' => reader.Raw<Quaternion>(),
        'M' => reader.Raw<Matrix4x4>(),
        'C' => reader.Raw<Color>(),
        'R' => reader.Raw<Rect>(),
        's' => reader.Text(),
        _ => throw new StoredException($"damaged data: unknown kind '{code}'"),
    };
}
