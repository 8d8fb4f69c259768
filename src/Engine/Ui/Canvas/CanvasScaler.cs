using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum UiScaleMode
{
    /// <summary>The canvas has its reference resolution, however large the screen is.</summary>
    ScaleWithScreenSize,

    /// <summary>The canvas has a fixed scale, and as much room as that leaves.</summary>
    ConstantPixelSize,
}

/// <summary>How a reference resolution with another aspect ratio is fitted to the screen.</summary>
public enum ScreenMatchMode
{
    /// <summary>Between the two sides, by <see cref="CanvasScaler.MatchWidthOrHeight"/>.</summary>
    MatchWidthOrHeight,

    /// <summary>The canvas is never smaller than its reference.</summary>
    Expand,

    /// <summary>The canvas is never larger than its reference.</summary>
    Shrink,
}

/// <summary>Scales a canvas that was designed for another resolution to fill the screen.</summary>
public sealed partial class CanvasScaler : UiComponent
{
    [Stored] public UiScaleMode UiScaleMode { get; set => Change(ref field, value); }

    /// <summary>Screen units per canvas unit, for <see cref="UiScaleMode.ConstantPixelSize"/>.</summary>
    [Stored] public float ScaleFactor { get; set => Change(ref field, value); } = 1;

    /// <summary>The resolution that the canvas was designed for.</summary>
    [Stored] public Vector2 ReferenceResolution { get; set => Change(ref field, value); } = Screen.Area.Size;

    [Stored] public ScreenMatchMode ScreenMatchMode { get; set => Change(ref field, value); }

    /// <summary>0 matches the reference width, 1 the reference height; the other dimension adapts.</summary>
    [Stored] public float MatchWidthOrHeight { get; set => Change(ref field, value); }

    /// <summary>Replaces that of the canvas; null keeps it.</summary>
    [Stored] public float? ReferencePixelsPerUnit { get; set => Change(ref field, value); }

    protected override void OnEnable() => Scale();

    void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsRunning) Scale();
    }

    void Scale()
    {
        if (Get<Canvas>() is not { } canvas) return;
        if (ReferencePixelsPerUnit is { } units) canvas.ReferencePixelsPerUnit = units;
        if (UiScaleMode == UiScaleMode.ConstantPixelSize) canvas.ScaleFactor = ScaleFactor;
        if (UiScaleMode == UiScaleMode.ConstantPixelSize || ReferenceResolution is not { X: > 0, Y: > 0 }) return;
        var sides = Screen.Area.Size / ReferenceResolution;
        canvas.ScaleFactor = ScreenMatchMode switch
        {
            ScreenMatchMode.Expand => Math.Min(sides.X, sides.Y),
            ScreenMatchMode.Shrink => Math.Max(sides.X, sides.Y),
            _ => MathF.Pow(sides.X, 1 - MatchWidthOrHeight) * MathF.Pow(sides.Y, MatchWidthOrHeight),
        };
    }
}
