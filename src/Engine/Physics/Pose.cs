using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>A position and a rotation in world space.</summary>
readonly record struct Pose(Vector3 Position, Quaternion Rotation)
{
    /// <summary>No coordinate or size may be larger: the solvers have no precision left there, and their trees overflow.</summary>
    public const float Limit = 1e6f;

    public static Pose Of(Transform transform) => new(transform.Position, transform.Rotation);

    /// <summary>False for NaN too.</summary>
    public static bool IsValid(Vector3 value) => value.LengthSquared() < Limit * Limit;

    public static bool IsValid(Vector2 value) => IsValid(new Vector3(value, 0));

    public static bool IsValid(Quaternion value) => value.LengthSquared() is > 0.01f and < 100;

    /// <summary>The rotation that leads to another pose, as an axis whose length is the angle in radians.</summary>
    public Vector3 TurnTo(in Pose other)
    {
        if (Rotation == other.Rotation) return default;
        var turn = other.Rotation * Quaternion.Conjugate(Rotation);
        var axis = new Vector3(turn.X, turn.Y, turn.Z) * (turn.W < 0 ? -1 : 1);
        float sine = axis.Length();
        return sine < 1e-7f ? default : axis * (2 * MathF.Atan2(sine, MathF.Abs(turn.W)) / sine);
    }

    /// <summary>The opposite of <see cref="TurnTo"/>.</summary>
    public Quaternion Turned(Vector3 turn)
    {
        float angle = turn.Length();
        return angle < 1e-7f ? Rotation : Quaternion.Normalize(Quaternion.CreateFromAxisAngle(turn / angle, angle) * Rotation);
    }
}
