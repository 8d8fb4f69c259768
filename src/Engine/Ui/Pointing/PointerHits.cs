using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Hit testing that matches drawing: masks and the screen clip, and later siblings are on top.</summary>
static class PointerHits
{
    /// <summary>Collects the objects at a screen point, topmost first.</summary>
    public static void Find(World world, Vector2 point, List<SceneObject> found)
    {
        found.Clear();
        // Beyond the screen nothing is drawn: the window's bars are there.
        if (!Screen.Area.Contains(point)) return;
        foreach (var canvas in world.Part<Canvases>().Layers())
            if (canvas.TryGetRay(point, out var ray)) Visit(canvas.Object, ray, new(Blocks(canvas.Object.Parent)), found);
        found.Reverse();
    }

    /// <param name="Blocks">No canvas group lets pointers through.</param>
    /// <param name="Raycaster">That of the nearest canvas, if it has one.</param>
    readonly record struct Rules(bool Blocks, GraphicRaycaster? Raycaster = null, float Reach = float.PositiveInfinity);

    static void Visit(SceneObject at, in PointerRay ray, Rules rules, List<SceneObject> found)
    {
        if (at.Rect is { } rect)
        {
            if (rect.Canvas is not null && at.Get<GraphicRaycaster>() is { } raycaster)
            {
                if (!raycaster.IsEnabled) return;
                rules = rules with { Raycaster = raycaster, Reach = raycaster.ReachOf(ray) };
            }
            if (rect.Group is { } group)
                rules = rules with { Blocks = group.BlocksRaycasts && (rules.Blocks || group.IgnoreParentGroups) };
            bool isMask = rect.RectMask is not null || rect.ShapeMask is not null;
            var graphic = rect.Graphic;
            bool catches = rules.Blocks && graphic is { RaycastTarget: true };
            if (isMask || catches)
            {
                bool inside = rect.TryGetLocal(ray, out var local) && rect.Rect.Contains(local);
                if (inside && catches && graphic!.IsHit(local) && IsReached(rect, ray, local, rules)) found.Add(at);
                if (isMask && !inside) return;
            }
        }
        var children = at.Children;
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (child.IsActive && child.Rect?.Canvas is not { OverrideSorting: true }) Visit(child, ray, rules, found);
        }
    }

    static bool IsReached(RectTransform rect, in PointerRay ray, Vector2 local, in Rules rules)
    {
        if (rules.Raycaster is not { } raycaster) return true;
        if (raycaster.IgnoreReversedGraphics && Vector3.Dot(rect.Forward, ray.Direction) <= 0) return false;
        return float.IsPositiveInfinity(rules.Reach) || Vector3.Distance(ray.Origin, rect.ToWorldPoint(new(local, 0))) < rules.Reach;
    }

    static bool Blocks(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
        {
            if (at.Rect?.Group is not { } group) continue;
            if (!group.BlocksRaycasts) return false;
            if (group.IgnoreParentGroups) break;
        }
        return true;
    }
}

/// <summary>A ray into the world through a pointer's screen position.</summary>
public readonly record struct PointerRay(Vector3 Origin, Vector3 Direction)
{
    /// <summary>The ray for overlay canvases, which are viewed straight on.</summary>
    public static PointerRay OfScreen(Vector2 point) => new(new(point, -10000), Vector3.UnitZ);
}
