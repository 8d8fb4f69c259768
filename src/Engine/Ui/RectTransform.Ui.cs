using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// The running components of the user interface that a canvas and a layout look for on every object, so that they needn't search.
partial class RectTransform
{
    internal Graphic? Graphic;
    internal Shadow? Effect;
    internal RectMask? RectMask;
    internal ShapeMask? ShapeMask;
    internal CanvasGroup? Group;
    internal Canvas? Canvas;

    /// <summary>The upright rectangle around it, in the world; on an overlay canvas that is the logical screen.</summary>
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

    /// <summary>Where a line of sight meets its plane, in its own space; false when it never does.</summary>
    public bool TryGetLocal(in PointerRay ray, out Vector2 point)
    {
        var world = ToWorld;
        if (world is { M12: 0, M13: 0, M21: 0, M23: 0 } && ray.Direction is { X: 0, Y: 0 })
        {
            point = new((ray.Origin.X - world.M41) / world.M11, (ray.Origin.Y - world.M42) / world.M22);
            return world.M11 != 0 && world.M22 != 0;
        }
        point = default;
        if (!Matrix4x4.Invert(world, out var inverse)) return false;
        var origin = Vector3.Transform(ray.Origin, inverse);
        var way = Vector3.TransformNormal(ray.Direction, inverse);
        if (way.Z == 0 || -origin.Z / way.Z < 0) return false;
        var met = origin + way * (-origin.Z / way.Z);
        point = new(met.X, met.Y);
        return true;
    }

    /// <summary>From a point of the screen to its own space, seen as its canvas is.</summary>
    public bool TryGetLocal(Vector2 screenPoint, out Vector2 point)
    {
        point = default;
        return Object.GetAbove<Canvas>() is { } canvas
            ? canvas.TryGetRay(screenPoint, out var ray) && TryGetLocal(ray, out point)
            : TryGetLocal(PointerRay.OfScreen(screenPoint), out point);
    }

    public bool ContainsScreenPoint(Vector2 screenPoint) => TryGetLocal(screenPoint, out var local) && Rect.Contains(local);

    /// <summary>From a point of the screen to the world, on its own plane.</summary>
    public bool TryGetWorld(Vector2 screenPoint, out Vector3 point)
    {
        bool met = TryGetLocal(screenPoint, out var local);
        point = ToWorldPoint(new(local, 0));
        return met;
    }
}
