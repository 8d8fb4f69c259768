using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A value at a time. A number, vector or colour takes one to four parts, an angle is in degrees, a switch is 0 or 1,
/// a sprite its place among the controller's. The ease leads from the key before to this one.
/// </summary>
[Stored]
public readonly partial record struct ClipKey(float Time, Vector4 Value, Ease Ease = Ease.Linear)
{
    public ClipKey(float time, float value, Ease ease = Ease.Linear) : this(time, new Vector4(value, 0, 0, 0), ease) { }
}

/// <summary>Calls a method marked <see cref="ClipCallAttribute"/> on the components beside the animator.</summary>
[Stored]
public readonly partial record struct ClipEvent(float Time, string Method, string Text = "", float Number = 0);

/// <summary>One member that a clip moves.</summary>
public sealed partial class ClipTrack
{
    /// <summary>Names from the animator's object down, joined by "/"; empty for the object itself.</summary>
    [Stored] public string Path = "";

    /// <summary>Stored name of the component's class or a base of it; empty for the object, whose one member is <see cref="Active"/>.</summary>
    [Stored] public string Component = "";

    /// <summary>A stored member, or one part of it: "Color", "Color.A", "Position.Y".</summary>
    [Stored] public string Member = "";

    /// <summary>In order of time.</summary>
    [Stored] public ClipKey[] Keys = [];

    public const string Active = "Active";

    public string Place => $"{Path}:{Component}.{Member}";

    internal Vector4 At(double time, bool isStepped)
    {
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

/// <summary>A motion of an object and what lies below it.</summary>
public sealed partial class AnimationClip
{
    [Stored] public string Name = "";

    /// <summary>In seconds.</summary>
    [Stored] public float Length;
    [Stored] public bool Loops;
    [Stored] public ClipTrack[] Tracks = [];

    /// <summary>In order of time. Those behind the end are called at the end.</summary>
    [Stored] public ClipEvent[] Events = [];

    public override string ToString() => Name;
}
