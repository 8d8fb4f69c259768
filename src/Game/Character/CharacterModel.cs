namespace Kelvarin.Game;

/// <summary>A loaded character: it breathes, blinks, watches the finger and reacts to taps. Points are in model space.</summary>
public sealed class CharacterModel
{
    const float MaxFrameSeconds = 0.1f, BreathSeconds = 3.8f, BlinkSeconds = 0.22f, GreetingDelay = 0.6f;
    const float GlanceSeconds = 1.2f, GazeSmoothingSeconds = 0.11f;

    static readonly Color HitAreaColor = Color.Parse("#FFB454").WithAlpha(0.35f);

    readonly CharacterSettings _settings;
    readonly Dictionary<string, CharacterClip> _expressions;
    readonly Dictionary<string, Lazy<CharacterClip>> _motions;
    readonly CharacterPhysics _physics;
    readonly CharacterPose _pose;
    readonly RandomSource _random;
    readonly CharacterClipPlayer _idle, _expression, _motion;
    readonly int[] _tapCounts;

    float _breath, _untilBlink, _untilIdleReaction = GreetingDelay, _glanceLeft;
    int _idleCount;
    bool _isDragging;
    Vector2 _gaze, _gazeTarget;

    internal CharacterModel(CharacterSettings settings, CharacterRig rig, Dictionary<string, CharacterClip> expressions,
        Dictionary<string, Lazy<CharacterClip>> motions, CharacterPhysics physics, CharacterPose pose, RandomSource random)
    {
        (_settings, Rig, _expressions, _motions, _physics, _pose, _random) = (settings, rig, expressions, motions, physics, pose, random);
        _tapCounts = new int[settings.HitAreas.Count];
        _expression = new(rig.Values.Length);
        _motion = new(rig.Values.Length);
        _idle = new(rig.Values.Length) { IsLooping = true };
        if (settings.IdleMotion is { } idle) _idle.Play(motions[idle].Value);
        // These start in steady frames, which must not allocate.
        foreach (var reaction in settings.IdleReactions)
            if (reaction.Motion is { } motion) _ = motions[motion].Value;
        ScheduleBlink();
    }

    public CharacterRig Rig { get; }

    /// <summary>The name of the expression on its face; null for the resting face.</summary>
    public string? Expression { get => _expression.Clip is null ? null : field; private set; }

    /// <summary>Plays an expression and a motion in place of the current ones. False if the character lacks one of them.</summary>
    public bool React(CharacterReaction reaction)
    {
        CharacterClip? expression = null;
        Lazy<CharacterClip>? motion = null;
        if (reaction.Expression is not null && !_expressions.TryGetValue(reaction.Expression, out expression)) return false;
        if (reaction.Motion is not null && !_motions.TryGetValue(reaction.Motion, out motion)) return false;
        Expression = reaction.Expression;
        _expression.Play(expression);
        _motion.Play(motion?.Value);
        _untilIdleReaction = _random.Range(9f, 15f);
        return true;
    }

    /// <summary>Looks at the point until the drag is released.</summary>
    public void Drag(Vector2 point)
    {
        _isDragging = true;
        LookAt(point);
    }

    /// <summary>Ends a drag. Without one it is a tap: a hit area reacts, and elsewhere the character glances at the point.</summary>
    public void Release(Vector2 point)
    {
        bool wasDragging = _isDragging;
        CancelTouch();
        if (wasDragging) return;
        for (int i = 0; i < _tapCounts.Length; i++)
        {
            var area = _settings.HitAreas[i];
            if (!Rig.Contains(Rig.IndexOfLayer(area.Layer), point)) continue;
            React(area.Reactions[_tapCounts[i]++ % area.Reactions.Count]);
            return;
        }
        LookAt(point);
        _glanceLeft = GlanceSeconds;
    }

    /// <summary>Marks the layers that answer taps.</summary>
    public void DrawHitAreas(DrawQueue queue, in Matrix4x4 toWorld)
    {
        foreach (var area in _settings.HitAreas) Rig.DrawArea(queue, Rig.IndexOfLayer(area.Layer), toWorld, HitAreaColor);
    }

    /// <summary>Looks ahead again.</summary>
    public void CancelTouch() => (_isDragging, _glanceLeft) = (false, 0);

    public void Update(float seconds)
    {
        seconds = Math.Min(seconds, MaxFrameSeconds);
        ReactWhenIdle(seconds);
        Rig.ResetValues();
        _idle.Update(seconds, Rig.Values);
        _expression.Update(seconds, Rig.Values);
        _motion.Update(seconds, Rig.Values);
        Breathe(seconds);
        Blink(seconds);
        FollowFinger(seconds);
        _physics.Update(seconds, Rig.Values);
        _pose.Update(seconds, _expression.Clip, _motion.Clip);
        Rig.PlaceLayers();
    }

    void LookAt(Vector2 point)
    {
        float fullTurnDistance = Rig.Canvas.Width * 0.4f;
        _gazeTarget = point / Math.Max(fullTurnDistance, point.Length());
    }

    void ReactWhenIdle(float seconds)
    {
        var reactions = _settings.IdleReactions;
        if (_isDragging || reactions.Count == 0) return;
        _untilIdleReaction -= seconds;
        if (_untilIdleReaction <= 0) React(reactions[_idleCount++ % reactions.Count]);
    }

    void Breathe(float seconds)
    {
        _breath = (_breath + seconds / BreathSeconds) % 1;
        Rig[CharacterParameter.Breath] += 0.5f - 0.5f * MathF.Cos(_breath * MathF.Tau);
    }

    void Blink(float seconds)
    {
        _untilBlink -= seconds;
        if (_untilBlink < -BlinkSeconds) ScheduleBlink();
        float closed = _untilBlink < 0 ? MathF.Sin(-_untilBlink / BlinkSeconds * MathF.PI) : 0;
        ref float blink = ref Rig[CharacterParameter.Blink];
        blink = float.Lerp(blink, 1, closed);
    }

    void ScheduleBlink() => _untilBlink = _random.Range(2f, 5f);

    void FollowFinger(float seconds)
    {
        _glanceLeft = Math.Max(0, _glanceLeft - seconds);
        var target = _isDragging || _glanceLeft > 0 ? _gazeTarget : Vector2.Zero;
        _gaze = Vector2.Lerp(_gaze, target, 1 - MathF.Exp(-seconds / GazeSmoothingSeconds));
        Rig[CharacterParameter.LookX] = Math.Clamp(Rig[CharacterParameter.LookX] + _gaze.X, -1, 1);
        Rig[CharacterParameter.LookY] = Math.Clamp(Rig[CharacterParameter.LookY] + _gaze.Y, -1, 1);
    }
}
