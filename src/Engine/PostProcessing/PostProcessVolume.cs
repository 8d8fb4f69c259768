using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Applies a profile to the cameras with a <see cref="PostProcessLayer"/>: to all of them, or to those inside a box.</summary>
public sealed partial class PostProcessVolume : Component
{
    static readonly TweenProperty<PostProcessVolume, float> _weight = new(volume => volume.Weight, (volume, to) => volume.Weight = to);

    [Stored] public PostProcessProfile? Profile { get; set; }

    /// <summary>From 0 (no effect) to 1 (the profile's values). Tween or animate it to fade an effect.</summary>
    [Stored] public float Weight { get; set; } = 1;

    /// <summary>Volumes of higher priority are blended over those of lower; equal ones in the order in which they were enabled.</summary>
    [Stored] public float Priority { get; set; }

    /// <summary>The box around its position, in its own space; without a size it applies everywhere.</summary>
    [Stored] public Vector3? Size { get; set; }

    /// <summary>The distance outside the box over which it fades out, in world units.</summary>
    [Stored] public float BlendDistance { get; set; }

    /// <summary>Fades the volume in or out.</summary>
    public Tween WeightTo(float to, float duration) => _weight.Tween(this, to, duration);

    /// <summary>Its weight for a camera at this position, from 0 to 1.</summary>
    public float WeightAt(Vector3 position)
    {
        float weight = Weight > 0 ? Math.Min(Weight, 1) : 0;
        if (Size is not { } size) return weight;
        var local = Transform.ToLocalPoint(position);
        var reach = Vector3.Abs(size) / 2;
        float distance = Vector3.TransformNormal(local - Vector3.Clamp(local, -reach, reach), Transform.ToWorld).Length();
        if (distance == 0) return weight;
        return distance < BlendDistance ? weight * (1 - distance / BlendDistance) : 0;
    }

    protected override void OnEnable() => World.Part<PostProcessVolumes>().All.Add(this);
    protected override void OnDisable() => World.Part<PostProcessVolumes>().All.Remove(this);
}

/// <summary>The enabled volumes of a world.</summary>
sealed class PostProcessVolumes : WorldPart
{
    public List<PostProcessVolume> All { get; } = [];

    public void Blend(PostProcessValues values, Vector3 position, int layers)
    {
        // Nearly always in order already, and equal ones must keep theirs.
        for (int i = 1; i < All.Count; i++)
            for (int j = i; j > 0 && All[j - 1].Priority > All[j].Priority; j--)
                (All[j - 1], All[j]) = (All[j], All[j - 1]);

        values.Reset();
        foreach (var volume in All)
        {
            if (volume.Profile is not { } profile || (layers >> volume.Object.Layer & 1) == 0) continue;
            float weight = volume.WeightAt(position);
            if (weight <= 0) continue;
            foreach (var effect in profile.Settings)
                if (effect.Active) effect.BlendInto(values, new(weight));
        }
    }
}
