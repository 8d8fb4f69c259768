using System.Numerics;
using nkast.Aether.Physics2D.Collision;

namespace Kelvarin.Engine;

/// <summary>One convex piece of a collider.</summary>
readonly record struct PieceRef(Collider2D Collider, int Index)
{
    public Convex2D Shape => Collider.WorldPiece(Index);
}

/// <summary>
/// The bounding-box tree over the pieces of all 2D colliders, solid or not. A box covers the way travelled in the last step.
/// </summary>
sealed class PieceTree
{
    readonly DynamicTree<PieceRef> _tree = new();
    readonly List<PieceRef> _found = [];
    readonly BroadPhaseQueryCallback _collect;

    public PieceTree() => _collect = proxy =>
    {
        _found.Add(_tree.GetUserData(proxy));
        return true;
    };

    public int Add(Collider2D collider, int piece)
    {
        var box = BoxOf(collider.WorldPiece(piece), default, 0);
        int proxy = _tree.AddProxy(ref box);
        _tree.SetUserData(proxy, new PieceRef(collider, piece));
        return proxy;
    }

    public void Move(int proxy, in Convex2D shape, Vector2 travel)
    {
        var box = BoxOf(shape, -travel, 0);
        _tree.MoveProxy(proxy, ref box, travel.ToSolver());
    }

    public void Remove(int proxy)
    {
        _tree.SetUserData(proxy, default);
        _tree.RemoveProxy(proxy);
    }

    /// <summary>The pieces that a shape may meet when it moves along a way; valid until the next call.</summary>
    public List<PieceRef> Near(in Convex2D shape, Vector2 way = default, float margin = 0)
    {
        var box = BoxOf(shape, way, margin);
        _found.Clear();
        _tree.Query(_collect, ref box);
        return _found;
    }

    static AABB BoxOf(in Convex2D shape, Vector2 way, float margin)
    {
        var (min, max) = shape.Bounds;
        min = Vector2.Min(min, min + way) - new Vector2(margin);
        max = Vector2.Max(max, max + way) + new Vector2(margin);
        return new AABB(min.ToSolver(), max.ToSolver());
    }
}
