using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A value at a time. Numbers, vectors and colours use one to four components, angles are in degrees, a bool is 0 or 1 and a sprite
/// is its index in the controller. The ease applies between the previous key and this one.
/// </summary>
[Stored]
public readonly partial record struct ClipKey(float Time, Vector4 Value, Ease Ease = Ease.Linear)
{
    public ClipKey(float time, float value, Ease ease = Ease.Linear) : this(time, new Vector4(value, 0, 0, 0), ease) { }
}

/// <summary>
/// Calls a <see cref="ClipCallAttribute"/> method on the components of the animator's object. An optional event may have no receiver.
/// </summary>
[Stored]
public readonly partial record struct ClipEvent(float Time, string Method, string Text = "", float Number = 0, bool IsOptional = false);

/// <summary>A sine wave. Period and delay are in seconds; each further link of a bone chain is delayed by another lag.</summary>
[Stored]
public readonly partial record struct ClipSway(Vector4 Amplitude, float Period, float Delay = 0, float Lag = 0);

/// <summary>The animation of one member, by keys or by a sine wave.</summary>
public sealed partial class ClipTrack
{
    /// <summary>The only member of the object itself.</summary>
    public const string Active = "Active";

    /// <summary>Stands in <see cref="Component"/> for the material of the first renderer or graphic at or below the object.</summary>
    public const string Material = "Material";

    /// <summary>Object names from the animator's object down, joined by "/"; empty for that object itself.</summary>
    [Stored] public string Path = "";

    /// <summary>When set, the track animates every <see cref="Engine.Bone"/> of this group below <see cref="Path"/>.</summary>
    [Stored] public string Bone = "";

    /// <summary>Stored name of the component's class or of a base class; empty for the object.</summary>
    [Stored] public string Component = "";

    /// <summary>A stored member or material property, or one component of it: "Color", "Color.A", "_Flash.A".</summary>
    [Stored] public string Member = "";

    /// <summary>Sorted by time.</summary>
    [Stored] public ClipKey[] Keys = [];

    /// <summary>Used instead of the keys when its period is positive.</summary>
    [Stored] public ClipSway Sway;

    /// <summary>Its value is added to the member's rest value, or to what other tracks of the clip set.</summary>
    [Stored] public bool IsAdditive;

    /// <summary>Jumps from key to key, although the member's type could be interpolated.</summary>
    [Stored] public bool IsStepped;

    /// <summary>A missing target is no error, so that one controller can serve models with different bones.</summary>
    [Stored] public bool IsOptional;

    internal bool IsEmpty => Keys.Length == 0 && Sway.Period <= 0;

    public override string ToString() => Bone.Length > 0 ? $"the bone \"{Bone}\"" : $"{Path}:{Component}.{Member}";

    internal Vector4 Sample(double time, bool isStepped, int link)
    {
        if (Sway.Period > 0) return Sway.Amplitude * (float)Math.Sin((time - Sway.Delay - Sway.Lag * link) / Sway.Period * Math.Tau);
        int next = 0;
        while (next < Keys.Length && Keys[next].Time <= time) next++;
        if (next == 0) return Keys[0].Value;
        ref readonly var before = ref Keys[next - 1];
        if (isStepped || next == Keys.Length) return before.Value;
        ref readonly var after = ref Keys[next];
        float share = (float)(time - before.Time) / (after.Time - before.Time);
        return Vector4.Lerp(before.Value, after.Value, after.Ease.At(share));
    }
}

/// <summary>An animation of an object and its descendants.</summary>
public sealed partial class AnimationClip
{
    [Stored] public string Name = "";

    /// <summary>In seconds.</summary>
    [Stored] public float Length;
    [Stored] public bool Loops;
    [Stored] public ClipTrack[] Tracks = [];

    /// <summary>Sorted by time. Events after the end are raised at the end.</summary>
    [Stored] public ClipEvent[] Events = [];

    public override string ToString() => Name;
}
