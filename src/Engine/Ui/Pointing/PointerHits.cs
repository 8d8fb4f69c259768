using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Hit testing that matches drawing: masks clip, and later siblings are on top.</summary>
static class PointerHits
{
    /// <summary>Collects the objects at a screen point, topmost first.</summary>
    public static void Find(World world, Vector2 point, List<SceneObject> found)
    {
        found.Clear();
        foreach (var canvas in world.Part<Canvases>().Layers())
            if (canvas.TryGetRay(point, out var ray)) Visit(canvas.Object, ray, Blocks(canvas.Object.Parent), found);
        found.Reverse();
    }

    static void Visit(SceneObject at, in PointerRay ray, bool blocks, List<SceneObject> found)
    {
        if (at.Rect is { } rect)
        {
            if (rect.Group is { } group) blocks = group.BlocksRaycasts && (blocks || group.IgnoreParentGroups);
            bool isMask = rect.RectMask is not null || rect.ShapeMask is not null;
            var graphic = rect.Graphic;
            bool catches = blocks && graphic is { RaycastTarget: true };
            if (isMask || catches)
            {
                bool inside = rect.TryGetLocal(ray, out var local) && rect.Rect.Contains(local);
                if (inside && catches && graphic!.IsHit(local)) found.Add(at);
                if (isMask && !inside) return;
            }
        }
        var children = at.Children;
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (child.IsActive && child.Rect?.Canvas is not { OverrideSorting: true }) Visit(child, ray, blocks, found);
        }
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
