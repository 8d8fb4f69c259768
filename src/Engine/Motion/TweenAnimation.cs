using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TweenAnimationType
{
    /// <summary>
    /// Moves to <see cref="TweenAnimation.EndValueV3"/>: the anchored position of a rect transform, otherwise the local position.
    /// </summary>
    Move,

    /// <summary>Rotates to the degrees in <see cref="TweenAnimation.EndValueV3"/> by the shortest arc.</summary>
    Rotate,

    /// <summary>Rotates through the degrees in <see cref="TweenAnimation.EndValueV3"/>: 360 is a full turn.</summary>
    Turn,
    Scale,
    Size,
    Color,

    /// <summary>Fades to the alpha in <see cref="TweenAnimation.EndValueFloat"/>; uses the canvas group if there is one.</summary>
    Fade,
    Fill,

    /// <summary>Types out <see cref="TweenAnimation.EndValueString"/>.</summary>
    Text,

    /// <summary>Shakes by at most <see cref="TweenAnimation.EndValueV3"/>; a scale by its x on all axes.</summary>
    ShakePosition,
    ShakeRotation,
    ShakeScale,

    /// <summary>Knocks it away by <see cref="TweenAnimation.EndValueV3"/>, from where it springs back.</summary>
    PunchPosition,
    PunchRotation,
    PunchScale,
}

/// <summary>A move, rotation, scale, colour, fade, shake or punch configured in a template.</summary>
public sealed partial class TweenAnimation : TweenComponent
{
    [Stored] public TweenAnimationType AnimationType;

    /// <summary>The object to animate; null means the component's own object.</summary>
    [Stored] public SceneObject? Target;

    /// <summary>Animates from the end value to the target's current value, instead of the other way round.</summary>
    [Stored] public bool IsFrom;
    [Stored] public Vector3 EndValueV3;

    /// <summary>Moves to where this object is when the tween is first played, wherever it is in the tree.</summary>
    [Stored] public Transform? EndValueTransform;

    [Stored] public float EndValueFloat;
    [Stored] public Color EndValueColor = Color.White;
    [Stored] public string EndValueString = "";

    /// <summary>Characters that change in place of those not typed yet; empty hides them.</summary>
    [Stored] public string Scramble = "";

    /// <summary>Shakes and punches: oscillations per second.</summary>
    [Stored] public float PerSecond = 10;

    /// <summary>Shakes: degrees by which a swing may deviate from straight back.</summary>
    [Stored] public float Randomness = 90;

    /// <summary>Shakes weaken towards the end.</summary>
    [Stored] public bool FadesOut = true;

    /// <summary>Punches: how far it swings beyond its start, from 0 (not at all) to 1.</summary>
    [Stored] public float Elasticity = 1;

    protected override Tween Make()
    {
        var target = Target.Live() ?? Object;
        var tween = AnimationType switch
        {
            >= TweenAnimationType.ShakePosition => MakeShake(target),
            TweenAnimationType.Move when target.Rect is { } rect => rect.MoveTo(EndPosition(target).AsVector2(), Duration),
            TweenAnimationType.Move => target.Transform.MoveLocalTo(EndPosition(target), Duration),
            TweenAnimationType.Rotate => target.Transform.RotateTo(EndValueV3, Duration),
            TweenAnimationType.Turn => target.Transform.TurnTo(EndValueV3, Duration),
            TweenAnimationType.Scale => target.Transform.ScaleTo(EndValueV3, Duration),
            TweenAnimationType.Size => target.Rect?.SizeTo(new(EndValueV3.X, EndValueV3.Y), Duration),
            TweenAnimationType.Color => target.Get<Graphic>()?.ColorTo(EndValueColor, Duration)
                ?? target.Get<SpriteRenderer>()?.ColorTo(EndValueColor, Duration),
            TweenAnimationType.Fade => target.Get<CanvasGroup>()?.FadeTo(EndValueFloat, Duration)
                ?? target.Get<Graphic>()?.FadeTo(EndValueFloat, Duration) ?? target.Get<SpriteRenderer>()?.FadeTo(EndValueFloat, Duration),
            TweenAnimationType.Fill => target.Get<Image>()?.FillTo(EndValueFloat, Duration),
            TweenAnimationType.Text => target.Get<Label>()?.TypeTo(EndValueString, Duration, Scramble),
            _ => null,
        };
        if (tween is null) Log.Warning($"{this} finds no component on {target.Path} that {AnimationType} can animate");
        return IsFrom ? tween.GetValueOrDefault().From() : tween.GetValueOrDefault();
    }

    Tween MakeShake(SceneObject target)
    {
        var transform = target.Transform;
        return AnimationType switch
        {
            TweenAnimationType.ShakePosition when target.Rect is { } rect =>
                rect.Shake(EndValueV3.AsVector2(), Duration, PerSecond, Randomness, FadesOut),
            TweenAnimationType.ShakePosition => transform.ShakeLocal(EndValueV3, Duration, PerSecond, Randomness, FadesOut),
            TweenAnimationType.ShakeRotation => transform.ShakeAngles(EndValueV3, Duration, PerSecond, Randomness, FadesOut),
            TweenAnimationType.ShakeScale => transform.ShakeScale(EndValueV3.X, Duration, PerSecond, Randomness, FadesOut),
            TweenAnimationType.PunchPosition when target.Rect is { } rect =>
                rect.Punch(EndValueV3.AsVector2(), Duration, PerSecond, Elasticity),
            TweenAnimationType.PunchPosition => transform.PunchLocal(EndValueV3, Duration, PerSecond, Elasticity),
            TweenAnimationType.PunchRotation => transform.PunchAngles(EndValueV3, Duration, PerSecond, Elasticity),
            _ => transform.PunchScale(EndValueV3, Duration, PerSecond, Elasticity),
        };
    }

    /// <summary>In the units of the tween: an anchored or a local position.</summary>
    Vector3 EndPosition(SceneObject target)
    {
        if (EndValueTransform.Live() is not { } goal) return EndValueV3;
        var transform = target.Transform;
        var local = transform.Parent?.ToLocalPoint(goal.Position) ?? goal.Position;
        return target.Rect is { } rect ? rect.AnchoredPosition3 + local - rect.LocalPosition : local;
    }
}
