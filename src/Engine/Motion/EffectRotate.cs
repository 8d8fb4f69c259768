using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Rotates its object about its own axes, in degrees per second of real time.</summary>
public sealed partial class EffectRotate : Component
{
    [Stored] public float SpeedX, SpeedY, SpeedZ;

    protected override void OnFrame()
    {
        var step = Angles.ToRotation(new Vector3(SpeedX, SpeedY, SpeedZ) * World.Clock.UnscaledDelta);
        // Rounding errors would add up over hours and distort the object.
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * step);
    }
}
