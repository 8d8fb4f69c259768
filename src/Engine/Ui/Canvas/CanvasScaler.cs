using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Scales a canvas that was designed for another resolution to fill the screen.</summary>
public sealed partial class CanvasScaler : UiComponent
{
    /// <summary>The resolution that the canvas was designed for.</summary>
    [Stored] public Vector2 ReferenceResolution { get; set => Change(ref field, value); } = Screen.Area.Size;

    /// <summary>0 matches the reference width, 1 the reference height; the other dimension adapts.</summary>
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
