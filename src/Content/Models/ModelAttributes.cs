using System.Globalization;
using System.Numerics;

namespace Kelvarin.Content;

/// <summary>Reads the numeric attributes of model sources. Mistakes are reported with their line.</summary>
static class ModelAttributes
{
    /// <summary>Empty when the attribute is missing.</summary>
    public static float[] Numbers(this Element element, string name)
    {
        if (!element.Attributes.TryGetValue(name, out var given)) return [];
        return [.. given.Text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(Parse)];

        float Parse(string word) => float.TryParse(word, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? number
            : throw element.Mistake(name, "must be made of numbers");
    }

    public static float Number(this Element element, string name, float usual = 0) => element.Numbers(name) switch
    {
        [] => usual,
        [var number] => number,
        _ => throw element.Mistake(name, "must be one number"),
    };

    /// <summary>A number above 0. Without a default the attribute is required.</summary>
    public static float Positive(this Element element, string name, float usual = 0) =>
        element.Number(name, usual) is > 0 and var number ? number : throw element.Mistake(name, "must be a number above 0");

    /// <summary>One number stands for all three; with two, z keeps the default.</summary>
    public static Vector3 Vector(this Element element, string name, float usual = 0) => element.Numbers(name) switch
    {
        [] => new(usual),
        [var all] => new(all),
        [var x, var y] => new(x, y, usual),
        [var x, var y, var z] => new(x, y, z),
        _ => throw element.Mistake(name, "must be one to three numbers"),
    };

    /// <summary>A required vector whose components are all above 0.</summary>
    public static Vector3 Extent(this Element element, string name) =>
        element.Vector(name) is { X: > 0, Y: > 0, Z: > 0 } extent
            ? extent
            : throw element.Mistake(name, "must be one or three numbers above 0");

    /// <summary>Degrees about x, y and z; one number turns about z.</summary>
    public static Vector3 Angles(this Element element, string name) =>
        element.Numbers(name) is [var z] ? new(0, 0, z) : element.Vector(name);

    public static bool Flag(this Element element, string name, bool usual = false) => element[name] switch
    {
        null => usual,
        "yes" => true,
        "no" => false,
        _ => throw element.Mistake(name, "must be yes or no"),
    };

    public static ContentException Mistake(this Element element, string name, string rule) =>
        element.Attributes.TryGetValue(name, out var given)
            ? new(given.Location, $"{name}=\"{given.Text}\" {rule}")
            : new(element.Location, $"<{element.Name}> needs {name}, which {rule}");
}
