using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>The materials and render textures of "content/materials".</summary>
sealed class MaterialKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) => SimpleAssetKinds.Elements(workspace, "materials", source => source.Name switch
    {
        "material" => MaterialAsset(workspace, source),
        "rendertexture" => RenderTextureAsset(workspace, source),
        _ => throw new ContentException(source.Location, $"this file holds material and rendertexture, not <{source.Name}>"),
    });

    static ElementAsset MaterialAsset(Workspace workspace, Element source)
    {
        source.AllowOnly("name", "shader");
        string shader = source["shader"] ?? throw new ContentException(source.Location, "a material needs a shader");
        if (ShaderSource.Find(shader) is null)
            throw new ContentException(source.Location, $"there is no shader \"{shader}\": write {string.Join(", ", ShaderSource.Names)}");
        // The empty name doesn't last: the ElementAsset made next throws if the element has no
        // name.
        var placeholder = new Material(source["name"] ?? "", shader);
        return new(workspace, "mat", source, placeholder, () =>
        {
            // The data is new for each compilation. ReadProperties appends to Textures, so reused
            // data would collect them twice.
            var data = new MaterialData { Shader = shader };
            foreach (var element in source.Children) ReadProperties(workspace, element, placeholder, data);
            return Serializer.Write(data, target => new StoredLink(workspace.Assets.KeyOf(target)!));
        });
    }

    /// <summary>The element's name is the type, its attributes are the properties.</summary>
    static void ReadProperties(Workspace workspace, Element element, Material material, MaterialData data)
    {
        var values = new ValueReader(workspace.Palette);
        foreach (var (name, given) in element.Attributes)
        {
            // These two aren't properties of the shader. They are read below and apply to every
            // texture named in the same element.
            if (element.Name == "texture" && name is ("offset" or "scale")) continue;
            switch (element.Name)
            {
                case "color": data.Colors[name] = Read<Color>(values, given); break;
                case "number": data.Floats[name] = Read<float>(values, given); break;
                case "vector": data.Vectors[name] = Read<Vector4>(values, given); break;
                case "texture":
                    var texture = (Texture)workspace.Assets.Find(typeof(Texture), given.Text, given.Location);
                    var (offset, scale) = (Read(values, element, "offset", Vector2.Zero), Read(values, element, "scale", Vector2.One));
                    data.Textures = [.. data.Textures, new(name, texture, offset, scale)];
                    break;
                default:
                    throw new ContentException(
                        element.Location, $"a material holds color, number, vector and texture, not <{element.Name}>");
            }
            // The check comes after the value is stored, but an unknown property throws and ends
            // the compilation, so the data isn't written.
            if (material.HasProperty(name)) continue;
            var known = material.Source!.Properties.Keys.Append(Material.Picture);
            throw new ContentException(given.Location, $"the shader \"{material.Shader}\" has no {name}: write {string.Join(", ", known)}");
        }
    }

    static ElementAsset RenderTextureAsset(Workspace workspace, Element source)
    {
        source.AllowOnly("name", "size", "depth");
        var values = new ValueReader(workspace.Palette);
        var size = Read(values, source, "size", Vector2.Zero);
        // A missing size is read as zero and fails this test too, so one message covers both
        // mistakes. "512 0" is refused as well, since each side needs at least 1.
        if (size is not { X: >= 1 and <= Pictures.LargestSide, Y: >= 1 and <= Pictures.LargestSide })
            throw new ContentException(
                source.Location, $"a rendertexture needs a size of up to {Pictures.LargestSide}, as in size=\"512 512\"");
        // Fractions of the size are cut off by the casts, so 512.7 becomes 512. A depth left out
        // becomes 24.
        var data = new Texture2Data { Format = PictureFormat.Render, FilterMode = TextureFilter.Smooth };
        (data.Width, data.Height, data.Depth) = ((int)size.X, (int)size.Y, Read(values, source, "depth", 24));
        return new(workspace, "tex2", source, data.ToTexture(source["name"] ?? ""), () => Serializer.Write(data));
    }

    static T Read<T>(ValueReader values, SourceValue given) => (T)values.Read(typeof(T), given.Text, given.Location)!;

    /// <summary>
    /// The fallback is for an absent attribute only; a present one is always read.
    /// </summary>
    static T Read<T>(ValueReader values, Element element, string attribute, T fallback) =>
        element.Attributes.TryGetValue(attribute, out var given) ? Read<T>(values, given) : fallback;
}
