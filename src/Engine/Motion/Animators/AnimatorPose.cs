namespace Kelvarin.Engine;

/// <summary>Everything below an animator's object that the clips of its controller move.</summary>
sealed class AnimatorPose
{
    readonly record struct Motion(ClipTrack Track, AnimatedMember Member);

    readonly Dictionary<AnimationClip, Motion[]> _motions = [];
    readonly AnimatedMember[] _members;
    float _blend, _blended;
    double _shown = -1;

    public AnimatorPose(SceneObject root, AnimatorController controller)
    {
        var members = new Dictionary<string, AnimatedMember>();
        foreach (var state in controller.States)
        {
            if (state.Clip is not { } clip || _motions.ContainsKey(clip)) continue;
            var motions = new List<Motion>();
            foreach (var track in clip.Tracks)
            {
                if (track.Keys.Length == 0) continue;
                if (!members.TryGetValue(track.Place, out var member))
                {
                    member = AnimatedMember.Find(root, track, controller.Sprites, out string problem);
                    if (member is null)
                    {
                        Log.Warning($"The clip {clip} can't move {track.Place} on {root.Path}: {problem}");
                        IsComplete = false;
                        continue;
                    }
                    member.Rest = member.Read();
                    members.Add(track.Place, member);
                }
                motions.Add(new Motion(track, member));
            }
            _motions.Add(clip, [.. motions]);
        }
        _members = [.. members.Values];
    }

    /// <summary>Found all that the clips name.</summary>
    public bool IsComplete { get; } = true;

    /// <summary>Puts everything back as it was before any clip moved it.</summary>
    public void Rest()
    {
        foreach (var member in _members)
            if (!member.IsDestroyed) member.Write(member.Rest);
    }

    /// <summary>What the new state doesn't move goes back to rest, once; from then on it is free for others.</summary>
    public void Enter(AnimatorState state, float blend)
    {
        (_blend, _blended, _shown) = (blend, 0, -1);
        foreach (var member in _members)
            if (!member.IsDestroyed) member.Left = member.Read();
        if (blend > 0) return;
        Want(state, 0);
        foreach (var member in _members)
            if (!member.IsDestroyed) member.Write(member.Wanted);
    }

    public void Show(AnimatorState state, double time, float passed)
    {
        if (_blend > 0)
        {
            _blended += passed;
            float share = Math.Min(_blended / _blend, 1);
            Want(state, time);
            foreach (var member in _members)
                if (!member.IsDestroyed) member.Write(member.Between(share));
            if (share >= 1) _blend = 0;
            return;
        }
        // At its end a clip leaves what it has moved to others.
        if (time == _shown || state.Clip is null) return;
        _shown = time;
        foreach (var (track, member) in _motions[state.Clip])
            if (!member.IsDestroyed) member.Write(track.At(time, member.IsStepped));
    }

    void Want(AnimatorState state, double time)
    {
        foreach (var member in _members) member.Wanted = member.Rest;
        if (state.Clip is null) return;
        foreach (var (track, member) in _motions[state.Clip]) member.Wanted = track.At(time, member.IsStepped);
    }
}
