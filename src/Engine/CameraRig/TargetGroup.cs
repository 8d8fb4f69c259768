using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Several things that a virtual camera frames together when it follows this object. Inactive ones don't count.</summary>
public sealed partial class TargetGroup : Component
{
    [Stored] public List<Transform> Targets { get; set; } = [];

    /// <summary>The room around each target, in world units.</summary>
    [Stored] public float Radius { get; set; } = 1;

    /// <summary>The box around the targets: its centre in the world, its size along the camera's axes. Null without targets.</summary>
    internal (Vector3 Center, Vector3 Size)? Measure(Quaternion cameraRotation)
    {
        var toCamera = Quaternion.Inverse(cameraRotation);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var target in Targets)
        {
            if (target.Live() is not { Object.IsActiveInTree: true }) continue;
            var point = Vector3.Transform(target.Position, toCamera);
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        }
        return min.X > max.X ? null : (Vector3.Transform((min + max) / 2, cameraRotation), max - min + new Vector3(2 * Radius));
    }
}
