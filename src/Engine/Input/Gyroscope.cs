using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// The phone's orientation. On a desktop the mouse drives it: the middle of the screen is straight ahead, and the phone keeps turning while
/// the mouse rests at the screen's edge. It waits for the first movement, because the mouse may lie anywhere when it is enabled.
/// </summary>
public sealed class Gyroscope
{
    const float Radian = MathF.PI / 180, RadiansPerUnit = 0.1f * Radian, RadiansAtEdge = 1.5f * Radian, Steepest = 85 * Radian;

    /// <summary>Width of the edge zone in which the phone keeps turning, as a fraction of the screen size.</summary>
    const float Edge = 0.12f;

    static readonly Quaternion Upright = Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    float _turn, _tilt;
    bool _hasMoved;

    public bool IsSupported => true;

    /// <summary>Enabling resets the attitude to upright and level.</summary>
    public bool IsEnabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            (_turn, _tilt, _hasMoved) = (0, 0, false);
        }
    }

    /// <summary>
    /// Rotation from phone space (x right, y up, z out of the screen) to earth space (x east, y north, z up). Upright and facing north, it
    /// is a quarter turn about x.
    /// </summary>
    public Quaternion Attitude =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -_turn) * Upright * Quaternion.CreateFromAxisAngle(Vector3.UnitX, _tilt);

    /// <summary>Applies one frame's mouse movement.</summary>
    internal void Follow(Vector2 from, Vector2 to)
    {
        if (!IsEnabled || !Screen.Area.Contains(from) || !Screen.Area.Contains(to)) return;
        if (!_hasMoved && from == to) return;
        if (!_hasMoved) from = Screen.Area.Size / 2;
        _hasMoved = true;
        var change = (to - from) * RadiansPerUnit + new Vector2(AtEdge(to.X / Screen.Width), AtEdge(to.Y / Screen.Height)) * RadiansAtEdge;
        _turn = (_turn + change.X) % MathF.Tau;
        _tilt = Math.Clamp(_tilt + change.Y, -Steepest, Steepest);
    }

    /// <summary>Returns -1 at one edge, 1 at the other and 0 outside the edge zones.</summary>
    static float AtEdge(float share) => share < Edge ? share / Edge - 1 : share > 1 - Edge ? 1 - (1 - share) / Edge : 0;
}
