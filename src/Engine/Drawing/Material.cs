using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A shader with values for its properties. Quads that share a material object can share a draw call.</summary>
public sealed class Material(string name, string shader) : IStoredReference, IDisposable
{
    /// <summary>The texture of a mesh, and its offset (XY) and scale (ZW). Every shader has these two.</summary>
    public const string Picture = "_Picture", PictureArea = "_PictureArea";

    /// <summary>1 keeps the back faces that the shader would cull.</summary>
    public const string TwoSided = "_TwoSided";

    /// <summary>The colour that most shaders multiply with.</summary>
    public const string MainColor = "_Color";

    static readonly Vector4 WholePicture = new(0, 0, 1, 1);

    readonly Dictionary<string, Vector4> _numbers = [];
    readonly Dictionary<string, Texture> _textures = [];

    /// <summary>The additive shader with its defaults. It is shared: don't change it.</summary>
    public static Material Additive { get; } = new("additive", "additive");

    public string Name { get; set; } = name;
    public string Shader { get; } = shader;
    public bool IsDestroyed { get; private set; }

    /// <summary>Null when there is no shader of that name.</summary>
    public ShaderSource? Source => field ??= ShaderSource.Find(Shader);

    public IReadOnlyDictionary<string, Vector4> Numbers => _numbers;
    public IReadOnlyDictionary<string, Texture> Textures => _textures;

    /// <summary>Enumerates without allocating, unlike <see cref="Textures"/>.</summary>
    internal Dictionary<string, Texture>.ValueCollection TextureValues => _textures.Values;

    /// <summary>Increases with each change, so that the renderer uploads values only when they are new.</summary>
    public int Version { get; private set; }

    /// <summary>One bit for each of the shader's <see cref="ShaderSource.Features"/> that this material uses.</summary>
    public int Features
    {
        get
        {
            if (Source is not { } source) return 0;
            int features = 0;
            for (int i = 0; i < source.Features.Count; i++)
            {
                string property = source.Features[i];
                bool isChanged = _numbers.TryGetValue(property, out var value) && value != DefaultOf(property);
                if (isChanged || _textures.ContainsKey(property)) features |= 1 << i;
            }
            return features;
        }
    }

    /// <summary>Writes depth and is not translucent.</summary>
    public bool IsSolid => Has(ShaderTraits.Depth) && (Has(ShaderTraits.Opaque) || !_numbers.TryGetValue(MainColor, out var c) || c.W >= 1);

    /// <summary>The outline is left out while a model dissolves, because it would show dark through the holes.</summary>
    public bool DrawsOutline => Has(ShaderTraits.Outline) && GetFloat("_Outline") > 0
        && (!_numbers.TryGetValue("_Dissolve", out var dissolve) || dissolve.X >= 1);

    public bool Has(ShaderTraits trait) => Source?.Has(trait) ?? false;

    /// <summary>Returns the shader's default for a property that was never set.</summary>
    public Vector4 GetVector(string property) => _numbers.TryGetValue(property, out var value) ? value : DefaultOf(property);

    /// <inheritdoc cref="GetVector"/>
    public float GetFloat(string property) => GetVector(property).X;

    /// <inheritdoc cref="GetVector"/>
    public Color GetColor(string property)
    {
        var value = GetVector(property);
        return new(value.X, value.Y, value.Z, value.W);
    }

    public Texture? GetTexture(string property) => _textures.GetValueOrDefault(property);

    /// <summary>Whether setting this property can have any effect.</summary>
    public bool HasProperty(string property) =>
        property is Picture or PictureArea or TwoSided || (Source?.Properties.ContainsKey(property) ?? false);

    public void Set(string property, Vector4 value)
    {
        if (_numbers.TryGetValue(property, out var old) && old == value) return;
        _numbers[property] = value;
        Version++;
    }

    public void Set(string property, float value) => Set(property, new Vector4(value, 0, 0, 0));
    public void Set(string property, Color value) => Set(property, new Vector4(value.R, value.G, value.B, value.A));

    /// <summary>Null removes the texture.</summary>
    public void Set(string property, Texture? texture)
    {
        if (GetTexture(property) == texture) return;
        if (texture is null) _textures.Remove(property);
        else _textures[property] = texture;
        Version++;
    }

    public Material Copy()
    {
        var copy = new Material(Name, Shader);
        foreach (var (key, value) in _numbers) copy._numbers[key] = value;
        foreach (var (key, value) in _textures) copy._textures[key] = value;
        return copy;
    }

    public void Dispose() => IsDestroyed = true;

    Vector4 DefaultOf(string property) =>
        property == PictureArea ? WholePicture : Source?.Properties.GetValueOrDefault(property) ?? default;
}
