using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Moves the looks of controls from one state to the next, in real time. Costs nothing while no state changes.</summary>
sealed class ControlFades : WorldPart
{
    record struct Fade(Graphic Target, Color From, Color To, float Seconds, float Passed);
    record struct Growth(Selectable Control, Vector3 Own, float From, float To, float Seconds, float Passed);

    record struct Way(RectTransform Part, float From, float To, float Seconds, float Passed);

    readonly List<Fade> _fades = [];
    readonly List<Way> _ways = [];
    readonly List<(CanvasGroup Group, float Seconds)> _appearing = [];
    readonly List<Growth> _growths = [];

    public void Tint(Graphic target, Color to, float seconds)
    {
        _fades.RemoveAll(fade => fade.Target == target);
        if (seconds <= 0) target.Tint = to;
        else if (target.Tint != to) _fades.Add(new(target, target.Tint, to, seconds, 0));
    }

    /// <summary>The control's own scale is the one that it had when the first growth began.</summary>
    public void Scale(Selectable control, float to, float seconds)
    {
        int index = _growths.FindIndex(growth => growth.Control == control);
        var now = index >= 0 ? _growths[index] : new Growth(control, control.Transform.LocalScale, 1, 1, 0, 0);
        if (index < 0 && to == 1) return;
        float from = now.Seconds > 0 ? Between(now) : now.To;
        var next = now with { From = from, To = to, Seconds = Math.Max(seconds, 0), Passed = 0 };
        if (index >= 0) _growths[index] = next;
        else _growths.Add(next);
        if (seconds <= 0) Apply(next, to);
        if (seconds <= 0 && to == 1) _growths.RemoveAll(growth => growth.Control == control);
    }

    /// <summary>Moves a part between the left end (0) and the right end (1) of its parent.</summary>
    public void Slide(RectTransform part, float to, float seconds)
    {
        _ways.RemoveAll(way => way.Part == part);
        if (seconds <= 0) Rail.Tie(part, Direction.LeftToRight, to, to);
        else _ways.Add(new(part, part.AnchorMin.X, to, seconds, 0));
    }

    public void Appear(CanvasGroup group, float seconds)
    {
        if (seconds <= 0) return;
        group.Alpha = 0;
        _appearing.Add((group, seconds));
    }

    protected internal override void OnMove()
    {
        float passed = World.Clock.UnscaledDelta;
        for (int i = _appearing.Count - 1; i >= 0; i--)
        {
            var (group, seconds) = _appearing[i];
            group.Alpha = Math.Min(1, group.Alpha + passed / seconds);
            if (group.Alpha >= 1 || group.IsGone) _appearing.RemoveAt(i);
        }
        for (int i = _ways.Count - 1; i >= 0; i--)
        {
            var way = _ways[i] with { Passed = _ways[i].Passed + passed };
            float share = Math.Min(way.Passed / way.Seconds, 1), at = way.From + (way.To - way.From) * share * (2 - share);
            if (!way.Part.IsGone) Rail.Tie(way.Part, Direction.LeftToRight, at, at);
            if (share < 1) _ways[i] = way;
            else _ways.RemoveAt(i);
        }
        for (int i = _fades.Count - 1; i >= 0; i--)
        {
            var fade = _fades[i] with { Passed = _fades[i].Passed + passed };
            float share = Math.Min(fade.Passed / fade.Seconds, 1);
            fade.Target.Tint = Color.Lerp(fade.From, fade.To, share);
            if (share < 1) _fades[i] = fade;
            else _fades.RemoveAt(i);
        }
        for (int i = _growths.Count - 1; i >= 0; i--)
        {
            var growth = _growths[i];
            if (growth.Control.IsGone) _growths.RemoveAt(i);
            else if (growth.Seconds > 0)
            {
                growth.Passed += passed;
                Apply(growth, Between(growth));
                if (growth.Passed < growth.Seconds) _growths[i] = growth;
                else if (growth.To == 1) _growths.RemoveAt(i);
                else _growths[i] = growth with { Seconds = 0 };
            }
        }
    }

    static float Between(Growth growth)
    {
        float share = Math.Min(growth.Passed / growth.Seconds, 1);
        return growth.From + (growth.To - growth.From) * share * (2 - share);
    }

    static void Apply(Growth growth, float scale) => growth.Control.Transform.LocalScale = growth.Own * scale;
}
