using System.Globalization;
using System.Numerics;

namespace Kelvarin.Data;

/// <summary>
/// Parses stored values from text: "0.5", "12 0 3", "#FFB454", "TopLeft". Bad input throws a <see cref="FormatException"/> that says what
/// was expected.
/// </summary>
public class StoredText
{
    /// <summary>The text for an intentional null.</summary>
    public const string None = "none";

    static readonly CultureInfo Culture = CultureInfo.InvariantCulture;

    public object? Read(Type type, string text)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner) return text is "" or None ? null : Read(inner, text);
        if (type == typeof(string)) return text == None ? "" : text.Replace("\\n", "\n");
        if (ReadOwn(type, text) is { } own) return own;
        if (type.IsEnum) return ReadEnum(type, text);
        if (ElementOf(type) is { } element) return ReadList(type, element, text);
        if (ReadPlain(type, text) is { } value) return value;
        if (typeof(IStoredReference).IsAssignableFrom(type)) return text is "" or None ? null : ReadReference(type, text);
        if (text == None) return type.IsValueType ? Activator.CreateInstance(type) : null;
        return ReadParts(type, text);
    }

    /// <summary>Lets a derived reader parse further types and forms; returns null for all others.</summary>
    protected virtual object? ReadOwn(Type type, string text) => null;

    protected virtual Color ReadColor(string text) => Color.Parse(text);

    /// <summary>Resolves a reference by name.</summary>
    protected virtual object ReadReference(Type type, string text) =>
        throw new FormatException($"\"{text}\": a {type.Name} can't be named here");

    object? ReadPlain(Type type, string text)
    {
        if (type == typeof(bool)) return text.ToLowerInvariant() switch
        {
            "true" or "yes" or "on" or "1" => true,
            "false" or "no" or "off" or "0" => false,
            _ => throw Wrong(text, "yes or no"),
        };
        if (type == typeof(float)) return Number(text);
        if (type == typeof(double)) return double.TryParse(text, Culture, out double d) ? d : throw Wrong(text, "a number");
        if (type == typeof(decimal)) return decimal.TryParse(text, Culture, out decimal m) ? m : throw Wrong(text, "a number");
        if (type == typeof(char)) return text.Length == 1 ? text[0] : throw Wrong(text, "one character");
        if (type.IsPrimitive)
        {
            try
            {
                return Convert.ChangeType(text, type, Culture);
            }
            catch (Exception e) when (e is FormatException or OverflowException)
            {
                throw Wrong(text, e is OverflowException ? "a smaller whole number" : "a whole number");
            }
        }
        if (type == typeof(DateTime))
            return DateTime.TryParse(text, Culture, out var time) ? time : throw Wrong(text, "a date as 2030-12-31 18:00");
        if (type == typeof(TimeSpan))
            return TimeSpan.TryParse(text, Culture, out var span) ? span : throw Wrong(text, "a duration as 0:05:00");
        if (type == typeof(Guid)) return Guid.TryParse(text, out var id) ? id : throw Wrong(text, "an id");
        if (type == typeof(Color)) return ReadColor(text);
        if (type == typeof(Vector2)) return Numbers(text, 2) is var v2 ? new Vector2(v2[0], v2[1]) : null;
        if (type == typeof(Vector3)) return Numbers(text, 3) is var v3 ? new Vector3(v3[0], v3[1], v3[2]) : null;
        if (type == typeof(Vector4)) return Numbers(text, 4) is var v4 ? new Vector4(v4[0], v4[1], v4[2], v4[3]) : null;
        if (type == typeof(Rect)) return Numbers(text, 4) is var r ? new Rect(r[0], r[1], r[2], r[3]) : null;
        if (type == typeof(Curve)) return ReadCurve(text);
        if (type == typeof(Gradient)) return ReadGradient(text);
        return null;
    }

    static object ReadEnum(Type type, string text)
    {
        string names = string.Join(',', text.Split((char[])['|', ' ', ','], StringSplitOptions.RemoveEmptyEntries));
        bool isOne = !type.IsDefined(typeof(FlagsAttribute), false);
        if (names.Length > 0 && !(isOne && names.Contains(',')) && Enum.TryParse(type, names, ignoreCase: true, out object? value)
            && (!isOne || Enum.IsDefined(type, value))) return value;
        throw new FormatException($"\"{text}\" is not a valid {type.Name}: write {string.Join(", ", Enum.GetNames(type).Take(12))}");
    }

    /// <summary>Returns the element type of an array, list or set.</summary>
    public static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() is var open && (open == typeof(List<>) || open == typeof(HashSet<>))
            ? type.GenericTypeArguments[0]
        : null;

    public static object MakeList(Type type, Type element, IReadOnlyList<object?> values)
    {
        var array = Array.CreateInstance(element, values.Count);
        for (int i = 0; i < values.Count; i++) array.SetValue(values[i], i);
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }

    /// <summary>Elements are separated by "|"; numbers, ids and names also by spaces, and the lists of a list by ";".</summary>
    object ReadList(Type type, Type element, string text)
    {
        if (text is "" or None) return MakeList(type, element, []);
        bool isWord = element.IsPrimitive || element.IsEnum || typeof(IStoredReference).IsAssignableFrom(element);
        string[] parts = ElementOf(element) is not null ? text.Split(';')
            : isWord && !text.Contains('|') ? text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
            : text.Split('|');
        return MakeList(type, element, [.. parts.Select(part => Read(element, part.Trim()))]);
    }

    /// <summary>Parses a small record from its members in order, separated by spaces.</summary>
    object ReadParts(Type type, string text)
    {
        if (!StoredType.TryOf(type, out var stored) || !stored.CanCreate)
            throw new FormatException($"a {type.Name} can't be written as a text");
        var members = stored.Members;
        string[] parts = members.Length == 1 ? [text] : text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length > members.Length)
        {
            throw new FormatException(
                $"\"{text}\" has {parts.Length} parts, a {type.Name} has only {string.Join(", ", members.ToArray().Select(m => m.Name))}");
        }
        object value = stored.Create();
        for (int i = 0; i < parts.Length; i++) members[i].Set(value, Read(members[i].Type, parts[i]));
        return value;
    }

    /// <summary>Parses "0:0 0.5:1 1:0" as a linear curve, or as a smooth one after the word "smooth".</summary>
    static Curve ReadCurve(string text)
    {
        const string smooth = "smooth ";
        bool isSmooth = text.StartsWith(smooth, StringComparison.Ordinal);
        var points = Pairs(isSmooth ? text[smooth.Length..] : text, "a curve is written as time:value, as in \"0:0 0.5:1 1:0\"")
            .Select(pair => (pair.At, Number(pair.Value))).ToArray();
        return isSmooth ? Curve.Smooth(points) : Curve.Linear(points);
    }

    /// <summary>"0:#12172E 1:#FFB454".</summary>
    Gradient ReadGradient(string text)
    {
        var keys = Pairs(text, "a gradient is written as position:colour, as in \"0:#12172E 1:#FFB454\"")
            .Select(pair => (pair.At, Color: ReadColor(pair.Value.Replace('/', ' ')))).ToArray();
        return new Gradient
        {
            Colors = [.. keys.Select(k => new ColorKey(k.At, k.Color))],
            Alphas = [.. keys.Select(k => new AlphaKey(k.At, k.Color.A))],
        };
    }

    static IEnumerable<(float At, string Value)> Pairs(string text, string form) =>
        text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split(':') is [var at, var value]
            && float.TryParse(at, Culture, out float place) ? (place, value) : throw new FormatException($"\"{pair}\": {form}"));

    protected static float Number(string text) => float.TryParse(text, Culture, out float number) ? number : throw Wrong(text, "a number");

    /// <summary>Parses a fixed count of numbers; a single number is used for all.</summary>
    static float[] Numbers(string text, int count)
    {
        float[] all = [.. text.Split((char[])[' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(Number)];
        return all.Length == count ? all : all.Length == 1 ? [.. Enumerable.Repeat(all[0], count)] : throw Wrong(text, $"{count} numbers");
    }

    static FormatException Wrong(string text, string wanted) => new($"expected {wanted}, found \"{text}\"");
}
