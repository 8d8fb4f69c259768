using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Where a view is seen from, for billboards and shaders.</summary>
/// <param name="Zoom">Half heights of the view for one world unit: at a distance of 1, or at any distance when orthographic.</param>
public readonly record struct Viewpoint(Vector3 Position, Quaternion Rotation, bool IsOrthographic, float Zoom)
{
    /// <summary>Looks straight at the logical screen.</summary>
    public static Viewpoint Flat => new(default, Quaternion.Identity, true, 2f / Screen.Height);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>The unit direction from a point towards the viewer.</summary>
    public Vector3 ToViewer(Vector3 point) => IsOrthographic || point == Position ? -Forward : Vector3.Normalize(Position - point);
}
