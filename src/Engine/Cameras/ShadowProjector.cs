using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Real shadows for a small scene. A light camera draws the layer "ShadowCaster" into a texture, and the <see cref="Projector"/> on this
/// object casts it back. Both are fitted each frame around the casters among the children of the object named "Plane".
/// </summary>
public sealed partial class ShadowProjector : Component
{
    const string CasterLayer = "ShadowCaster", CasterParent = "Plane";

    static readonly Material Silhouette = new("silhouette", "silhouette");

    readonly List<Renderer> _casters = [];
    Projector? _projector;
    RenderTexture? _texture;

    /// <summary>Null adds one to this object.</summary>
    [Stored] public Camera? LightCamera { get; set; }

    /// <summary>How far the fitted box reaches beyond the casters, in world units.</summary>
    [Stored] public float boundsOffset = 1;

    /// <summary>What the light camera draws the casters with; null means the "silhouette" shader.</summary>
    [Stored] public Material? shadowReplaceShader;

    /// <summary>The side of the shadow texture in pixels. A small one is faster and softer.</summary>
    [Stored] public int Resolution { get; set; } = 256;

    protected override void OnFirstFrame()
    {
        if (World.Scenes.Find(CasterParent) is not { } plane)
        {
            Log.Error($"{this} casts no shadows: the scene has no object named \"{CasterParent}\"");
            return;
        }
        _projector = Object.Require<Projector>();
        if (LightCamera is null) AddLightCamera(_projector);
        foreach (var child in plane.Children)
            if (child.Layer == Layers.Named(CasterLayer)) child.GetAllInChildren(_casters);
    }

    protected override void OnLateFrame()
    {
        if (_projector.Live() is not { } projector || LightCamera.Live() is not { } camera) return;
        var box = default(Bounds);
        foreach (var caster in _casters)
            if (!caster.IsDestroyed) box = box.Union(caster.Bounds);
        ShadowUtils.SetLightCamera(box with { Extents = box.Extents + new Vector3(boundsOffset) }, camera);
        projector.Match(camera);
    }

    protected override void OnDestroy() => _texture?.Dispose();

    void AddLightCamera(Projector projector)
    {
        int side = Math.Clamp(Resolution, 16, 4096);
        _texture = new RenderTexture("shadow", side, side, depth: 0);
        var camera = LightCamera = Object.Add<Camera>();
        (camera.Orthographic, camera.CullingMask, camera.BackgroundColor) = (true, Layers.Mask(CasterLayer), Color.Clear);
        (camera.TargetTexture, camera.ReplacementMaterial) = (_texture, shadowReplaceShader ?? Silhouette);
        // Before every camera that shows the shadow.
        (camera.IsShadowCamera, camera.Depth) = (true, -100);
        projector.OwnMaterial().Set("_ShadowTex", _texture);
        projector.IgnoreLayers |= camera.CullingMask;
    }
}

public static class ShadowUtils
{
    /// <summary>Makes a camera orthographic and moves it, without turning it, so that it sees exactly the box.</summary>
    public static void SetLightCamera(Bounds b, Camera lightCamera)
    {
        var transform = lightCamera.Transform;
        var turned = (b with { Center = default }).Transform(Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(transform.Rotation)));
        var reach = Vector3.Max(turned.Extents, new(0.0001f));
        transform.Position = b.Center - transform.Forward * reach.Z;
        (lightCamera.Orthographic, lightCamera.Aspect, lightCamera.OrthographicSize) = (true, reach.X / reach.Y, reach.Y);
        (lightCamera.NearClipPlane, lightCamera.FarClipPlane) = (0, 2 * reach.Z);
    }
}
