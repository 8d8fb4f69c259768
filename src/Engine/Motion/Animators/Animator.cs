using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Plays the clips of a controller on its object and what lies below, in real time. It begins anew whenever its object is shown, with
/// all parameters as the controller has them; what code tells it while it is hidden counts from the next showing on.
/// </summary>
public sealed partial class Animator : Component
{
    /// <summary>States without a length that lead on and on get this far in one frame.</summary>
    const int LongestChain = 16;

    /// <summary>Seconds; a shorter clip doesn't loop.</summary>
    const float ShortestRound = 0.001f;

    /// <summary>A place in a clip is met within this many seconds.</summary>
    const double Near = 1e-6;

    AnimatorController? _controller;
    AnimatorPose? _pose;
    AnimatorState? _state, _first;
    float[] _values = [];
    double _time;
    int _nextEvent, _entries;
    string? _unknown;

    [Stored]
    public AnimatorController? Controller
    {
        get => _controller;
        set
        {
            if (_controller == value) return;
            _pose?.Rest();
            _controller = value;
            _pose = null;
            ResetParameters();
            if (IsRunning) Begin();
        }
    }

    /// <summary>Name of the state it is in; empty without one.</summary>
    public string State => _state?.Name ?? "";

    /// <summary>Seconds that the clip of the present state takes.</summary>
    public float StateLength => _state is { Speed: > 0 } state ? state.ClipLength / state.Speed : 0;

    public void SetBool(string parameter, bool value) => Set(parameter, value ? 1 : 0);
    public void SetInt(string parameter, int value) => Set(parameter, value);
    public void SetFloat(string parameter, float value) => Set(parameter, value);

    /// <summary>Stays set until a transition takes it.</summary>
    public void SetTrigger(string parameter) => Set(parameter, 1);

    public void ResetTrigger(string parameter) => Set(parameter, 0);

    public bool GetBool(string parameter) => GetFloat(parameter) != 0;
    public int GetInt(string parameter) => (int)GetFloat(parameter);
    public float GetFloat(string parameter) => IndexOf(parameter) is >= 0 and var index ? _values[index] : 0;

    /// <summary>Goes to a state at once and plays it from its start.</summary>
    public void Play(string state)
    {
        if (Find(state) is not { } found) Log.Warning($"{this} has no state \"{state}\"");
        else if (IsRunning) Enter(found, 0);
        else _first = found;
    }

    /// <summary>Everything as at first: parameters, state, and all that its clips have moved. Looks again for what it didn't find.</summary>
    public void Rebind()
    {
        ResetParameters();
        _pose?.Rest();
        if (_pose is { IsComplete: false }) _pose = null;
        if (IsRunning) Begin();
    }

    protected override void OnEnable()
    {
        World.Part<Animators>().Running.Add(this);
        Begin();
    }

    protected override void OnDisable()
    {
        World.Part<Animators>().Running.Remove(this);
        _entries++;
        _state = null;
        ResetParameters();
    }

    void Begin()
    {
        _entries++;
        _state = null;
        if (_controller is not { States: [var first, ..] }) return;
        _pose ??= new AnimatorPose(Object, _controller);
        var state = _first ?? first;
        _first = null;
        Enter(state, 0);
    }

    void ResetParameters() => _values = _controller?.Parameters.Select(static p => p.Default).ToArray() ?? [];

    void Set(string parameter, float value)
    {
        if (IndexOf(parameter) is >= 0 and var index) _values[index] = value;
    }

    int IndexOf(string parameter)
    {
        int index = ParameterNamed(parameter);
        if (index < 0 && _unknown != parameter) Log.Warning($"{this} has no parameter \"{_unknown = parameter}\"");
        return index;
    }

    int ParameterNamed(string name)
    {
        for (int i = 0; i < _values.Length; i++)
            if (_controller!.Parameters[i].Name == name) return i;
        return -1;
    }

    AnimatorState? Find(string name)
    {
        foreach (var state in _controller?.States ?? [])
            if (state.Name == name) return state;
        return null;
    }

    void Enter(AnimatorState state, float blend)
    {
        _entries++;
        _state = state;
        _time = 0;
        _nextEvent = 0;
        _pose!.Enter(state, blend);
    }

    /// <summary>
    /// Goes from one transition to the next, so that a long frame meets every event and every change of states at its own time.
    /// </summary>
    internal void Advance(float seconds)
    {
        double left = seconds;
        for (int i = 0; i < LongestChain && _state is not null; i++)
        {
            if (TakeTransition()) continue;
            if (left <= 0) break;
            double step = UntilExit(left);
            if (!Move(step)) break;
            left -= step;
        }
        if (_state is not null) _pose!.Show(_state, _time, seconds);
    }

    /// <summary>False when a call took over.</summary>
    bool Move(double seconds)
    {
        if (_state!.Clip is not { } clip) return true;
        int entries = _entries;
        double left = seconds * Math.Max(_state.Speed, 0);
        while (true)
        {
            double to = Math.Min(_time + left, clip.Length);
            left = _time + left - to;
            while (_nextEvent < clip.Events.Length && Math.Min(clip.Events[_nextEvent].Time, clip.Length) <= to + Near)
            {
                ref readonly var due = ref clip.Events[_nextEvent++];
                _time = Math.Min(due.Time, clip.Length);
                Call(due);
                if (entries != _entries) return false;
            }
            _time = to;
            if (left < Near || !clip.Loops || clip.Length < ShortestRound) return true;
            _time = 0;
            _nextEvent = 0;
        }
    }

    void Call(in ClipEvent due)
    {
        bool isHeard = false;
        var components = Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            var component = components[i];
            try
            {
                isHeard |= ClipCalls.TryCall(component, due);
            }
            catch (Exception e)
            {
                isHeard = true;
                Log.Exception(e, $"{due.Method}, called by the clip {_state?.Clip} on {Object.Path}");
            }
            if (IsDestroyed) return;
        }
        if (!isHeard) Log.Warning($"The clip {_state?.Clip} calls {due.Method}, which nothing on {Object.Path} offers");
    }

    bool TakeTransition()
    {
        foreach (var transition in _controller!.FromAny)
            if ((transition.To != _state!.Name || UsesTrigger(transition)) && TryTake(transition)) return true;
        foreach (var transition in _state!.Transitions)
            if (TryTake(transition)) return true;
        return false;
    }

    bool TryTake(AnimatorTransition transition)
    {
        if (!IsOpen(transition) || (transition.ExitTime >= 0 && !IsAt(ExitOf(transition)))) return false;
        if (Find(transition.To) is not { } to) return false;
        foreach (ref readonly var condition in transition.Conditions.AsSpan())
            if (IsTrigger(condition, out int index)) _values[index] = 0;
        Enter(to, transition.Duration);
        return true;
    }

    bool IsOpen(AnimatorTransition transition)
    {
        foreach (ref readonly var condition in transition.Conditions.AsSpan())
            if (ParameterNamed(condition.Parameter) is not (>= 0 and var index) || !condition.Holds(_values[index])) return false;
        return true;
    }

    bool UsesTrigger(AnimatorTransition transition)
    {
        foreach (ref readonly var condition in transition.Conditions.AsSpan())
            if (IsTrigger(condition, out _)) return true;
        return false;
    }

    bool IsTrigger(in AnimatorCondition condition, out int index)
    {
        index = ParameterNamed(condition.Parameter);
        return index >= 0 && _controller!.Parameters[index].Type == ParameterType.Trigger;
    }

    double ExitOf(AnimatorTransition transition) => Math.Min(transition.ExitTime, 1) * _state!.ClipLength;

    /// <summary>A looping clip passes the place again and again; any other one stays behind it.</summary>
    bool IsAt(double exit) => _state!.Clip is { Loops: true } ? Math.Abs(_time - exit) < Near : _time > exit - Near;

    /// <summary>As much of this time as may pass before an open transition waits at its place.</summary>
    double UntilExit(double seconds) => UntilExit(_state!.Transitions, UntilExit(_controller!.FromAny, seconds));

    double UntilExit(AnimatorTransition[] transitions, double seconds)
    {
        if (_state!.Speed <= 0) return seconds;
        foreach (var transition in transitions)
        {
            if (transition.ExitTime < 0 || !IsOpen(transition)) continue;
            double way = ExitOf(transition) - _time;
            if (way < Near && _state.Clip is { Loops: true }) way += _state.ClipLength;
            if (way >= Near) seconds = Math.Min(seconds, way / _state.Speed);
        }
        return seconds;
    }
}

/// <summary>Moves all animators of a world.</summary>
sealed class Animators : WorldPart
{
    public HookList Running { get; } = new(static component => ((Animator)component).Advance(component.World.Clock.UnscaledDelta));

    protected internal override PartOrder Order => PartOrder.Animators;

    protected internal override void OnAnimate() => Running.Run();
}
