/*
 * Turns stored bytes into readable text without creating the stored objects. It walks the data
 * through a StoredReader, guided by the layouts in the header: Object and Members handle nesting,
 * Value picks the form for a kind, and Items handles sequences and maps. The current types, where
 * they can still be found, only help to show enums by name. Print makes the whole walk twice,
 * because an object is printed before later references reveal that it is shared.
 */
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Kelvarin.Data;

/// <summary>Writes stored data as indented text, from the types and members that its header names.</summary>
sealed class StoredPrinter(ReadOnlyMemory<byte> data)
{
    /// <summary>
    /// Counted in characters, 67,108,864 of them. It is compared when the members of an object or
    /// struct begin, so the text can grow past it in between.
    /// </summary>
    const int MostText = 1 << 26;

    /// <summary>Longer byte arrays, such as pictures, aren't printed in full.</summary>
    const int MaxBytes = 64;

    readonly StringBuilder _text = new();

    /// <summary>Ids of objects that occur more than once; only these are printed with an id.</summary>
    readonly HashSet<int> _shared = [];
    /// <summary>
    /// Replaced in each pass, so that reading starts again at the first byte.
    /// </summary>
    StoredReader _reader = null!;
    /// <summary>
    /// _next is the id of the next object. It must advance exactly as the reader's own numbering
    /// does, or "the same as" would name the wrong object.
    /// </summary>
    int _next, _depth;

    public string Print()
    {
        // The first pass finds the shared objects.
        for (int round = 0; round < 2; round++)
        {
            _text.Clear();
            _next = 0;
            // Empty data is taken for a single value, and the reader's constructor then throws
            // because the form byte is missing.
            byte form = data.Length > 0 && data.Span[0] == StoredReader.ObjectsForm ? StoredReader.ObjectsForm : StoredReader.ValueForm;
            _reader = new StoredReader(data, form, null);
            Object(0);
            if (form == StoredReader.ObjectsForm) Objects();
        }
        return _text.ToString();
    }

    void Objects()
    {
        int number = 0;
        foreach (var type in _reader.ObjectTypes())
        {
            _text.Append($"\n{++number} {type.Name}");
            Members(type, 1);
        }
    }

    void Object(int indent)
    {
        // 0 is null, 1 is followed by the id of an object met elsewhere, and a higher tag is a
        // type's index plus 2, so 5 means the type at index 3.
        int tag = _reader.Count();
        if (tag == 0) _text.Append("null");
        else if (tag == 1)
        {
            int number = _reader.Count();
            _shared.Add(number);
            _text.Append($"the same as #{number}");
        }
        else
        {
            var type = _reader.FileType(tag - 2);
            // Primitives take no id, so this must return before _next advances.
            if (type.Plain != '\0')
            {
                Value(new StoredKind(type.Plain), indent, null);
                return;
            }
            // The id is taken before the members are printed, so an outer object has a lower id
            // than those inside it.
            int number = _next++;
            _text.Append(type.Name);
            if (_shared.Contains(number)) _text.Append($" #{number}");
            Members(type, indent + 1);
        }
    }

    void Members(StoredFileType type, int indent)
    {
        StoredReader.IncreaseDepth(ref _depth);
        if (_text.Length > MostText) throw new StoredException("the text would be too long");
        // Null if the type no longer exists. The walk still works, since the kinds come from the
        // header; enums then appear as numbers.
        var now = StoredType.Find(type.Name);
        foreach (var (name, kind) in type.Members)
        {
            _text.Append('\n').Append(' ', Math.Min(indent, 50) * 2).Append(name).Append(": ");
            Value(kind, indent, now?.Member(name)?.Type);
        }
        _depth--;
    }

    /// <summary>
    /// The kind decides which bytes are read; the type, which may be null, affects only how they
    /// are shown.
    /// </summary>
    void Value(StoredKind kind, int indent, Type? type)
    {
        switch (kind.Code)
        {
            case StoredKind.Reference:
                int id = _reader.Count();
                _text.Append(id switch { 0 => "null", 1 => $"-> {Quoted(_reader.Text())}", _ => $"-> {id - 2}" });
                break;
            case StoredKind.Object:
                Object(indent);
                break;
            case StoredKind.Structure:
                // A struct has a type tag but no id, and it can't be null: tags 0 and 1 give a
                // negative index, which FileType rejects.
                var structure = _reader.FileType(_reader.Count() - 2);
                _text.Append(structure.Name);
                Members(structure, indent + 1);
                break;
            case StoredKind.Optional:
                if (_reader.Bool()) Value(kind.First!, indent, type);
                else _text.Append("null");
                break;
            case StoredKind.Sequence or StoredKind.Map:
                Items(kind, indent, type);
                break;
            case StoredKind.Text:
                _text.Append(Quoted(_reader.Text()));
                break;
            default:
                _text.Append(Plain(StoredPrimitive.Read(_reader, kind.Code)!, type));
                break;
        }
    }

    void Items(StoredKind kind, int indent, Type? type)
    {
        // The stored count is one higher than the number of items, so that 0 can stand for null
        // and 1 for empty.
        int count = _reader.Length(1) - 1;
        if (count < 0)
        {
            _text.Append("null");
            return;
        }
        // The last type argument is the element of a list or the value of a map; a map's key type
        // is the first.
        var element = type?.GetElementType() ?? type?.GenericTypeArguments.LastOrDefault();
        // Fixed-size values and references share one line in brackets. Texts have size 0, so they
        // go on lines of their own, like objects.
        bool isPlain = kind.Second is null && (kind.First!.Size > 0 || kind.First.Code == StoredKind.Reference);
        _text.Append(count == 0 ? "none" : isPlain ? "[" : $"{count}");
        if (count > MaxBytes && kind.First!.Code == StoredKind.CodeOf(typeof(byte)))
        {
            // The bytes must still be read, because the next member starts after them.
            for (int i = 0; i < count; i++) _reader.Raw<byte>();
            _text.Append(CultureInfo.InvariantCulture, $"{count} bytes]");
            return;
        }
        for (int i = 0; i < count; i++)
        {
            if (!isPlain) _text.Append('\n').Append(' ', Math.Min(indent, 50) * 2 + 2);
            else if (i > 0) _text.Append(", ");
            Value(kind.First!, indent + 1, kind.Second is null ? element : type?.GenericTypeArguments[0]);
            if (kind.Second is null) continue;
            _text.Append(" = ");
            Value(kind.Second, indent + 1, element);
        }
        if (isPlain && count > 0) _text.Append(']');
    }

    static string Plain(object value, Type? type)
    {
        type = type is null ? null : Nullable.GetUnderlyingType(type) ?? type;
        // The name is used only if the enum still has the width that was stored. If a byte was
        // stored and the enum is now based on int, the number is printed.
        if (type?.IsEnum == true && Enum.GetUnderlyingType(type) == value.GetType()) value = Enum.ToObject(type, value);
        return value switch
        {
            DateTime day => day.ToString("yyyy-MM-dd HH:mm:ss.FFF", CultureInfo.InvariantCulture),
            Vector2 v => Numbers(v.X, v.Y),
            Vector3 v => Numbers(v.X, v.Y, v.Z),
            Vector4 v => Numbers(v.X, v.Y, v.Z, v.W),
            Quaternion q => Numbers(q.X, q.Y, q.Z, q.W),
            Rect r => Numbers(r.X, r.Y, r.Width, r.Height),
            char letter => char.IsControl(letter) ? $"U+{(int)letter:X4}" : $"'{letter}'",
            _ => string.Create(CultureInfo.InvariantCulture, $"{value}"),
        };
    }

    static string Numbers(params ReadOnlySpan<float> numbers)
    {
        var text = new StringBuilder("(");
        // Only the opening bracket is there before the first number, so a length of 1 means that
        // no comma is needed.
        foreach (float number in numbers) text.Append(CultureInfo.InvariantCulture, $"{(text.Length > 1 ? ", " : "")}{number}");
        return text.Append(')').ToString();
    }

    /// <summary>
    /// Backslashes are doubled first; otherwise those added for quotes and line breaks would be
    /// doubled too.
    /// </summary>
    static string Quoted(string? text) =>
        text is null ? "null" : $"\"{text.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("\n", "\\n").Replace("\r", "\\r")}\"";
}
