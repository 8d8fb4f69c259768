using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum CompositeGeometry
{
    /// <summary>Only the edges: triggers and queries find nothing inside.</summary>
    Outlines,

    /// <summary>Filled.</summary>
    Polygons,
}

public enum CompositeGeneration
{
    /// <summary>Follows every change of its parts.</summary>
    Synchronous,

    /// <summary>Keeps its geometry until <see cref="CompositeCollider2D.GenerateGeometry"/> is called.</summary>
    Manual,
}

/// <summary>
/// Merges the colliders on its object and below that are <see cref="Collider2D.UsedByComposite"/> into one without inner edges, so that
/// nothing catches on the seam between two of them.
/// </summary>
public sealed partial class CompositeCollider2D : Collider2D
{
    readonly ShapeList2D _merged = new();
    bool _isMerged;

    [Stored] public CompositeGeometry GeometryType { get; set => ChangeGeometry(ref field, value); } = CompositeGeometry.Polygons;
    [Stored] public CompositeGeneration GenerationType { get; set; }

    /// <summary>A corner that lies nearer than this to the line between its neighbours is dropped.</summary>
    [Stored] public float VertexDistance { get; set => ChangeGeometry(ref field, value); } = 0.0005f;

    /// <summary>Rounds the outer corners and makes the shape larger by that much.</summary>
    [Stored] public float EdgeRadius { get; set => ChangeGeometry(ref field, value); }

    /// <summary>Gaps between its parts are closed up to this width.</summary>
    [Stored] public float OffsetDistance { get; set => ChangeGeometry(ref field, value); } = 0.001f;

    /// <summary>The merged outlines in its own space: counter-clockwise, and clockwise round holes.</summary>
    public IReadOnlyList<Vector2[]> Paths
    {
        get
        {
            World.Part<Physics2D>().Sync();
            return Merged.Outlines;
        }
    }

    ShapeList2D Merged
    {
        get
        {
            if (_isMerged) return _merged;
            _merged.Clear();
            // Without a size it has no space of its own; the parts are merged when it has one again.
            if (!Matrix3x2.Invert(Flatten(Transform.ToWorld), out var fromWorld)) return _merged;
            _isMerged = true;
            foreach (var part in Object.GetAllInChildren<Collider2D>())
                if (part.IsRunning && part.Composite == this) part.AddShapesTo(_merged, Flatten(part.Transform.ToWorld) * fromWorld);
            _merged.Merge(VertexDistance, OffsetDistance, EdgeRadius, isHollow: GeometryType == CompositeGeometry.Outlines);
            return _merged;
        }
    }

    /// <summary>Merges the parts anew before the next step or query.</summary>
    public void GenerateGeometry()
    {
        _isMerged = false;
        Invalidate();
    }

    internal void OnPartChanged()
    {
        if (GenerationType == CompositeGeneration.Synchronous) GenerateGeometry();
    }

    protected override void AddShapes(ShapeList2D shapes) => shapes.AddMerged(Merged);

    protected override void OnEnable()
    {
        base.OnEnable();
        _isMerged = false;
        InvalidateBelow(Object);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        InvalidateBelow(Object);
    }

    void ChangeGeometry<T>(ref T member, T value)
    {
        member = value;
        GenerateGeometry();
    }
}
