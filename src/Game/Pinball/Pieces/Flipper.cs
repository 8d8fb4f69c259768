namespace Kelvarin.Game.Pinball;

/// <summary>
/// A blade along its local x axis. Its body is teleported, so it only blocks: balls get their speed from <see cref="RayFlip"/>, which
/// makes a shot depend on where the ball is and not on how frames and physics steps happen to fall.
/// </summary>
public sealed partial class Flipper : TablePiece
{
    [Stored] public bool IsParalysised;

    /// <summary>The raised pose, in degrees about the vertical axis.</summary>
    [Stored] float _flipAngle;

    /// <summary>Degrees a frame.</summary>
    [Stored] float _flipSpeed;

    /// <summary>A struck ball is moved ahead by this many seconds of its new velocity.</summary>
    [Stored] float _blinkRant;

    /// <summary>Struck balls fly away from this point.</summary>
    [Stored] Transform _addSpeedPos;

    /// <summary>The kick's speed for each unit of sideways distance from the pivot.</summary>
    [Stored] float _addSpeedRant;
    [Stored] float _maxSpeed;
    [Stored] Transform[] _dotTrans = [];

    /// <summary>The blade's outline: two circles this far apart.</summary>
    [Stored] float _length, _baseRadius, _tipRadius;

    readonly List<RayHit3D> _hits = [];
    readonly List<Ball> _ahead = [];
    Body3D _body = null!;
    Quaternion _upRotation, _downRotation, _aimRotation;
    Vector3[] _prevDotPos = [];
    Vector3 _addSpeedPoint;

    /// <summary>1 if the face that strikes is on the side of local +z, otherwise -1.</summary>
    float _faceSide;

    public void OnPush()
    {
        _aimRotation = _upRotation;
        if (IsParalysised) return;
        Play(Cfg.FlipperUp);
        Flash();
    }

    public void OnRelease()
    {
        _aimRotation = _downRotation;
        if (!IsParalysised) Play(Cfg.FlipperDown);
    }

    protected override void OnWake()
    {
        IsParalysised = false;
        _body = Get<Body3D>()!;
        _addSpeedPoint = _addSpeedPos.Position;
        _aimRotation = _downRotation = Transform.LocalRotation;
        _upRotation = Angles.ToRotation(new(0, _flipAngle, 0));
        _faceSide = MathF.Sign(Transform.Forward.Z);
        _prevDotPos = Array.ConvertAll(_dotTrans, dot => dot.Position);
    }

    // Late, so that a key pressed in this frame already moves the blade.
    protected override void OnLateFrame()
    {
        var previous = Transform.LocalRotation;
        if (IsParalysised || MathF.Abs(Quaternion.Dot(previous, _aimRotation)) > 1 - 1e-6f) return;

        FindBallsAhead();
        Transform.LocalRotation = Angles.RotateTowards(previous, _aimRotation, _flipSpeed);
        _body.Rotation = Transform.Rotation;
        if (_aimRotation == _upRotation) RayFlip();
        for (int i = 0; i < _dotTrans.Length; i++) _prevDotPos[i] = _dotTrans[i].Position;
    }

    /// <summary>Strikes the balls that the blade has swept in this frame.</summary>
    public void RayFlip()
    {
        for (int i = 0; i < _dotTrans.Length; i++)
        {
            var way = _dotTrans[i].Position - _prevDotPos[i];
            World.Part<Physics3D>().RaycastAll(_prevDotPos[i], way, way.Length(), _hits, triggers: false);
            foreach (var hit in _hits)
                if (hit.Collider.Get<Ball>() is { } ball) Strike(ball);
        }

        // Rays miss a ball that lies between them or contains their origin, and a weak kick leaves the ball inside the blade.
        foreach (var ball in _ahead)
        {
            var local = Transform.ToLocalPoint(ball.Position);
            float clearance = ball.Radius + float.Lerp(_baseRadius, _tipRadius, local.X / _length);
            if (local.Z * _faceSide >= clearance) continue;
            Strike(ball);
            ball.BlinkTo(Transform.ToWorldPoint(local with { Z = clearance * _faceSide }));
        }
    }

    void FindBallsAhead()
    {
        _ahead.Clear();
        foreach (var ball in Round.Balls)
        {
            var local = Transform.ToLocalPoint(ball.Position) with { Y = 0 };
            bool isInReach = local.X > 0 && local.Length() < _length + _tipRadius + ball.Radius / 2;
            if (isInReach && local.Z * _faceSide > 0 && !ball.IsFrozen) _ahead.Add(ball);
        }
    }

    void Strike(Ball ball)
    {
        float speed = Math.Min(MathF.Abs(ball.Position.X - Transform.Position.X) * _addSpeedRant, _maxSpeed);
        ball.Velocity = Direction(ball.Position - _addSpeedPoint) * speed;
        ball.BlinkTo(ball.Position + ball.Velocity * _blinkRant);
    }
}
