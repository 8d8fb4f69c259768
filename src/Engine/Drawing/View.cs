using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Where the things that follow are drawn, and how their space maps to it.</summary>
public readonly record struct View
{
    public View() { }

    /// <summary>From the space of the vertices to clip space; what lies at depths outside -1 to 1 is cut away.</summary>
    public required Matrix4x4 Projection { get; init; }

    /// <summary>The part of the target that is drawn to, from 0 to 1 with y upwards.</summary>
    public Rect Viewport { get; init; } = new(0, 0, 1, 1);

    /// <summary>Null means the screen.</summary>
    public RenderTexture? Target { get; init; }

    /// <summary>Fills the viewport with this colour first.</summary>
    public Color? Clear { get; init; }

    /// <summary>Clears the depth buffer first.</summary>
    public bool ClearDepth { get; init; }

    /// <summary>Switches the depth test on, for quads too. Without it the last thing drawn is on top.</summary>
    public bool UsesDepth { get; init; }

    /// <summary>What is drawn overwrites the target, alpha included, instead of blending with it.</summary>
    public bool Replaces { get; init; }

    public Viewpoint Eye { get; init; } = Viewpoint.Flat;

    /// <summary>For lit shaders; null means full, even light.</summary>
    public Lighting? Lighting { get; init; }

    /// <summary>The logical screen in its own units; depth is ignored.</summary>
    public static View OfScreen { get; } = OfArea(Screen.Area);

    /// <summary>A flat area of any units that fills the viewport.</summary>
    public static View OfArea(Rect area, RenderTexture? target = null) => new()
    {
        Projection = new Matrix4x4(
            2 / area.Width, 0, 0, 0,
            0, 2 / area.Height, 0, 0,
            0, 0, 0, 0,
            -2 * area.Center.X / area.Width, -2 * area.Center.Y / area.Height, 0, 1),
        Target = target,
    };
}
