using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TweenAnimationType
{
    /// <summary>To <see cref="TweenAnimation.EndValueV3"/>: anchored on an area, else within the parent.</summary>
    Move,

    /// <summary>Degrees in <see cref="TweenAnimation.EndValueV3"/>, the shortest way.</summary>
    Rotate,

    /// <summary>Degrees in <see cref="TweenAnimation.EndValueV3"/>, all the way: 360 is a full turn.</summary>
    Turn,
    Scale,
    Size,
    Color,

    /// <summary>Alpha in <see cref="TweenAnimation.EndValueFloat"/>, of the canvas group if there is one.</summary>
    Fade,
    Fill,

    /// <summary>Types <see cref="TweenAnimation.EndValueString"/> out.</summary>
    Text,
}

/// <summary>Moves, turns, colours or fades one thing as its template says.</summary>
public sealed partial class TweenAnimation : TweenComponent
{
    [Stored] public TweenAnimationType AnimationType;

    /// <summary>Something else than its own object.</summary>
    [Stored] public SceneObject? Target;

    /// <summary>Comes from the value below to where the target was, instead of going there.</summary>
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
        if (tween is null) Log.Warning($"{this} finds nothing on {target.Path} for {AnimationType}");
        return IsFrom ? tween.GetValueOrDefault().From() : tween.GetValueOrDefault();
    }
}
