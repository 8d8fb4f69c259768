using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Lets a canvas that was drawn for a screen of another size fill this one.</summary>
public sealed partial class CanvasScaler : UiComponent
{
    /// <summary>The size that the canvas was drawn for.</summary>
    [Stored] public Vector2 ReferenceResolution { get; set => Change(ref field, value); } = Screen.Area.Size;

    /// <summary>0 keeps the width of the drawing, 1 its height; the other side gets more or less room.</summary>
    [Stored] public float MatchWidthOrHeight { get; set => Change(ref field, value); }

    protected override void OnEnable() => Scale();

    void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsRunning) Scale();
    }

    void Scale()
    {
        if (Get<Canvas>() is not { } canvas || ReferenceResolution is not { X: > 0, Y: > 0 }) return;
        var sides = Screen.Area.Size / ReferenceResolution;
        canvas.ScaleFactor = MathF.Pow(sides.X, 1 - MatchWidthOrHeight) * MathF.Pow(sides.Y, MatchWidthOrHeight);
    }
}
