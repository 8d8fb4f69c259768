using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// Cached references to the object's running UI components, so that painting and layout needn't search for them.
partial class RectTransform
{
    internal Graphic? Graphic;
    internal Shadow? Shadow, Outline;
    internal ItalicEffect? Italic;
    internal RectMask? RectMask;
    internal ShapeMask? ShapeMask;
    internal CanvasGroup? Group;
    internal Canvas? Canvas;

    /// <summary>
    /// A purely visual scale of this object and its descendants while a control is pressed. It affects neither the transform nor hit
    /// testing.
    /// </summary>
    internal float Growth = 1;

    /// <summary>The axis-aligned bounds in world space; on an overlay canvas that is the logical screen.</summary>
    public Rect WorldBounds
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            GetWorldCorners(corners);
            var min = Vector3.Min(Vector3.Min(corners[0], corners[1]), Vector3.Min(corners[2], corners[3]));
            var max = Vector3.Max(Vector3.Max(corners[0], corners[1]), Vector3.Max(corners[2], corners[3]));
            return Rect.FromMinMax(new(min.X, min.Y), new(max.X, max.Y));
        }
    }

    /// <summary>Intersects a ray with the rectangle's plane and returns the point in local space; false if they don't intersect.</summary>
    public bool TryGetLocal(in PointerRay ray, out Vector2 point)
    {
        // Use only the x and y axes: z doesn't matter and may be scaled to 0.
        var world = ToWorld;
        Vector3 right = new(world.M11, world.M12, world.M13), up = new(world.M21, world.M22, world.M23), normal = Vector3.Cross(right, up);
        float size = normal.LengthSquared(), facing = Vector3.Dot(ray.Direction, normal);
        float distance = Vector3.Dot(world.Translation - ray.Origin, normal) / facing;
        point = default;
        if (size == 0 || facing == 0 || distance < 0) return false;
        var met = ray.Origin + ray.Direction * distance - world.Translation;
        point = new(Vector3.Dot(Vector3.Cross(met, up), normal) / size, Vector3.Dot(Vector3.Cross(right, met), normal) / size);
        return true;
    }

    /// <summary>Converts a screen point to local space, through its canvas's camera if it has one.</summary>
    public bool TryGetLocal(Vector2 screenPoint, out Vector2 point)
    {
        point = default;
        return Object.GetInParents<Canvas>() is { } canvas
            ? canvas.TryGetRay(screenPoint, out var ray) && TryGetLocal(ray, out point)
            : TryGetLocal(PointerRay.OfScreen(screenPoint), out point);
    }

    public bool ContainsScreenPoint(Vector2 screenPoint) => TryGetLocal(screenPoint, out var local) && Rect.Contains(local);

    /// <summary>Converts a screen point to the world position on the rectangle's plane.</summary>
    public bool TryGetWorld(Vector2 screenPoint, out Vector3 point)
    {
        bool met = TryGetLocal(screenPoint, out var local);
        point = ToWorldPoint(new(local, 0));
        return met;
    }
}
