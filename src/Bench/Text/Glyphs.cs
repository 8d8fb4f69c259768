/*
 * Compares drawing a full page of Chinese text with Raylib doing the same. The benchmark starts
 * the two runs alternately, five times each, in new processes; each run times its first frame,
 * then takes a median over 200 more and reports four numbers, which Times carries between the
 * processes. Our side must keep to its limits for draw calls and allocation, and its best median
 * frame may not be slower than the peer's.
 */
using System.Diagnostics;
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Platform;
using Raylib_cs;
using SkiaSharp;
using Font = Kelvarin.Engine.Font;

namespace Kelvarin.Bench;

/// <summary>A page of 2,000 different Chinese characters: until it shows for the first time, and in each frame after that.</summary>
static class Glyphs
{
    const int Width = 540, Height = 960, Columns = 40, Rows = 50, Size = 26;

    /// <summary>
    /// Row r begins 40 × r code points after 一 (U+4E00), so the page runs from U+4E00 to U+55CF
    /// without a repeated character.
    /// </summary>
    static readonly string[] Page = [.. Enumerable.Range(0, Rows).Select(row =>
        string.Concat(Enumerable.Range('一' + row * Columns, Columns).Select(code => (char)code)))];

    /// <summary>
    /// Report and Of must agree on the order of the four numbers. Times travel in seconds and
    /// become milliseconds in Of.
    /// </summary>
    readonly record struct Times(double First, double Frame, long Calls, long Allocated)
    {
        public static Times Of(string run)
        {
            double[] told = Measure.InNewProcess(run, run == "glyphs" ? null : Quads.PeerSettings);
            return new(told[0] * 1000, told[1] * 1000, (long)told[2], (long)told[3]);
        }

        public void Report() => Measure.Report(First, Frame, Calls, Allocated);
    }

    [Benchmark("glyphs")]
    static Figure Run()
    {
        // In turns, so that a busy machine is unfair to both.
        var (ours, peers) = (new List<Times>(), new List<Times>());
        for (int i = 0; i < 5; i++)
        {
            ours.Add(Times.Of("glyphs"));
            peers.Add(Times.Of("glyphs-peer"));
        }
        // Times take the best run, because other work on the machine only adds to them. Calls and
        // bytes take the worst, because a single run over the limit is a failure.
        double first = ours.Min(times => times.First), peerFirst = peers.Min(times => times.First);
        double frame = ours.Min(times => times.Frame), peerFrame = peers.Min(times => times.Frame);
        var (calls, allocated) = (ours.Max(times => times.Calls), ours.Max(times => times.Allocated));
        return new Figure(calls <= 4 && allocated == 0 && frame <= peerFrame,
            $"first frame {first:0} ms, then {frame:0.0} ms in {calls} draw calls, {allocated} bytes allocated a frame",
            $"{peerFirst:0} ms, {peerFrame:0.0} ms (Raylib-cs, same font)", "at most 4 draw calls, nothing allocated, each frame as fast");
    }

    [Run("glyphs")]
    static void Ours()
    {
        // The font's first use and an empty frame come before the clock starts, so the first time
        // covers the page and not the start of the window.
        Font.Default.Width("一", Size);
        using var window = new GameWindow(Width, Height);
        window.Step(queue => queue.Begin(View.OfScreen));
        var page = new TextLayout { Text = string.Join('\n', Page), Size = Size, Area = Screen.Area };
        Action<DrawQueue> draw = queue =>
        {
            queue.Begin(View.OfScreen);
            page.Draw(queue, Matrix4x4.Identity, Data.Color.White);
        };
        void Step() => window.Step(draw);

        long start = Stopwatch.GetTimestamp();
        Step();
        double first = Stopwatch.GetElapsedTime(start).TotalSeconds;
        // Arguments are evaluated from left to right: the draw calls are read after the 200 timed
        // frames, and allocation is counted last, on a page that has long been drawn.
        new Times(first, Measure.Median(200, Step), window.Renderer.Calls, Measure.Allocated(60, Step)).Report();
    }

    [Run("glyphs-peer")]
    static unsafe void Peer()
    {
        byte[] file = FontFile();
        int[] characters = [.. Page.SelectMany(line => line).Select(character => (int)character)];
        string text = string.Join('\n', Page);
        // The peer counts size from the highest to the lowest edge of the font; ours is the side of a Chinese character.
        using var metrics = new SKFont(Typeface(), 1);
        // Skia's ascent is negative, so the difference is the font's full height at size 1: an
        // ascent of -0.9 and a descent of 0.2 would give 1.1. Width over Screen.Width turns screen
        // units into window pixels.
        float size = Size * Width / (float)Screen.Width * (metrics.Metrics.Descent - metrics.Metrics.Ascent);
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.InitWindow(Width, Height, "peer");
        Raylib_cs.Font font = default;
        void Step()
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Color.Black);
            Raylib.DrawTextEx(font, text, Vector2.Zero, size, 0, Color.White);
            Raylib.EndDrawing();
        }

        long start = Stopwatch.GetTimestamp();
        // The window must exist by now, because the font's texture needs its graphics context.
        // Loading falls within the first time, since the glyphs are drawn into the texture here.
        font = Raylib.LoadFontFromMemory(".otf", file, (int)MathF.Round(size), characters, characters.Length);
        Step();
        double first = Stopwatch.GetElapsedTime(start).TotalSeconds;
        new Times(first, Measure.Median(200, Step), 0, 0).Report();
        Raylib.CloseWindow();
    }

    /// <summary>
    /// The file of our own font. The peer reads only the first face of a collection, so the wanted one's directory is put in front.
    /// </summary>
    static byte[] FontFile()
    {
        using var stream = Typeface().OpenStream(out int face);
        byte[] file = new byte[stream.Length];
        stream.Read(file, file.Length);
        if (!file.AsSpan().StartsWith("ttcf"u8)) return file;
        // A collection starts with 12 bytes, then 4 for the offset of each face, so face 2 has its
        // offset at byte 20.
        int directory = System.Buffers.Binary.BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(12 + face * 4));
        int tables = System.Buffers.Binary.BinaryPrimitives.ReadInt16BigEndian(file.AsSpan(directory + 4));
        // A directory has 12 bytes and 16 more per table: 252 for 15 tables. Its table offsets
        // count from the start of the file, so they stay valid after the move.
        file.AsSpan(directory, 12 + tables * 16).CopyTo(file);
        return file;
    }

    /// <summary>
    /// The first installed family in this order is taken; with none of them, First throws.
    /// </summary>
    static SKTypeface Typeface() =>
        new[] { "Noto Sans CJK SC", "Microsoft YaHei", "PingFang SC" }
            .Select(SKFontManager.Default.MatchFamily)
            .First(face => face is not null);
}
