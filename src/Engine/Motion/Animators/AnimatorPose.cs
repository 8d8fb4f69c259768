using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Binds the clips of a controller to the members that they animate below one object, and writes their values.</summary>
sealed class AnimatorPose
{
    readonly record struct Binding(ClipTrack Track, AnimatedMember Member, int Link);

    /// <summary>Additive bindings come last. Each member is listed once.</summary>
    readonly record struct BoundClip(Binding[] Bindings, AnimatedMember[] Members);

    readonly Dictionary<AnimationClip, BoundClip> _clips = [];
    readonly Dictionary<(Destroyable Target, bool IsMaterial, string Member), AnimatedMember> _members = [];
    float _fadeLength, _faded;
    double _shown = -1;

    public AnimatorPose(SceneObject root, AnimatorController controller)
    {
        foreach (var state in controller.States)
        {
            if (state.Clip is not { } clip || _clips.ContainsKey(clip)) continue;
            var bindings = new List<Binding>();
            foreach (var track in clip.Tracks.Where(static track => !track.IsEmpty).OrderBy(static track => track.IsAdditive))
            {
                if (Bind(root, track, controller.Sprites, bindings) is not { } problem || track.IsOptional) continue;
                Log.Warning($"The clip {clip} can't move {track} on {root.Path}: {problem}");
                IsComplete = false;
            }
            _clips.Add(clip, new([.. bindings], [.. bindings.Select(static binding => binding.Member).Distinct()]));
        }
    }

    /// <summary>Every track that isn't optional found its target.</summary>
    public bool IsComplete { get; } = true;

    /// <summary>Restores the values from before any clip played.</summary>
    public void Rest()
    {
        foreach (var member in _members.Values)
            if (!member.IsDestroyed) member.Write(member.Rest);
    }

    /// <summary>Members that the new clip doesn't animate return to rest once; after that other code may change them.</summary>
    public void Enter(AnimationClip? clip, float fadeLength)
    {
        (_fadeLength, _faded, _shown) = (fadeLength, 0, -1);
        foreach (var member in _members.Values)
        {
            if (!member.IsDestroyed) member.FadeStart = member.Read();
            member.Target = member.Rest;
        }
        if (fadeLength > 0) return;
        Sample(clip, 0);
        foreach (var member in _members.Values)
            if (!member.IsDestroyed) member.Write(member.Target);
    }

    public void Show(AnimationClip? clip, double time, float passed)
    {
        if (_fadeLength > 0)
        {
            _faded += passed;
            float share = Math.Min(_faded / _fadeLength, 1);
            Sample(clip, time);
            foreach (var member in _members.Values)
                if (!member.IsDestroyed) member.Write(member.Fade(share));
            if (share >= 1) _fadeLength = 0;
            return;
        }
        // A finished clip stops writing, so that other code can take its members over.
        if (time == _shown) return;
        _shown = time;
        foreach (var member in Sample(clip, time))
            if (!member.IsDestroyed) member.Write(member.Target);
    }

    /// <summary>Sets the targets of the clip's members and returns those members.</summary>
    AnimatedMember[] Sample(AnimationClip? clip, double time)
    {
        if (clip is null) return [];
        var (bindings, members) = _clips[clip];
        foreach (var member in members) member.Target = member.Rest;
        foreach (var (track, member, link) in bindings)
        {
            var value = track.Sample(time, member.IsStepped, link);
            member.Target = track.IsAdditive ? member.Target + value : value;
        }
        return members;
    }

    /// <summary>Adds a binding for each target of the track. Returns what is missing, or null.</summary>
    string? Bind(SceneObject root, ClipTrack track, Sprite[] sprites, List<Binding> bindings)
    {
        var targets = ClipTargets.Find(root, track, out string problem);
        foreach (var target in targets)
        {
            var key = (target, track.Component == ClipTrack.Material, track.Member);
            if (!_members.TryGetValue(key, out var member))
            {
                member = AnimatedMember.Bind(target, track, sprites);
                if (member is null) return $"{track.Component} has no member \"{track.Member}\" that a clip can move";
                member.Rest = member.Read();
                _members.Add(key, member);
            }
            member.IsStepped |= track.IsStepped;
            bindings.Add(new(track, member, (target as Bone)?.Link ?? 0));
        }
        return targets.Count == 0 ? problem : null;
    }
}
