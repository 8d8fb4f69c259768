using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Follows its path exactly, at constant speed and without physics.</summary>
public sealed partial class PathLerp : PathFollower
{
    Vector2 _onPath, _switchVelocity, _switchOffset;
    float _switchProgress = 1;

    /// <summary>World units a second.</summary>
    [Stored] public float Speed { get; set; } = 3;

    /// <summary>Eases from the old direction into a new path, where it would otherwise turn on the spot.</summary>
    [Stored] public bool InterpolatePathSwitches { get; set; } = true;

    /// <summary>That easing takes one second divided by this.</summary>
    [Stored] public float SwitchPathInterpolationSpeed { get; set; } = 5;

    protected override Vector2 PositionOnPath => _onPath;
    protected override bool IsAtEnd => NextCorner >= Path.Count;
    protected override float Clearance => (Grid?.NodeSize ?? 1) * 0.3f;

    protected override void OnNewPath()
    {
        _onPath = Position;
        (_switchVelocity, _switchOffset) = (Velocity, default);
        _switchProgress = InterpolatePathSwitches && SwitchPathInterpolationSpeed > 0 && Velocity != default ? 0 : 1;
    }

    protected override void Move(float seconds)
    {
        Velocity = default;
        if (IsAtEnd || IsStopped || !(Speed > 0)) return;
        var before = _onPath;
        float distance = Speed * seconds;
        for (; NextCorner < Path.Count; NextCorner++)
        {
            var way = Path[NextCorner] - _onPath;
            float length = way.Length();
            if (length > distance)
            {
                _onPath += way * (distance / length);
                break;
            }
            _onPath = Path[NextCorner];
            distance -= length;
        }

        // The offset is where the old course would have led, seen from the new path. It fades out.
        _switchOffset += _switchVelocity * seconds - (_onPath - before);
        _switchProgress = IsAtEnd ? 1 : Math.Min(_switchProgress + SwitchPathInterpolationSpeed * seconds, 1);
        var position = _switchProgress < 1 ? _onPath + _switchOffset * (1 - _switchProgress) : _onPath;
        Velocity = (position - Position) / seconds;
        Position = position;
        TurnTowards(Velocity, seconds);
    }
}
