using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Gives the vertices of a skin their colour and bone weights from the nearest shapes, their shade, and their paint.</summary>
sealed class VertexBaker(ModelSource model, Skin skin, PaintAtlas atlas)
{
    /// <summary>The distances above a vertex at which something can shade it.</summary>
    static readonly float[] ShadeSamples = [10, 20, 34];

    readonly SkinShape[] _solids = [.. skin.Solids];
    readonly Skin[] _occluders = [.. model.Skins.Where(other => !other.IsSheer)];

    public ModelVertex Bake(Vector3 point, Vector3 normal)
    {
        var boneShares = new float[model.Bones.Count];
        var (color, bare, total) = (Vector3.Zero, 0f, 0f);
        foreach (var shape in _solids)
        {
            float share = MathF.Exp(-Math.Max(shape.Distance(point), 0) / (1 + shape.Blend / 4)) + 1e-20f;
            color += new Vector3(shape.Color.R, shape.Color.G, shape.Color.B) * share;
            bare += shape.IsBare ? share : 0;
            total += share;
            float link = Math.Clamp(shape.Along(point) - 0.5f, 0, shape.Bones.Length - 1);
            boneShares[shape.Bones[(int)link]] += share * (1 - link % 1);
            boneShares[shape.Bones[(int)MathF.Ceiling(link)]] += share * (link % 1);
        }
        color /= total;
        var (uv, moodStep) = atlas.Locate(skin, point);
        var surface = new MeshSurface
        {
            Glow = skin.Glow,
            Gloss = skin.Gloss,
            Facets = skin.HasFacets ? 1 : 0,
            Outline = skin.OutlineWidth,
            Occlusion = skin.IsOpen ? 0 : Occlusion(point, normal),
            Paint = PaintAmount(normal) * (1 - bare / total),
            MoodStep = moodStep,
        };
        return new(point, normal, uv, new Color(color.X, color.Y, color.Z), HeaviestBones(boneShares), surface);
    }

    static BoneWeight HeaviestBones(float[] shares)
    {
        Span<int> bones = stackalloc int[4];
        var weights = Vector4.Zero;
        for (int i = 0; i < bones.Length; i++)
        {
            weights[i] = shares.Max();
            bones[i] = Array.IndexOf(shares, weights[i]);
            shares[bones[i]] = 0;
        }
        return new(bones[0], bones[1], bones[2], bones[3], weights / Vector4.Sum(weights));
    }

    /// <summary>Paint fades where the surface turns away from it, since it would smear there.</summary>
    float PaintAmount(Vector3 normal) => skin.Paint switch
    {
        null => 0,
        { GoesThrough: true } => 1,
        var paint => Math.Clamp(Vector3.Normalize(Vector3.TransformNormal(normal, paint.FromModel)).Z * 5 + 0.7f, 0, 1),
    };

    /// <summary>From 0 in the open to 1: how much nearer other surfaces are, above the vertex, than a flat one would be.</summary>
    float Occlusion(Vector3 point, Vector3 normal)
    {
        var direction = Vector3.Normalize(normal - 0.6f * Vector3.UnitY);
        float sum = 0;
        foreach (float distance in ShadeSamples)
        {
            float open = distance * Vector3.Dot(direction, normal), nearest = open;
            foreach (var occluder in _occluders) nearest = Math.Min(nearest, occluder.Distance(point + direction * distance));
            sum += Math.Clamp((open - nearest) / distance, 0, 1);
        }
        return sum / ShadeSamples.Length;
    }
}
