using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What chooses a particle's frame.</summary>
public enum FrameTimeMode { Lifetime, Speed, Fps }

/// <summary>Which frames of a grid a particle plays.</summary>
public enum SheetRows
{
    WholeSheet,

    /// <summary>The row <see cref="TextureSheetAnimationModule.RowIndex"/>.</summary>
    SingleRow,
    RandomRow,
}

/// <summary>Shows each particle as one of several frames: a list of sprites, or a grid in the renderer's sprite.</summary>
public sealed partial class TextureSheetAnimationModule : ParticleModule
{
    /// <summary>The frames; without any, the grid is used.</summary>
    [Stored] public Sprite[] Sprites { get; set; } = [];

    [Stored] public int NumTilesX { get; set; } = 1;
    [Stored] public int NumTilesY { get; set; } = 1;
    [Stored] public SheetRows Animation { get; set; }

    /// <summary>Counted from the top.</summary>
    [Stored] public int RowIndex { get; set; }

    [Stored] public FrameTimeMode TimeMode { get; set; }

    /// <summary>From 0 (the first frame) to 1 (the last). <c>0..1</c> gives each particle a random frame for life.</summary>
    [Stored] public MinMaxCurve FrameOverTime { get; set; } = Curve.Linear((0, 0), (1, 1));

    /// <summary>Frames that are added to the chosen one.</summary>
    [Stored] public MinMaxCurve StartFrame { get; set; }

    /// <summary>How often the frames are played in a life.</summary>
    [Stored] public int CycleCount { get; set; } = 1;

    [Stored] public float Fps { get; set; } = 30;

    /// <summary>The speeds of the first and the last frame.</summary>
    [Stored] public Vector2 SpeedRange { get; set; } = new(0, 1);

    /// <summary>The sprite to draw, and its part from 0,0 (lower left) to 1,1.</summary>
    internal (Sprite? Sprite, Rect Part) FrameOf(in Particle particle, Sprite? sheet)
    {
        if (Sprites.Length > 0) return (Sprites[IndexOf(particle, Sprites.Length)], new(0, 0, 1, 1));
        int columns = Math.Max(NumTilesX, 1), rows = Math.Max(NumTilesY, 1);
        int index = IndexOf(particle, Animation == SheetRows.WholeSheet ? columns * rows : columns);
        int row = Animation switch
        {
            SheetRows.SingleRow => Math.Clamp(RowIndex, 0, rows - 1),
            SheetRows.RandomRow => (int)(particle.Random(ParticleChoice.Frame, 2) * rows),
            _ => index / columns,
        };
        return (sheet, new((float)(index % columns) / columns, 1 - (row + 1f) / rows, 1f / columns, 1f / rows));
    }

    int IndexOf(in Particle particle, int count)
    {
        const float justBelowOne = 0.9999f;
        float input = ParticleCurveModule.Input(particle, TimeMode == FrameTimeMode.Speed ? SpeedRange : null);
        float inCycle = Math.Min(input, justBelowOne) * Math.Max(CycleCount, 1) % 1;
        float frame = TimeMode == FrameTimeMode.Fps
            ? particle.Age * Fps
            : Math.Min(FrameOverTime.At(inCycle, particle.Random(ParticleChoice.Frame)), justBelowOne) * count;
        frame += StartFrame.At(0, particle.Random(ParticleChoice.Frame, 1));
        return Math.Max((int)frame, 0) % count;
    }
}
