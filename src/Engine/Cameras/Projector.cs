using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Casts a picture along its forward axis: each renderer in its frustum that receives shadows is drawn again with the projector's
/// material, usually one of the "shadow" shader.
/// </summary>
public sealed partial class Projector : Component
{
    Material? _own;

    [Stored]
    public Material? Material
    {
        get;
        set => (field, _own) = (value, null);
    }

    [Stored] public bool Orthographic { get; set; } = true;

    /// <summary>Half the height of an orthographic frustum, in world units.</summary>
    [Stored] public float OrthographicSize { get; set; } = 1;

    [Stored] public float FieldOfView { get; set; } = 30;
    [Stored] public float AspectRatio { get; set; } = 1;
    [Stored] public float NearClipPlane { get; set; } = 0.1f;
    [Stored] public float FarClipPlane { get; set; } = 100;

    /// <summary>One bit for each layer that it leaves alone.</summary>
    [Stored] public int IgnoreLayers { get; set; }

    /// <summary>The copy of its material that it draws with; without a material, a plain one of the "shadow" shader.</summary>
    public Material OwnMaterial() => _own ??= Material?.Copy() ?? new Material(Object.Name, "shadow");

    /// <summary>Takes over the position and the frustum of an orthographic camera, so that it casts back what that one sees.</summary>
    public void Match(Camera camera)
    {
        (Orthographic, OrthographicSize, AspectRatio) = (true, camera.OrthographicSize, camera.Aspect);
        (NearClipPlane, FarClipPlane) = (camera.NearClipPlane, camera.FarClipPlane);
        if (camera.Object != Object) (Transform.Position, Transform.Rotation) = (camera.Transform.Position, camera.Transform.Rotation);
    }

    internal void DrawOnto(Renderer renderer, DrawQueue queue)
    {
        if ((IgnoreLayers >> renderer.Object.Layer & 1) != 0 || OwnMaterial().Textures.Count == 0) return;
        float zoom = Orthographic ? Frustum.ZoomOfSize(OrthographicSize) : Frustum.ZoomOfAngle(FieldOfView);
        var toClip =
            Frustum.FromWorld(Transform) * Frustum.Projection(Orthographic, new(zoom / AspectRatio, zoom), NearClipPlane, FarClipPlane);
        if (!Camera.Sees(renderer.Bounds, toClip)) return;
        var (material, columns) = (OwnMaterial(), Matrix4x4.Transpose(toClip));
        material.Set("_ProjectX", columns.X);
        material.Set("_ProjectY", columns.Y);
        material.Set("_ProjectZ", columns.Z);
        material.Set("_ProjectW", columns.W);
        renderer.Draw(queue, material);
    }

    protected override void OnEnable() => World.Part<Cameras>().Projectors.Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Projectors.Remove(this);
}
