using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using SDL;

namespace Kelvarin.Content;

/// <summary>
/// Saves a picture of a template or scene, on a manual clock: one frame, a film strip, four sides, or a strip for each side.
/// </summary>
sealed class PreviewShot(PreviewOptions options)
{
    const double FrameTime = 1 / 60.0;

    /// <summary>Controls fade into their state, and lists ask for their rows in the first frames.</summary>
    const float SettleTime = 0.35f;

    const int MaxFilmColumns = 8;

    readonly ManualTime _time = new();

    public int Run(string file)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = new GameWindow(options.Width, options.Width * Screen.Height / Screen.Width);
        var source = new PreviewSource(options);
        if (!source.CanShow)
        {
            source.Report();
            return 1;
        }
        var subject = options.Film > 1 ? MeasureFilm(source) : null;
        using var stage = source.NewStage(_time);
        if (options.Tree) stage.PrintTree();

        int sides = options.Sides && stage.Orbit is not null ? 4 : 1;
        var tiles = new Screenshot[sides * options.Film];
        float[] times = TimesOf(stage);
        for (int frame = 0; frame < times.Length; frame++)
        {
            RunUntil(stage, times[frame]);
            for (int side = 0; side < sides; side++) tiles[side * times.Length + frame] = Capture(window, stage, subject, side);
        }
        int columns = options.Film == 1 ? sides : sides > 1 ? options.Film : Math.Min(options.Film, MaxFilmColumns);
        Sheet(tiles, columns, stage.Orbit is null ? tiles[0].Height : tiles[0].Width).Save(file);
        return source.Report() ? 0 : 1;
    }

    /// <summary>A film strip covers the chosen state, or one second, unless a time is given.</summary>
    float[] TimesOf(PreviewStage stage)
    {
        if (options.Film == 1) return [options.At ?? SettleTime];
        float step = options.At / (options.Film - 1) ?? (stage.StateLength > 0 ? stage.StateLength : 1) / options.Film;
        return [.. Enumerable.Range(0, options.Film).Select(frame => frame * step)];
    }

    /// <summary>Plays the film once without drawing, so that one framing holds all of its frames.</summary>
    Bounds? MeasureFilm(PreviewSource source)
    {
        using var stage = source.NewStage(_time);
        if (stage.Orbit is not { } orbit) return null;
        foreach (float time in TimesOf(stage))
        {
            RunUntil(stage, time);
            orbit.Measure();
        }
        return orbit.Subject;
    }

    void RunUntil(PreviewStage stage, float seconds)
    {
        while (seconds - stage.World.Clock.UnscaledTime is > 1e-4 and var left)
        {
            _time.Advance(Math.Min(left, FrameTime));
            stage.World.NextFrame();
        }
    }

    static Screenshot Capture(GameWindow window, PreviewStage stage, Bounds? subject, int side)
    {
        if (stage.Orbit is { } orbit)
        {
            const float square = (float)Screen.Width / Screen.Height;
            var angles = orbit.Angles;
            (orbit.Camera.Rect, orbit.Subject, orbit.Angles) =
                (new(0, 1 - square, 1, square), subject, angles with { X = angles.X + side * 90 });
            if (subject is null) orbit.Measure();
            orbit.PlaceCamera();
            orbit.Angles = angles;
        }
        Screenshot? picture = null;
        window.Capture(taken => picture = taken);
        window.Step(stage.World.Draw);
        return picture!;
    }

    /// <summary>Lays the top rows of each tile side by side.</summary>
    static Screenshot Sheet(Screenshot[] tiles, int columns, int tileHeight)
    {
        int stride = tiles[0].Width * 4, rows = (tiles.Length + columns - 1) / columns;
        byte[] pixels = new byte[stride * columns * tileHeight * rows];
        for (int i = 0; i < tiles.Length; i++)
        {
            for (int y = 0; y < tileHeight; y++)
                Array.Copy(tiles[i].Pixels, y * stride, pixels, ((i / columns * tileHeight + y) * columns + i % columns) * stride, stride);
        }
        return new Screenshot(tiles[0].Width * columns, tileHeight * rows, pixels);
    }
}
