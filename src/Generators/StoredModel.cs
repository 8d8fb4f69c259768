using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Kelvarin.Generators;

/// <summary>What is known of one stored type, as values that compare by content.</summary>
struct StoredModel : System.IEquatable<StoredModel>
{
    /// <summary>The stored name; null for a type that isn't listed by name.</summary>
    public string? Name;
    public string Aliases;

    /// <summary>The name in code, where it differs from the stored one.</summary>
    public string? TypeKey;

    /// <summary>The expression that describes the type to the catalogue.</summary>
    public string? Entry;
    public string? File, Source, Error;
    public StoredPlace Place;

    public readonly bool Equals(StoredModel other) =>
        Name == other.Name && Aliases == other.Aliases && TypeKey == other.TypeKey && Entry == other.Entry && File == other.File &&
        Source == other.Source && Error == other.Error && Place.Equals(other.Place);

    public override readonly bool Equals(object? other) => other is StoredModel model && Equals(model);
    public override readonly int GetHashCode() => (Name, Entry, Source, Error).GetHashCode();
}

/// <summary>A source location that doesn't keep the syntax tree alive.</summary>
struct StoredPlace : System.IEquatable<StoredPlace>
{
    public string? Path;
    public TextSpan Span;
    public LinePositionSpan Lines;

    public static StoredPlace Of(Location location) =>
        new() { Path = location.SourceTree?.FilePath, Span = location.SourceSpan, Lines = location.GetLineSpan().Span };

    public readonly Location ToLocation() => Path is null ? Location.None : Location.Create(Path, Span, Lines);
    public readonly bool Equals(StoredPlace other) => Path == other.Path && Span.Equals(other.Span) && Lines.Equals(other.Lines);
    public override readonly bool Equals(object? other) => other is StoredPlace place && Equals(place);
    public override readonly int GetHashCode() => Span.GetHashCode();
}
