/*
 * Turns short text into particle curves, gradients and modules. ValueReader calls Read as its last
 * resort, and the pieces of a compound text go back to that same reader as numbers, colours,
 * curves or gradients. Ranges of both kinds are cut by Ends, and a colon tells keyed text from
 * plain values.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>The short forms of particle values: ranges, curves, choices of colours, and modules given by their first member.</summary>
static class ParticleValues
{
    const string Between = "..";

    /// <summary>Null for any other type.</summary>
    public static object? Read(StoredText reader, Type type, string text)
    {
        if (type == typeof(MinMaxCurve)) return ReadCurve(reader, text);
        if (type == typeof(MinMaxGradient)) return ReadGradient(reader, text);
        if (text == StoredText.None || !type.IsAssignableTo(typeof(ParticleModule))) return null;

        var stored = StoredType.Of(type);
        // The text sets one member, the first in stored order that isn't Enabled, so reordering a
        // module's members changes what its short form means. The others keep what Create gives
        // them.
        var first = stored.Members.ToArray().First(member => member.Name != nameof(ParticleModule.Enabled));
        object module = stored.Create();
        first.Set(module, reader.Read(first.Type, text));
        return module;
    }

    /// <summary>"2", "1..3", "0:0 1:5", "0:0 1:5 .. 0:1 1:9", or two of these with "*" between them.</summary>
    static MinMaxCurve ReadCurve(StoredText reader, string text)
    {
        // 1 is neutral for the products below: "2*1..3" goes from 1, 1 to 2, 2 and then to 2, 6.
        var value = new MinMaxCurve(1, 1);
        foreach (string factor in text.Split('*'))
        {
            var (lower, upper) = Ends(factor);
            if (!factor.Contains(':'))
            {
                value = value with { Min = value.Min * As<float>(reader, lower), Max = value.Max * As<float>(reader, upper) };
                continue;
            }
            // Numbers may stand on either side of the curve, but a second curve would replace the
            // first, so it is refused.
            if (value.CurveMax is not null) throw new FormatException($"\"{text}\": only numbers and ranges can multiply a curve");
            var curve = As<Curve>(reader, upper);
            // Without "..", both ends are the same text, so one Curve object serves as both.
            value = value with { CurveMin = lower == upper ? curve : As<Curve>(reader, lower), CurveMax = curve };
        }
        return float.IsFinite(value.Peak) ? value : throw new FormatException($"\"{text}\" is not finite");
    }

    /// <summary>"Lamp", "Lamp..Ember", "Lamp|Jade|Sky", "0:Lamp 1:Ember", two gradients with "..", or "random" before a gradient.</summary>
    static MinMaxGradient ReadGradient(StoredText reader, string text)
    {
        const string random = "random ";
        if (text.Contains('|')) return MinMaxGradient.OneOf(As<Color[]>(reader, text));
        if (text.StartsWith(random, StringComparison.Ordinal))
            return (MinMaxGradient)As<Gradient>(reader, text[random.Length..]) with { IsRandomColor = true };

        var (lower, upper) = Ends(text);
        if (!text.Contains(':')) return new(As<Color>(reader, lower), As<Color>(reader, upper));
        var gradient = As<Gradient>(reader, upper);
        return new(Color.White, Color.White, lower == upper ? gradient : As<Gradient>(reader, lower), gradient);
    }

    /// <summary>
    /// "2" gives ("2", "2") and "1 .. 3" gives ("1", "3"), while "1..2..3" throws.
    /// </summary>
    static (string Lower, string Upper) Ends(string text) => text.Split(Between, StringSplitOptions.TrimEntries) switch
    {
        [var both] => (both, both),
        [var lower, var upper] => (lower, upper),
        _ => throw new FormatException($"\"{text}\": a range has two ends, as in \"1..3\""),
    };

    static T As<T>(StoredText reader, string text) => (T)reader.Read(typeof(T), text)!;
}
