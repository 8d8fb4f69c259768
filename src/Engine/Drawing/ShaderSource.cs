using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Kelvarin.Engine;

/// <summary>The pragmas of a shader; common.glsl explains each.</summary>
[Flags]
public enum ShaderTraits
{
    None = 0,
    Depth = 1,
    Opaque = 2,
    Cull = 4,
    Add = 8,
    Sky = 16,
    Vertex = 32,
    Outline = 64,
    Across = 128,
    Surfaces = 256,
    Rough = 512,
}

/// <summary>The text of a shader and what it declares. It needs no graphics device, so sorting and content checks can ask it.</summary>
public sealed partial class ShaderSource
{
    public const string DefaultName = "default";

    const string CommonName = "common", Extension = ".glsl", Pragma = "#pragma ", Feature = "feature ";

    static readonly ConcurrentDictionary<string, ShaderSource?> _known = [];

    ShaderSource(string name, string text)
    {
        (Name, Text) = (name, text);
        var features = new List<string>();
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            if (!line.StartsWith(Pragma)) continue;
            var word = line[Pragma.Length..].Trim();
            if (word.StartsWith(Feature)) features.Add(word[Feature.Length..].Trim().ToString());
            else if (Enum.TryParse(word, ignoreCase: true, out ShaderTraits trait)) Traits |= trait;
        }
        Features = features;
        UsesFog = text.Contains("foggy(");
        UsesLamps = text.Contains("light(");
    }

    public string Name { get; }
    public string Text { get; }
    public ShaderTraits Traits { get; }

    /// <summary>Properties that switch code on; bit i of <see cref="Material.Features"/> stands for entry i.</summary>
    public IReadOnlyList<string> Features { get; }

    public bool UsesFog { get; }
    public bool UsesLamps { get; }

    /// <summary>Every material property with its default value; zero for textures.</summary>
    public IReadOnlyDictionary<string, Vector4> Properties => field ??= ParseProperties();

    /// <summary>The text that is prepended to every shader.</summary>
    public static string Common => field ??= ReadResource(CommonName)!;

    /// <summary>The shaders that ship with the engine, sorted.</summary>
    public static IEnumerable<string> Names => typeof(ShaderSource).Assembly.GetManifestResourceNames()
        .Where(file => file.EndsWith(Extension, StringComparison.Ordinal))
        .Select(file => file[..^Extension.Length])
        .Where(name => name != CommonName)
        .Order();

    /// <summary>Returns null for an unknown name.</summary>
    public static ShaderSource? Find(string name) =>
        _known.GetOrAdd(name, static name => name != CommonName && ReadResource(name) is { } text ? new(name, text) : null);

    /// <summary>Adds a shader that has no file. Call it before a material of that shader is first used.</summary>
    public static void Register(string name, string text) => _known[name] = new(name, text);

    public bool Has(ShaderTraits trait) => (Traits & trait) != 0;

    static string? ReadResource(string name)
    {
        using var stream = typeof(ShaderSource).Assembly.GetManifestResourceStream(name + Extension);
        if (stream is null) return null;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }

    Dictionary<string, Vector4> ParseProperties()
    {
        var properties = new Dictionary<string, Vector4>();
        foreach (Match declaration in Uniform().Matches(Text))
        {
            foreach (Match property in Declarator().Matches(declaration.Groups["names"].Value))
            {
                var numbers = Number().Matches(property.Groups["value"].Value);
                bool fillsAll = numbers.Count == 1 && declaration.Groups["type"].Value.StartsWith("vec", StringComparison.Ordinal);
                var value = Vector4.Zero;
                for (int i = 0; i < (fillsAll ? 4 : Math.Min(numbers.Count, 4)); i++)
                    value[i] = float.Parse(numbers[fillsAll ? 0 : i].ValueSpan, CultureInfo.InvariantCulture);
                properties[property.Groups["name"].Value] = value;
            }
        }
        return properties;
    }

    [GeneratedRegex(@"\buniform\s+(?<type>\w+)\s+(?<names>_[^;]*);")]
    private static partial Regex Uniform();

    [GeneratedRegex(@"(?<name>\b_\w+)(\s*=\s*(?<value>\w+\([^)]*\)|[^,]+))?")]
    private static partial Regex Declarator();

    [GeneratedRegex(@"(?<![\w.])-?\d*\.?\d+")]
    private static partial Regex Number();
}
