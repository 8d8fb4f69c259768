using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ClipWrap
{
    /// <summary>Plays once and returns to the first frame.</summary>
    Once,
    Loop,

    /// <summary>Plays forwards and backwards in turn. Events are raised on the way forwards.</summary>
    PingPong,

    /// <summary>Plays once and stays on the last frame.</summary>
    Hold,
}

/// <summary>Plays a single clip in game time, without a state machine.</summary>
public sealed partial class ClipPlayer : Component, IContentValidator
{
    readonly AnimatorView _view = new();
    AnimatorPose? _pose;
    AnimationClip? _playing;
    double _time;
    int _nextEvent, _starts;

    [Stored]
    public AnimatorController? Controller
    {
        get;
        set
        {
            _pose?.Rest();
            (field, _pose, _playing) = (value, null, null);
        }
    }

    /// <summary>Name of the state whose clip it plays; empty for the first one.</summary>
    [Stored] public string Clip { get; set; } = "";

    /// <summary>Starts whenever its object is activated.</summary>
    [Stored] public bool PlayAutomatically { get; set; } = true;

    [Stored] public ClipWrap WrapMode { get; set; }
    [Stored] public AnimatorCulling CullingMode { get; set; }

    public bool IsPlaying => _playing is not null;

    AnimationClip? ChosenClip => Controller?.States.FirstOrDefault(state => Clip.Length == 0 || state.Name == Clip)?.Clip;

    public IEnumerable<string> Validate()
    {
        if (Controller is { States.Length: > 0 } controller && ChosenClip is null)
            yield return $"has no clip \"{Clip}\": write {string.Join(", ", controller.States.Select(state => state.Name))}";
    }

    /// <summary>Plays from the start.</summary>
    public void Play()
    {
        _playing = ChosenClip;
        if (_playing is null)
        {
            Log.Warning($"{this} has no clip \"{Clip}\"");
            return;
        }
        (_time, _nextEvent) = (0, 0);
        _starts++;
        _view.Collect(Object);
        _pose ??= new AnimatorPose(Object, Controller!);
        _pose.Enter(_playing, 0);
    }

    /// <summary>Leaves the animated members as they are.</summary>
    public void Stop() => _playing = null;

    protected override void OnEnable()
    {
        World.Part<Animators>().Players.Add(this);
        if (PlayAutomatically) Play();
    }

    protected override void OnDisable()
    {
        World.Part<Animators>().Players.Remove(this);
        Stop();
    }

    internal void Advance()
    {
        if (_playing is not { } clip) return;
        bool isCulled = CullingMode != AnimatorCulling.AlwaysAnimate && !_view.IsSeen;
        if (isCulled && CullingMode == AnimatorCulling.Pause) return;
        _time += World.Clock.Delta;
        if (!RaiseEvents(clip)) return;
        double cycle = WrapMode == ClipWrap.PingPong ? 2 * clip.Length : clip.Length;
        if (_time >= cycle && (WrapMode is ClipWrap.Once or ClipWrap.Hold || cycle <= 0))
        {
            _pose!.Show(clip, WrapMode == ClipWrap.Once ? 0 : clip.Length, 0);
            Stop();
            return;
        }
        if (_time >= cycle) (_time, _nextEvent) = (_time % cycle, 0);
        if (!isCulled) _pose!.Show(clip, _time > clip.Length ? cycle - _time : _time, 0);
    }

    /// <summary>Returns false when an event stopped or restarted the player.</summary>
    bool RaiseEvents(AnimationClip clip)
    {
        int starts = _starts;
        while (_nextEvent < clip.Events.Length && Math.Min(clip.Events[_nextEvent].Time, clip.Length) <= _time)
        {
            ClipCalls.Raise(this, clip, clip.Events[_nextEvent++]);
            if (_playing is null || starts != _starts) return false;
        }
        return true;
    }
}
