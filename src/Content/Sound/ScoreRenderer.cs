namespace Kelvarin.Content;

/// <summary>Renders a score to stereo samples, deterministically.</summary>
static class ScoreRenderer
{
    public const int Rate = Engine.SoundMixer.Frequency;

    /// <summary>Increment when the same score sounds different, so that all are rendered again.</summary>
    public const int Version = 1;

    /// <summary>Humanization: random variation of timing, in seconds, and of strength, in dB.</summary>
    const double Late = 0.011, Uneven = 1.6;

    /// <summary>Seconds that the last notes and the room of an effect may ring.</summary>
    const double Tail = 4;

    /// <summary>The level below which a sound may be cut off.</summary>
    const float Inaudible = 0.002f;

    public static float[][] Play(Score score, int seed)
    {
        int length = (int)Math.Round((score.Length + (score.IsMusic ? 0 : Tail)) * Rate);
        float[][] dry = [new float[length], new float[length]], wet = [new float[length], new float[length]];
        var dice = new Random(seed);
        var strokes = score.Notes.Select(note => new Stroke(
            note with { Begin = 0, Gain = 0 },
            (int)((note.Begin + (score.IsMusic ? dice.NextDouble() * Late : 0)) * Rate),
            Math.Pow(10, (note.Gain + (score.IsMusic ? (dice.NextDouble() - 0.5) * Uneven : 0)) / 20)));
        // Accompaniments repeat themselves: each tone is made once.
        foreach (var same in strokes.GroupBy(stroke => stroke.Tone))
        {
            double spread = same.Key.Instrument.Spread;
            Add(same, Tone.Make(same.Key, -spread, dice), spread > 0 ? -0.3 : 0);
            if (spread > 0) Add(same, Tone.Make(same.Key, spread, dice), 0.3);
        }
        var room = new Reverb();
        // The reverb of a loop's end carries over into its start.
        if (score.IsMusic) room.Add(wet, null, Math.Max(0, length - Reverb.Memory), 0);
        room.Add(wet, dry, 0, (float)score.Room);
        Master.Finish(dry, score.IsMusic, score.Level);
        return score.IsMusic ? dry : Trim(dry);

        void Add(IEnumerable<Stroke> strokes, float[] samples, double side)
        {
            var instrument = strokes.First().Tone.Instrument;
            double pan = (Math.Clamp(instrument.Pan + side, -1, 1) + 1) * Math.PI / 4;
            foreach (var (_, begin, gain) in strokes)
            {
                float left = (float)(gain * Math.Cos(pan)), right = (float)(gain * Math.Sin(pan)), share = (float)instrument.Room;
                // A loop's last notes ring on over its beginning.
                for (int done = 0, at = begin % length; done < samples.Length && (done == 0 || score.IsMusic); at = 0)
                {
                    var piece = samples.AsSpan(done, Math.Min(samples.Length - done, length - at));
                    Mix(piece, dry[0].AsSpan(at), left);
                    Mix(piece, dry[1].AsSpan(at), right);
                    Mix(piece, wet[0].AsSpan(at), left * share);
                    Mix(piece, wet[1].AsSpan(at), right * share);
                    done += piece.Length;
                }
            }
        }
    }

    static void Mix(ReadOnlySpan<float> samples, Span<float> into, float gain)
    {
        into = into[..samples.Length];
        for (int i = 0; i < samples.Length; i++) into[i] += samples[i] * gain;
    }

    static float[][] Trim(float[][] sides)
    {
        int end = sides[0].Length;
        while (end > 1 && Math.Abs(sides[0][end - 1]) + Math.Abs(sides[1][end - 1]) < Inaudible) end--;
        foreach (float[] side in sides)
            for (int i = 1; i <= Math.Min(end, Rate / 20); i++) side[end - i] *= i / (Rate / 20f);
        return [sides[0][..end], sides[1][..end]];
    }

    readonly record struct Stroke(Note Tone, int Begin, double Gain);
}
