using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum BlockingObjects { None, TwoD, ThreeD, All }

/// <summary>
/// Changes what pointers hit on the canvas of its object; without one they hit every raycast target. While it is disabled, they pass
/// through the whole canvas.
/// </summary>
public sealed partial class GraphicRaycaster : UiComponent
{
    readonly List<Collider2D> _flat = [];

    /// <summary>Pointers pass through graphics that are seen from behind, such as the hidden side of a turned card.</summary>
    [Stored] public bool IgnoreReversedGraphics { get; set; }

    /// <summary>The colliders that shield a canvas in the world from pointers when they stand in front of it.</summary>
    [Stored] public BlockingObjects BlockingObjects { get; set; }

    /// <summary>One bit for each layer whose colliders count.</summary>
    [Stored] public int BlockingMask { get; set; } = -1;

    /// <summary>The distance along the ray that pointers reach.</summary>
    internal float ReachOf(in PointerRay ray)
    {
        float reach = float.PositiveInfinity;
        if (BlockingObjects == BlockingObjects.None || Canvas is { IsOverlay: true }) return reach;
        if (BlockingObjects is BlockingObjects.ThreeD or BlockingObjects.All
            && World.Part<Physics3D>().Raycast(ray.Origin, ray.Direction, float.MaxValue, out var hit, BlockingMask))
            reach = hit.Distance;
        if (BlockingObjects is not (BlockingObjects.TwoD or BlockingObjects.All) || ray.Direction.Z == 0) return reach;
        // 2D physics ignores depth, so its plane is met at z 0; what is nearer is told by the objects' own z.
        var point = ray.Origin - ray.Direction * (ray.Origin.Z / ray.Direction.Z);
        World.Part<Physics2D>().OverlapPoint(point.AsVector2(), _flat, BlockingMask);
        foreach (var collider in _flat)
        {
            float distance = (collider.Transform.Position.Z - ray.Origin.Z) / ray.Direction.Z;
            if (distance >= 0) reach = Math.Min(reach, distance);
        }
        _flat.Clear();
        return reach;
    }
}
