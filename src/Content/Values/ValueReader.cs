using System.Collections;
using System.Globalization;
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Reads the values of stored members from text, by the member's type.</summary>
class ValueReader(Palette palette)
{
    /// <summary>Says that a member stays empty on purpose.</summary>
    public const string None = "none";

    public object? Read(Type type, string text, Place place)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner) return text is "" or None ? null : Read(inner, text, place);
        if (type == typeof(string)) return text == None ? "" : text.Replace("\\n", "\n");
        if (type.IsEnum) return ReadEnum(type, text, place);
        if (ElementOf(type) is { } element) return ReadList(type, element, text, place);
        if (Plain(type, text, place) is { } value) return value;
        if (typeof(IStoredReference).IsAssignableFrom(type)) return text is "" or None ? null : ReadReference(type, text, place);
        if (text == None) return type.IsValueType ? Activator.CreateInstance(type) : null;
        return ReadParts(type, text, place);
    }

    /// <summary>Something that the value points to.</summary>
    protected virtual object ReadReference(Type type, string text, Place place) =>
        throw new ContentException(place, $"\"{text}\": a {type.Name} can't be named here");

    object? Plain(Type type, string text, Place place)
    {
        var culture = CultureInfo.InvariantCulture;
        if (type == typeof(bool)) return text.ToLowerInvariant() switch
        {
            "true" or "yes" or "on" or "1" => true,
            "false" or "no" or "off" or "0" => false,
            _ => throw Wrong("yes or no"),
        };
        if (type == typeof(float)) return Number(text);
        if (type == typeof(double)) return double.TryParse(text, culture, out double d) ? d : throw Wrong("a number");
        if (type == typeof(decimal)) return decimal.TryParse(text, culture, out decimal m) ? m : throw Wrong("a number");
        if (type == typeof(int) && Mask(text) is { } mask) return mask;
        if (type.IsPrimitive && type != typeof(char))
        {
            try
            {
                return Convert.ChangeType(text, type, culture);
            }
            catch (Exception e) when (e is FormatException or OverflowException)
            {
                throw Wrong("a whole number" + (e is OverflowException ? " of this size" : ""));
            }
        }
        if (type == typeof(char)) return text.Length == 1 ? text[0] : throw Wrong("one character");
        if (type == typeof(DateTime)) return DateTime.TryParse(text, culture, DateTimeStyles.None, out var t) ? t : throw Wrong("a date as 2030-12-31 18:00");
        if (type == typeof(TimeSpan)) return TimeSpan.TryParse(text, culture, out var s) ? s : throw Wrong("a duration as 0:05:00");
        if (type == typeof(Guid)) return Guid.TryParse(text, out var g) ? g : throw Wrong("an id");
        if (type == typeof(Color)) return palette.Read(text, place);
        if (type == typeof(Vector2)) return Numbers(2) is var v2 ? new Vector2(v2[0], v2[1]) : null;
        if (type == typeof(Vector3)) return Numbers(3) is var v3 ? new Vector3(v3[0], v3[1], v3[2]) : null;
        if (type == typeof(Vector4)) return Numbers(4) is var v4 ? new Vector4(v4[0], v4[1], v4[2], v4[3]) : null;
        if (type == typeof(Rect)) return Numbers(4) is var r ? new Rect(r[0], r[1], r[2], r[3]) : null;
        if (type == typeof(Quaternion)) return Angles.ToRotation(text.Contains(' ') ? (Vector3)Plain(typeof(Vector3), text, place)! : new(0, 0, Number(text)));
        if (type == typeof(Padding)) return Room.Read(text, place) is var p ? new Padding(p.Left, p.Right, p.Top, p.Bottom) : null;
        if (type == typeof(Curve)) return ReadCurve(text, place);
        if (type == typeof(Gradient)) return ReadGradient(text, place);
        return null;

        float Number(string one) => float.TryParse(one, culture, out float f) ? f : throw Wrong("a number");

        float[] Numbers(int count)
        {
            float[] all = [.. text.Split((char[])[' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(Number)];
            return all.Length == count ? all : all.Length == 1 ? [.. Enumerable.Repeat(all[0], count)] : throw Wrong($"{count} numbers");
        }

        ContentException Wrong(string wanted) => new(place, $"\"{text}\" stands where {wanted} is wanted");
    }

    /// <summary>Masks of layers may be written by name.</summary>
    static int? Mask(string text)
    {
        string[] names = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return names.Length > 0 && names.All(name => Layers.Named(name) >= 0) ? Layers.Mask(names) : null;
    }

    static object ReadEnum(Type type, string text, Place place)
    {
        string names = text.Replace('|', ',').Replace(' ', ',').Replace(",,", ",");
        bool isOne = !type.IsDefined(typeof(FlagsAttribute), false);
        if (text.Length > 0 && !(isOne && names.Contains(',')) && Enum.TryParse(type, names, ignoreCase: true, out object? value)
            && (!isOne || Enum.IsDefined(type, value))) return value;
        throw new ContentException(place, $"\"{text}\" is no {type.Name}: write {string.Join(", ", Enum.GetNames(type).Take(12))}.{Nearest.Hint(text, Enum.GetNames(type))}");
    }

    public static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() is var open && (open == typeof(List<>) || open == typeof(HashSet<>)) ? type.GenericTypeArguments[0]
        : null;

    /// <summary>Parts are separated by "|"; numbers, ids and names also by blanks.</summary>
    object ReadList(Type type, Type element, string text, Place place)
    {
        if (text is "" or None) return MakeList(type, element, []);
        bool isWord = element.IsPrimitive || element.IsEnum || typeof(IStoredReference).IsAssignableFrom(element);
        string[] parts = isWord && !text.Contains('|') ? text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries) : text.Split('|');
        return MakeList(type, element, [.. parts.Select(part => Read(element, part.Trim(), place))]);
    }

    public static object MakeList(Type type, Type element, IReadOnlyList<object?> values)
    {
        var array = Array.CreateInstance(element, values.Count);
        for (int i = 0; i < values.Count; i++) array.SetValue(values[i], i);
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }

    /// <summary>A small record: its members in order, separated by blanks.</summary>
    object ReadParts(Type type, string text, Place place)
    {
        if (!StoredType.TryOf(type, out var stored) || !stored.CanCreate) throw new ContentException(place, $"a {type.Name} can't be written as text: put it into an element");
        string[] parts = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length > stored.Members.Length)
            throw new ContentException(place, $"\"{text}\" has {parts.Length} parts, a {type.Name} has {string.Join(", ", stored.Members.ToArray().Select(m => m.Name))}");
        object value = stored.Create();
        for (int i = 0; i < parts.Length; i++) stored.Members[i].Set(value, Read(stored.Members[i].Type, parts[i], place));
        return value;
    }

    /// <summary>"0:0 0.5:1 1:0" goes straight from point to point, with "smooth" before it without corners.</summary>
    static Curve ReadCurve(string text, Place place)
    {
        bool smooth = text.StartsWith("smooth ", StringComparison.Ordinal);
        var points = Pairs(smooth ? text[7..] : text, place, "a curve is written as time:value, as in \"0:0 0.5:1 1:0\"")
            .Select(pair => (pair.At, float.TryParse(pair.Value, CultureInfo.InvariantCulture, out float value) ? value
                : throw new ContentException(place, $"\"{pair.Value}\" is no number"))).ToArray();
        return smooth ? Curve.Smooth(points) : Curve.Straight(points);
    }

    /// <summary>"0:Night 1:Lamp"; a colour may have an opacity, as in "1:Lamp/50%".</summary>
    Gradient ReadGradient(string text, Place place)
    {
        var keys = Pairs(text, place, "a gradient is written as place:colour, as in \"0:Night 1:Lamp/50%\"")
            .Select(pair => (pair.At, Color: palette.Read(pair.Value.Replace('/', ' '), place))).ToArray();
        return new Gradient { Colors = [.. keys.Select(k => new ColorKey(k.At, k.Color))], Alphas = [.. keys.Select(k => new AlphaKey(k.At, k.Color.A))] };
    }

    static IEnumerable<(float At, string Value)> Pairs(string text, Place place, string form)
    {
        foreach (string pair in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            yield return pair.Split(':') is [var at, var value] && float.TryParse(at, CultureInfo.InvariantCulture, out float place01) ? (place01, value) : throw new ContentException(place, form);
    }
}
