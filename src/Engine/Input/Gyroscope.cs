using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// The phone's orientation. On a desktop, the mouse turns the phone while it is captured (<see cref="Input.IsMouseCaptured"/>).
/// </summary>
public sealed class Gyroscope
{
    const float Radian = MathF.PI / 180, RadiansPerUnit = 0.1f * Radian, Steepest = 85 * Radian;

    /// <summary>Movement in each frame while the mouse rests at the edge.</summary>
    const float UnitsAtEdge = 15;

    /// <summary>Width of the edge zone, as a fraction of the screen size.</summary>
    const float Edge = 0.12f;

    static readonly Quaternion Upright = Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    float _turn, _tilt;

    /// <summary>Whether the mouse has been away from the edge. It may lie there when the phone starts to follow it.</summary>
    bool _hasLeftEdge;

    public bool IsSupported => true;

    /// <summary>Enabling resets the attitude to upright and level, and the sensitivity.</summary>
    public bool IsEnabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Sensitivity = 1;
            Hold(0);
        }
    }

    /// <summary>How far the mouse turns the phone: 1 is a tenth of a degree for each unit of the screen.</summary>
    public float Sensitivity { get; set; } = 1;

    /// <summary>
    /// Rotation from phone space (x right, y up, z out of the screen) to earth space (x east, y north, z up). Upright and facing north, it
    /// is a quarter turn about x.
    /// </summary>
    public Quaternion Attitude =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -_turn) * Upright * Quaternion.CreateFromAxisAngle(Vector3.UnitX, _tilt);

    /// <summary>Faces north again, tilted upwards by this angle in radians.</summary>
    public void Hold(float tilt) => (_turn, _tilt, _hasLeftEdge) = (0, Math.Clamp(tilt, -Steepest, Steepest), false);

    /// <summary>Follows a mouse that moves without limits.</summary>
    internal void Turn(Vector2 movement)
    {
        if (!IsEnabled) return;
        movement *= RadiansPerUnit * Sensitivity;
        _turn = (_turn + movement.X) % MathF.Tau;
        _tilt = Math.Clamp(_tilt + movement.Y, -Steepest, Steepest);
    }

    /// <summary>Follows a mouse that stops at the screen's edge: the phone keeps turning while the mouse is there, or beyond it.</summary>
    internal void Follow(Vector2 from, Vector2 to)
    {
        (from, to) = (Vector2.Clamp(from, default, Screen.Area.Size), Vector2.Clamp(to, default, Screen.Area.Size));
        var edge = new Vector2(AtEdge(to.X / Screen.Width), AtEdge(to.Y / Screen.Height));
        _hasLeftEdge |= edge == default;
        Turn(_hasLeftEdge ? to - from + edge * UnitsAtEdge : to - from);
    }

    /// <summary>Returns -1 at one edge, 1 at the other and 0 outside the edge zones.</summary>
    static float AtEdge(float share) => share < Edge ? share / Edge - 1 : share > 1 - Edge ? 1 - (1 - share) / Edge : 0;
}
