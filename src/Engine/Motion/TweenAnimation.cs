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
}

/// <summary>A move, rotation, scale, colour or fade tween configured in a template.</summary>
public sealed partial class TweenAnimation : TweenComponent
{
    [Stored] public TweenAnimationType AnimationType;

    /// <summary>The object to animate; null means the component's own object.</summary>
    [Stored] public SceneObject? Target;

    /// <summary>Animates from the end value to the target's current value, instead of the other way round.</summary>
    [Stored] public bool IsFrom;
    [Stored] public Vector3 EndValueV3;
    [Stored] public float EndValueFloat;
    [Stored] public Color EndValueColor = Color.White;
    [Stored] public string EndValueString = "";

    protected override Tween Make()
    {
        var target = Target.Live() ?? Object;
        var tween = AnimationType switch
        {
            TweenAnimationType.Move when target.Rect is { } rect => rect.MoveTo(new(EndValueV3.X, EndValueV3.Y), Duration),
            TweenAnimationType.Move => target.Transform.MoveLocalTo(EndValueV3, Duration),
            TweenAnimationType.Rotate => target.Transform.RotateTo(EndValueV3, Duration),
            TweenAnimationType.Turn => target.Transform.TurnTo(EndValueV3, Duration),
            TweenAnimationType.Scale => target.Transform.ScaleTo(EndValueV3, Duration),
            TweenAnimationType.Size => target.Rect?.SizeTo(new(EndValueV3.X, EndValueV3.Y), Duration),
            TweenAnimationType.Color => target.Get<Graphic>()?.ColorTo(EndValueColor, Duration)
                ?? target.Get<SpriteRenderer>()?.ColorTo(EndValueColor, Duration),
            TweenAnimationType.Fade => target.Get<CanvasGroup>()?.FadeTo(EndValueFloat, Duration)
                ?? target.Get<Graphic>()?.FadeTo(EndValueFloat, Duration) ?? target.Get<SpriteRenderer>()?.FadeTo(EndValueFloat, Duration),
            TweenAnimationType.Fill => target.Get<Image>()?.FillTo(EndValueFloat, Duration),
            TweenAnimationType.Text => target.Get<Label>()?.TypeTo(EndValueString, Duration),
            _ => null,
        };
        if (tween is null) Log.Warning($"{this} finds no component on {target.Path} that {AnimationType} can animate");
        return IsFrom ? tween.GetValueOrDefault().From() : tween.GetValueOrDefault();
    }
}
