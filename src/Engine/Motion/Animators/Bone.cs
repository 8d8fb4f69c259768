using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A joint of a model. Clips pose it relative to its rest pose and address it by group, so one clip fits models of any proportions.
/// </summary>
public sealed partial class Bone : Component
{
    /// <summary>The name that clips use. Mirrored twins and the links of a chain share it.</summary>
    [Stored] public string Group { get; set; } = "";

    /// <summary>Its pose is mirrored at the plane x = 0.</summary>
    [Stored] public bool IsMirrored { get; set; }

    /// <summary>Its index in a chain, from 0.</summary>
    [Stored] public int Link { get; set; }

    /// <summary>Its local position in the rest pose, which is neither rotated nor scaled.</summary>
    [Stored] public Vector3 RestPosition { get; set; }

    /// <summary>Rotation in degrees.</summary>
    [Stored]
    public Vector3 Turn
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Transform.LocalAngles = IsMirrored ? new(value.X, -value.Y, -value.Z) : value;
        }
    }

    /// <summary>Offset from <see cref="RestPosition"/>.</summary>
    [Stored]
    public Vector3 Shift
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Transform.LocalPosition = RestPosition + (IsMirrored ? value with { X = -value.X } : value);
        }
    }

    /// <summary>Added to a scale of 1.</summary>
    [Stored]
    public Vector3 Grow
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Transform.LocalScale = Vector3.One + value;
        }
    }
}
