/*
 * Keeps a material's shader name and property tables in stored form, and builds the live material
 * from them: plain values are set first, then each texture with its offset and scale.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A null texture leaves the property without a texture.</summary>
[Stored]
public readonly partial record struct MaterialTexture(string Property, Texture? Texture, Vector2 Offset, Vector2 Scale);

/// <summary>A material as the archive keeps it: a shader and its properties by name.</summary>
public sealed partial class MaterialData
{
    [Stored] public string Shader = "default";
    [Stored] public Dictionary<string, Color> Colors = [];
    [Stored] public Dictionary<string, Vector4> Vectors = [];
    [Stored] public Dictionary<string, float> Floats = [];
    [Stored] public MaterialTexture[] Textures = [];

    public Material ToMaterial(string name)
    {
        var material = new Material(name, Shader);
        foreach (var (property, value) in Colors) material.Set(property, value);
        foreach (var (property, value) in Vectors) material.Set(property, value);
        foreach (var (property, value) in Floats) material.Set(property, value);
        foreach (var (property, texture, offset, scale) in Textures)
        {
            if (texture is not null) material.Set(property, texture);
            // Offset and scale share one vector, set even when the texture is null: "_Main" with
            // offset (0, 0) and scale (2, 3) gives "_MainArea" = (0, 0, 2, 3). An entry of that
            // name in Vectors, already set above, takes precedence.
            if (!Vectors.ContainsKey(property + "Area")) material.Set(property + "Area", new Vector4(offset.X, offset.Y, scale.X, scale.Y));
        }
        return material;
    }
}
