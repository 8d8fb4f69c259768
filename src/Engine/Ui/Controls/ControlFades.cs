/*
 * Animates tint, growth, position and alpha, each packed into a Vector4 so that one record and one
 * loop serve them all. The public methods supply the start and end values to Start, which replaces
 * a running fade of the same property on the same target. OnAnimate then advances the fades by
 * unscaled time and writes each value through the fade's delegate.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Animates the state transitions of controls in real time. They aren't tweens, so that killing an object's tweens can't leave a button
/// half pressed.
/// </summary>
sealed class ControlFades : WorldPart
{
    record struct Fade(Destroyable Target, Action<Destroyable, Vector4> Show, Vector4 From, Vector4 To, float Seconds, float Passed);

    /// <summary>
    /// Start compares these delegates to tell properties apart, so a growth and a slide can run on
    /// the same RectTransform.
    /// </summary>
    static readonly Action<Destroyable, Vector4> _tint = static (target, v) => ((Graphic)target).Tint = new(v.X, v.Y, v.Z, v.W);
    static readonly Action<Destroyable, Vector4> _growth = static (target, v) => ((RectTransform)target).Growth = v.X;
    static readonly Action<Destroyable, Vector4> _place = static (target, v) =>
        HandleTrack.Anchor((RectTransform)target, Direction.LeftToRight, v.X, v.X);
    static readonly Action<Destroyable, Vector4> _alpha = static (target, v) => ((CanvasGroup)target).Alpha = v.X;

    readonly List<Fade> _fades = [];

    public void Tint(Graphic graphic, Color to, float seconds) => Start(graphic, _tint, Numbers(graphic.Tint), Numbers(to), seconds);

    public void Grow(RectTransform control, float to, float seconds) => Start(control, _growth, new(control.Growth), new(to), seconds);

    /// <summary>Moves a part between the left end (0) and the right end (1) of its parent.</summary>
    public void Slide(RectTransform part, float to, float seconds) => Start(part, _place, new(part.AnchorMin.X), new(to), seconds);

    public void Appear(CanvasGroup group, float seconds)
    {
        group.Alpha = 0;
        Start(group, _alpha, Vector4.Zero, Vector4.One, seconds);
    }

    void Start(Destroyable target, Action<Destroyable, Vector4> show, Vector4 from, Vector4 to, float seconds)
    {
        // Comes before the check of the duration, or an old fade would overwrite a value that is
        // set at once.
        for (int i = _fades.Count - 1; i >= 0; i--)
            if (_fades[i].Target == target && _fades[i].Show == show) _fades.RemoveAt(i);
        if (seconds <= 0) show(target, to);
        else if (from != to) _fades.Add(new(target, show, from, to, seconds, 0));
    }

    protected internal override void OnAnimate()
    {
        for (int i = _fades.Count - 1; i >= 0; i--)
        {
            var fade = _fades[i];
            fade.Passed += World.Clock.UnscaledDelta;
            float share = Math.Min(fade.Passed / fade.Seconds, 1);
            // Starts fast and slows down: half the time gives 0.5 * 1.5 = 0.75 of the way, and the
            // full time exactly 1.
            if (!fade.Target.IsDestroyed) fade.Show(fade.Target, Vector4.Lerp(fade.From, fade.To, share * (2 - share)));
            // The fade is a copy of the struct, so its progress must be stored back.
            if (share < 1) _fades[i] = fade;
            else _fades.RemoveAt(i);
        }
    }

    static Vector4 Numbers(Color color) => new(color.R, color.G, color.B, color.A);
}
