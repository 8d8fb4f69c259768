using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>The preview's own camera: it frames what a tree shows in the world. Dragging turns it, the wheel zooms.</summary>
sealed class OrbitCamera
{
    const float FieldOfView = 26, Margin = 1.06f;

    readonly IReadOnlyList<SceneObject> _roots;

    /// <summary>Models face along z like everything that moves; pictures and sets are seen along z.</summary>
    readonly float _front;

    public OrbitCamera(Camera camera, IReadOnlyList<SceneObject> roots)
    {
        (Camera, _roots) = (camera, roots);
        var meshes = roots.SelectMany(root => root.GetAllInChildren<MeshRenderer>()).ToList();
        bool isModel = meshes.Count > 0 && meshes.All(mesh => mesh is SkinnedMeshRenderer || mesh.Material?.Shader == "toon");
        _front = isModel ? 180 : 0;
        Angles = meshes.Count > 0 ? new(20, 10) : default;
        (camera.Orthographic, camera.FieldOfView) = (meshes.Count == 0, FieldOfView);
        // In a flat scene, what stands lower on the screen is in front.
        if (camera.Orthographic) camera.SortAxis = Vector3.UnitY;
    }

    public Camera Camera { get; }

    /// <summary>Degrees around the subject from its front, and above it.</summary>
    public Vector2 Angles { get; set; }

    public float Zoom { get; set; } = 1;

    /// <summary>What it keeps in view; null until something was seen.</summary>
    public Bounds? Subject { get; set; }

    /// <summary>Grows the subject by all that is drawn now.</summary>
    public void Measure()
    {
        foreach (var renderer in _roots.SelectMany(root => root.GetAllInChildren<Renderer>(onlyActive: true)))
        {
            if (renderer is Skybox || !renderer.IsRunning) continue;
            var bounds = renderer.Bounds;
            if (bounds.Extents.Length() is > 0 and < float.PositiveInfinity) Subject = Subject?.Union(bounds) ?? bounds;
        }
    }

    public void Steer(Input input)
    {
        foreach (var pointer in input.Pointers)
            if (pointer.IsHeld) Angles = new(Angles.X + pointer.Moved.X / 4, Math.Clamp(Angles.Y - pointer.Moved.Y / 4, -90, 90));
        Zoom = Math.Clamp(Zoom * MathF.Pow(1.1f, input.Wheel.Y), 0.05f, 20);
    }

    /// <summary>Moves the camera. Its distance doesn't depend on the angle around, so that all sides have one scale.</summary>
    public void PlaceCamera()
    {
        var (center, reach) = Subject ?? new(default, new(5));
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(Math.Abs(Angles.Y)));
        float radius = Math.Max(reach.X, reach.Z);
        float halfHeight = Math.Max(reach.Y * cos + radius * sin, radius / Camera.Aspect) * Margin / Zoom;
        float distance = halfHeight / MathF.Tan(float.DegreesToRadians(FieldOfView / 2)) + radius * 0.25f;
        Camera.Transform.LocalAngles = new(Angles.Y, _front + Angles.X, 0);
        Camera.Transform.Position = center - Camera.Transform.Forward * distance;
        (Camera.OrthographicSize, Camera.NearClipPlane, Camera.FarClipPlane) = (halfHeight, distance / 20, distance * 4 + reach.Length());
    }
}
