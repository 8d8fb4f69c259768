using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A shader by name with values for its properties. Two things with the same material object can share a draw call.</summary>
public sealed class Material(string name, string shader) : IStoredReference, IDisposable
{
    /// <summary>The property that is the picture of a mesh, and the one with its offset and scale.</summary>
    public const string Picture = "_Picture", PictureArea = "_PictureArea";

    readonly Dictionary<string, Vector4> _numbers = [];
    readonly Dictionary<string, Texture> _textures = [];

    public string Name { get; set; } = name;
    public string Shader { get; } = shader;
    public bool IsDestroyed { get; private set; }

    public IReadOnlyDictionary<string, Vector4> Numbers => _numbers;
    public IReadOnlyDictionary<string, Texture> Textures => _textures;

    /// <summary>Rises with each change, so that the renderer sends values only when they are new.</summary>
    public int Version { get; private set; }

    public Vector4 GetVector(string property) => _numbers.GetValueOrDefault(property);
    public float GetFloat(string property) => GetVector(property).X;

    public Color GetColor(string property)
    {
        var value = GetVector(property);
        return new(value.X, value.Y, value.Z, value.W);
    }

    public void Set(string property, Vector4 value)
    {
        if (_numbers.TryGetValue(property, out var old) && old == value) return;
        _numbers[property] = value;
        Version++;
    }

    public void Set(string property, float value) => Set(property, new Vector4(value, 0, 0, 0));
    public void Set(string property, Color value) => Set(property, new Vector4(value.R, value.G, value.B, value.A));

    public void Set(string property, Texture texture)
    {
        _textures[property] = texture;
        Version++;
    }

    /// <summary>A copy of its own, for a thing whose values change alone.</summary>
    public Material Copy()
    {
        var copy = new Material(Name, Shader);
        foreach (var (key, value) in _numbers) copy._numbers[key] = value;
        foreach (var (key, value) in _textures) copy._textures[key] = value;
        return copy;
    }

    public void Dispose() => IsDestroyed = true;
}
