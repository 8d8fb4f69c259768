using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Parses values in the authors' notation: palette colours, insets and layer names.</summary>
class ValueReader(Palette palette) : StoredText
{
    /// <summary>Where the value that is being read was written.</summary>
    protected SourceLocation Location { get; private set; }

    public object? Read(Type type, string text, SourceLocation place)
    {
        Location = place;
        try
        {
            return Read(type, text);
        }
        catch (FormatException e)
        {
            throw new ContentException(place, e.Message);
        }
    }

    /// <summary>The value of an element's attribute, or the default when it is left out.</summary>
    internal T Attribute<T>(Element element, string name, T usual) =>
        element.Attributes.TryGetValue(name, out var given) ? (T)Read(typeof(T), given.Text, given.Location)! : usual;

    protected override object? ReadOwn(Type type, string text)
    {
        if (type == typeof(Quaternion))
            return Angles.ToRotation(text.Contains(' ') ? (Vector3)Read(typeof(Vector3), text)! : new(0, 0, Number(text)));
        if (type == typeof(Padding))
            return Insets.Read(text, Location) is var room ? new Padding(room.Left, room.Right, room.Top, room.Bottom) : null;
        return type == typeof(int) ? Mask(text) : ParticleValues.Read(this, type, text);
    }

    protected override Color ReadColor(string text) => palette.Read(text, Location);

    /// <summary>A mask of layers may be written by their names.</summary>
    static object? Mask(string text)
    {
        string[] names = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return names.Length > 0 && names.All(name => Layers.Named(name) >= 0) ? Layers.Mask(names) : null;
    }
}
