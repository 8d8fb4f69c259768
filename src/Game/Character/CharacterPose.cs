namespace Kelvarin.Game;

/// <summary>Shows one layer of each group of alternatives, such as mouths, and cross-fades when the choice changes.</summary>
public sealed class CharacterPose
{
    const float FadeSeconds = 0.08f;

    readonly CharacterPoseGroup[] _groups;
    readonly float[] _opacities;

    public CharacterPose(CharacterPoseData data, CharacterRig rig)
    {
        (_groups, _opacities) = (data.Groups, rig.PoseOpacities);
        Update(FadeSeconds, null, null);
    }

    /// <summary>Where both clips pick a layer of a group, the motion wins.</summary>
    public void Update(float seconds, CharacterClip? expression, CharacterClip? motion)
    {
        float change = seconds / FadeSeconds;
        foreach (var group in _groups)
        {
            int shown = Pick(group, motion) ?? Pick(group, expression) ?? group.Layers[0];
            foreach (int layer in group.Layers)
                _opacities[layer] = Math.Clamp(_opacities[layer] + (layer == shown ? change : -change), 0, 1);
        }
    }

    static int? Pick(CharacterPoseGroup group, CharacterClip? clip)
    {
        foreach (int layer in clip?.Shows ?? [])
            if (Array.IndexOf(group.Layers, layer) >= 0) return layer;
        return null;
    }
}
