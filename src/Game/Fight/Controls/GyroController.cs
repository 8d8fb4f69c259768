namespace Kelvarin.Game;

/// <summary>Turns its object with the phone. Whenever it is enabled, it starts from where the object looks.</summary>
public sealed partial class GyroController : Component
{
    const float LOW_PASS_FILTER_FACTOR = 0.2f;

    /// <summary>How much further the mouse turns the view for each step of the player's setting.</summary>
    const float TurnPerSpeed = 0.5f;

    static readonly Quaternion _baseIdentity = Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    readonly Quaternion _baseOrientationRotationFix = Quaternion.Identity;
    Quaternion _cameraBase, _referanceRotation;

    protected override void OnEnable()
    {
        var gyroscope = World.Input.Gyroscope;
        gyroscope.IsEnabled = true;
        gyroscope.Hold(MathF.Asin(Math.Clamp(Transform.Forward.Y, -1, 1)));

        var back = Vector3.Transform(-Vector3.UnitZ, gyroscope.Attitude) with { Z = 0 };
        var calibration = RotationTo(Vector3.Transform(Vector3.UnitY, _baseOrientationRotationFix), back);
        _cameraBase = RotationTo(Vector3.UnitZ, Transform.Forward with { Y = 0 });
        _referanceRotation = Quaternion.Inverse(_baseOrientationRotationFix * _baseIdentity) * Quaternion.Inverse(calibration);
    }

    protected override void OnFrame()
    {
        var gyroscope = World.Input.Gyroscope;
        float speed = PlayerPersistent.Current?.GyroSpeed ?? 0;
        gyroscope.Sensitivity = 1 + speed * TurnPerSpeed;
        var turned = _referanceRotation * gyroscope.Attitude;

        // The phone's space is right-handed, the world's isn't.
        var goal = _cameraBase * new Quaternion(turned.X, turned.Y, -turned.Z, -turned.W);
        float share = LOW_PASS_FILTER_FACTOR * (speed + 1);
        Transform.Rotation = Quaternion.Slerp(Transform.Rotation, goal, Math.Min(share, 1));
    }

    static Quaternion RotationTo(Vector3 from, Vector3 to) =>
        to.LengthSquared() < 1e-8f ? Quaternion.Identity : Angles.FromTo(from, to);
}
