namespace Kelvarin.Content;

/// <summary>Plays a score into samples, left and right. The same score always gives the same.</summary>
static class Performance
{
    public const int Rate = Engine.SoundMixer.Frequency;

    /// <summary>Raised when the same score sounds otherwise, so that all are played anew.</summary>
    public const int Version = 1;

    /// <summary>No player is exactly on time, in seconds, or always equally strong, in dB.</summary>
    const double Late = 0.011, Uneven = 1.6;

    /// <summary>Seconds that the last notes and the room of an effect may ring.</summary>
    const double Tail = 4;

    /// <summary>The ear accepts an end at this level.</summary>
    const float Inaudible = 0.002f;

    public static float[][] Play(Score score, int seed)
    {
        int length = (int)Math.Round((score.Length + (score.IsMusic ? 0 : Tail)) * Rate);
        float[][] dry = [new float[length], new float[length]], wet = [new float[length], new float[length]];
        var dice = new Random(seed);
        foreach (var note in score.Notes)
        {
            double begin = note.Begin + (score.IsMusic ? dice.NextDouble() * Late : 0);
            double gain = Math.Pow(10, (note.Gain + (score.IsMusic ? (dice.NextDouble() - 0.5) * Uneven : 0)) / 20);
            double spread = note.Instrument.Spread;
            Place(note, begin, gain, -spread, spread > 0 ? -0.3 : 0);
            if (spread > 0) Place(note, begin, gain, spread, 0.3);
        }
        var room = new Echoes();
        // What rang at the end of a loop is still in the room when it begins again.
        if (score.IsMusic) room.Add(wet, null, Math.Max(0, length - Echoes.Memory), 0);
        room.Add(wet, dry, 0, (float)score.Room);
        Master.Finish(dry, score.IsMusic, score.Level);
        return score.IsMusic ? dry : Trim(dry);

        void Place(in Note note, double begin, double gain, double detune, double side)
        {
            float[] samples = Tone.Make(note, detune, dice);
            double pan = (Math.Clamp(note.Instrument.Pan + side, -1, 1) + 1) * Math.PI / 4;
            float left = (float)(gain * Math.Cos(pan)), right = (float)(gain * Math.Sin(pan)), share = (float)note.Instrument.Room;
            int at = (int)(begin * Rate) % length;
            foreach (float sample in samples)
            {
                dry[0][at] += sample * left;
                dry[1][at] += sample * right;
                wet[0][at] += sample * left * share;
                wet[1][at] += sample * right * share;
                if (++at < length) continue;
                // A loop's last notes ring on over its beginning.
                if (!score.IsMusic) break;
                at = 0;
            }
        }
    }

    static float[][] Trim(float[][] sides)
    {
        int end = sides[0].Length;
        while (end > 1 && Math.Abs(sides[0][end - 1]) + Math.Abs(sides[1][end - 1]) < Inaudible) end--;
        foreach (float[] side in sides)
            for (int i = 1; i <= Math.Min(end, Rate / 20); i++) side[end - i] *= i / (Rate / 20f);
        return [sides[0][..end], sides[1][..end]];
    }
}
