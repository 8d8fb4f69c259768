using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum AnimatorUpdateMode
{
    /// <summary>Ignores the time scale, as interface animations should.</summary>
    RealTime,

    /// <summary>Follows the time scale and stops while the game is paused.</summary>
    GameTime,
}

/// <summary>What an animator does while no camera sees any renderer below it.</summary>
public enum AnimatorCulling
{
    AlwaysAnimate,

    /// <summary>States and events go on, but nothing is moved.</summary>
    SkipPose,
    Pause,
}

/// <summary>
/// Plays the clips of a controller on its object and its descendants. It restarts with default parameters whenever its object is
/// activated; parameters set while it is inactive apply from the next activation.
/// </summary>
public sealed partial class Animator : Component
{
    /// <summary>Limits the transitions in one frame, since states without a length can form a cycle.</summary>
    const int LongestChain = 16;

    /// <summary>Seconds; a shorter clip doesn't loop.</summary>
    const float ShortestRound = 0.001f;

    /// <summary>Tolerance for comparing clip times, in seconds.</summary>
    const double Near = 1e-6;

    readonly AnimatorView _view = new();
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
            Restart();
        }
    }

    [Stored] public AnimatorUpdateMode UpdateMode { get; set; }
    [Stored] public AnimatorCulling CullingMode { get; set; }

    /// <summary>Multiplies the speed of all states and cross-fades; 0 pauses.</summary>
    [Stored]
    public float Speed
    {
        get;
        set => field = float.IsFinite(value) && value >= 0 ? value : throw new ArgumentException("An animator's speed must be 0 or more");
    } = 1;

    /// <summary>Resumes with the same state, time and parameters after its object was inactive.</summary>
    [Stored] public bool KeepStateOnDisable { get; set; }

    /// <summary>
    /// Class name of a component that code adds at run time to receive the clips' calls. The build checks the calls against that class,
    /// and calls made before it is added are dropped without a warning.
    /// </summary>
    [Stored] public string LateReceiver { get; set; } = "";

    /// <summary>Name of the current state; empty without one.</summary>
    public string State => _state?.Name ?? "";

    /// <summary>Duration of the current state's clip in seconds, at an animator speed of 1.</summary>
    public float StateLength => _state is { Speed: > 0 } state ? state.ClipLength / state.Speed : 0;

    public void SetBool(string parameter, bool value) => Set(parameter, value ? 1 : 0);
    public void SetInt(string parameter, int value) => Set(parameter, value);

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

    /// <summary>Resets parameters, state and all animated members, and looks again for targets that were missing.</summary>
    public void Rebind()
    {
        ResetParameters();
        _pose?.Rest();
        if (_pose is { IsComplete: false }) _pose = null;
        Restart();
    }

    protected override void OnEnable()
    {
        World.Part<Animators>().Running.Add(this);
        if (_state is null || _first is not null) Begin();
    }

    protected override void OnDisable()
    {
        World.Part<Animators>().Running.Remove(this);
        if (KeepStateOnDisable) return;
        _entries++;
        _state = null;
        ResetParameters();
    }

    void Restart()
    {
        _state = null;
        if (IsRunning) Begin();
    }

    void Begin()
    {
        _entries++;
        _state = null;
        _view.Collect(Object);
        if (_controller is not { States: [var first, ..] }) return;
        _pose ??= new AnimatorPose(Object, _controller);
        var state = _first ?? first;
        _first = null;
        Enter(state, 0);
    }

    /// <summary>Keeps the array, because pooled objects are reset all the time.</summary>
    void ResetParameters()
    {
        var parameters = _controller?.Parameters ?? [];
        Array.Resize(ref _values, parameters.Length);
        for (int i = 0; i < parameters.Length; i++) _values[i] = parameters[i].Default;
    }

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
        _pose!.Enter(state.Clip, blend);
    }

    /// <summary>Steps from transition to transition, so that a long frame handles every event and state change at its own time.</summary>
    internal void Advance()
    {
        bool isCulled = CullingMode != AnimatorCulling.AlwaysAnimate && !_view.IsSeen;
        if (isCulled && CullingMode == AnimatorCulling.Pause) return;
        float seconds = Speed * (UpdateMode == AnimatorUpdateMode.GameTime ? World.Clock.Delta : World.Clock.UnscaledDelta);
        double left = seconds;
        for (int i = 0; i < LongestChain && _state is not null && IsRunning; i++)
        {
            if (TakeTransition()) continue;
            if (left <= 0) break;
            double step = UntilExit(left);
            if (!Move(step)) break;
            left -= step;
        }
        if (_state is not null && !isCulled) _pose!.Show(_state.Clip, _time, seconds);
    }

    /// <summary>Advances the current clip. Returns false when an event changed the state or stopped the animator.</summary>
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
                ClipCalls.Raise(this, clip, due, mayBeUnheard: LateReceiver.Length > 0);
                if (entries != _entries || !IsRunning) return false;
            }
            _time = to;
            if (left < Near || !clip.Loops || clip.Length < ShortestRound) return true;
            _time = 0;
            _nextEvent = 0;
        }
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

    /// <summary>A looping clip must be exactly at the exit time; any other clip may be past it.</summary>
    bool IsAt(double exit) => _state!.Clip is { Loops: true } ? Math.Abs(_time - exit) < Near : _time > exit - Near;

    /// <summary>Limits a time step to the next exit time of a transition whose conditions hold.</summary>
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

/// <summary>The renderers below an animated object.</summary>
sealed class AnimatorView
{
    readonly List<Renderer> _renderers = [];

    /// <summary>Also true when there are none, as on a canvas.</summary>
    public bool IsSeen
    {
        get
        {
            foreach (var renderer in _renderers)
                if (renderer.IsVisible) return true;
            return _renderers.Count == 0;
        }
    }

    public void Collect(SceneObject root)
    {
        _renderers.Clear();
        root.GetAllInChildren(_renderers);
    }
}

/// <summary>Advances all animators and clip players of a world.</summary>
sealed class Animators : WorldPart
{
    public HookList Running { get; } = new(static component => ((Animator)component).Advance());
    public HookList Players { get; } = new(static component => ((ClipPlayer)component).Advance());

    protected internal override PartOrder Order => PartOrder.Animators;

    protected internal override void OnAnimate()
    {
        Running.Run();
        Players.Run();
    }
}
