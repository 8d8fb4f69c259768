using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// How the phone is held. On a desktop the mouse turns it: to the sides and up and down, and on and on at the edge of the screen.
/// </summary>
public sealed class Gyroscope
{
    const float Radian = MathF.PI / 180, RadiansPerUnit = 0.1f * Radian, RadiansAtEdge = 1.5f * Radian, Steepest = 85 * Radian;

    /// <summary>The share of the screen's width at each side, and of its height, in which the phone goes on turning.</summary>
    const float Edge = 0.12f;

    static readonly Quaternion Upright = Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    float _turn, _tilt;

    public bool IsSupported => true;

    /// <summary>Begins upright and level each time it is switched on.</summary>
    public bool IsEnabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            (_turn, _tilt) = (0, 0);
        }
    }

    /// <summary>
    /// From the phone (x to its right, y to its top, z out of its screen) to the earth (x east, y north, z up). Upright and facing
    /// north it is a quarter turn about x.
    /// </summary>
    public Quaternion Attitude =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -_turn) * Upright * Quaternion.CreateFromAxisAngle(Vector3.UnitX, _tilt);

    /// <summary>The mouse's way in one frame.</summary>
    internal void Follow(Vector2 from, Vector2 to)
    {
        if (!IsEnabled || !Screen.Area.Contains(from) || !Screen.Area.Contains(to)) return;
        var change = (to - from) * RadiansPerUnit + new Vector2(AtEdge(to.X / Screen.Width), AtEdge(to.Y / Screen.Height)) * RadiansAtEdge;
        _turn = (_turn + change.X) % MathF.Tau;
        _tilt = Math.Clamp(_tilt + change.Y, -Steepest, Steepest);
    }

    /// <summary>From -1 at one end to 1 at the other, and 0 in between.</summary>
    static float AtEdge(float share) => share < Edge ? share / Edge - 1 : share > 1 - Edge ? 1 - (1 - share) / Edge : 0;
}
