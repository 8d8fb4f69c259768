/*
 * Brings a rendered sound to its target loudness, changing the samples in place. Finish first cuts
 * the rumble, so that it counts neither as loudness nor as peak, then measures and applies one
 * gain to all sides. Effects have that gain capped by their highest peak, while music is limited
 * afterwards. Sides must be equally long, and music needs two of them.
 */
namespace Kelvarin.Content;

/// <summary>Normalizes all sounds to the same perceived loudness and limits their peaks.</summary>
static class Master
{
    /// <summary>Loudness in LUFS: music as a whole, effects where they are loudest.</summary>
    public const double Music = -20, Effect = -27;

    /// <summary>The highest peaks. Encoding adds a little.</summary>
    const double MusicPeak = 0.63, EffectPeak = 0.3;

    const int Rate = ScoreRenderer.Rate, Block = Rate * 4 / 10;

    public static void Finish(float[][] sides, bool isMusic, double level)
    {
        foreach (float[] side in sides) CutRumble(side, isMusic);
        double gain = Math.Pow(10, ((isMusic ? Music : Effect) + level - Loudness(sides, isMusic)) / 20);
        // For effects the ceiling follows the level: 6 dB gives 0.3 * 2.0 = 0.6, while 7 dB would
        // give 0.67 and is held at 0.63.
        float highest = (float)(isMusic ? MusicPeak : Math.Min(MusicPeak, EffectPeak * Math.Pow(10, level / 20)));
        // An effect may end up quieter than its target, but keeps its shape. The 1e-9 avoids
        // dividing by zero in silence.
        if (!isMusic) gain = Math.Min(gain, highest / Math.Max(1e-9, sides.Max(side => side.Max(Math.Abs))));
        foreach (float[] side in sides)
            for (int i = 0; i < side.Length; i++) side[i] *= (float)gain;
        if (isMusic) Limit(sides, highest);
    }

    /// <summary>Removes subsonic frequencies and DC offset.</summary>
    static void CutRumble(float[] side, bool isLoop)
    {
        var filter = new Biquad(0.99653, -1.99307, 0.99653, -1.99306, 0.99308);
        // Running the last second through first leaves the filter as if the loop had just come
        // round, so the seam doesn't click.
        if (isLoop)
            foreach (float sample in side.AsSpan(Math.Max(0, side.Length - Rate))) filter.Next(sample);
        for (int i = 0; i < side.Length; i++) side[i] = (float)filter.Next(side[i]);
    }

    /// <summary>Loudness by ITU-R BS.1770, of the whole sound or of its loudest 0.4 seconds.</summary>
    public static double Loudness(float[][] sides, bool ofWhole)
    {
        const int step = Block / 4;
        double[] energy = new double[sides[0].Length / step + 1];
        foreach (float[] side in sides)
        {
            Biquad ear = new(1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585),
                low = new(1, -2, 1, -1.99004745483398, 0.99007225036621);
            for (int i = 0; i < side.Length; i++) energy[i / step] += Math.Pow(low.Next(ear.Next(side[i])), 2);
        }
        // Blocks overlap by three quarters. Steps past the end count as silence: a steady tone of
        // one step reads 6 dB below a full block.
        double[] blocks = [.. Enumerable.Range(0, energy.Length).Select(i => (energy[i] + At(i + 1) + At(i + 2) + At(i + 3)) / Block)];
        if (!ofWhole) return Level(blocks.Max());
        // The default keeps Average from throwing when all is silent.
        var heard = blocks.Where(block => Level(block) > -70).DefaultIfEmpty(1e-9).ToList();
        double gate = Level(heard.Average()) - 10;
        // Leaves quiet passages out of the average. The loudest block always passes, being no
        // lower than the mean.
        return Level(heard.Where(block => Level(block) > gate).Average());

        double At(int i) => i < energy.Length ? energy[i] : 0;
        static double Level(double power) => 10 * Math.Log10(power + 1e-12) - 0.691;
    }

    /// <summary>A look-ahead limiter that lowers the gain smoothly before a peak. It wraps around the seam of a loop.</summary>
    static void Limit(float[][] sides, float highest)
    {
        const int window = Rate / 100;
        int length = sides[0].Length;
        float[] least = new float[length];
        Array.Fill(least, 1);
        for (int i = 0; i < length; i++)
        {
            float peak = Math.Max(Math.Abs(sides[0][i]), Math.Abs(sides[1][i]));
            if (peak <= highest) continue;
            for (int near = -window; near <= window; near++)
            {
                // Wraps in both directions: index -3 of 1000 becomes 997.
                ref float gain = ref least[((i + near) % length + length) % length];
                gain = Math.Min(gain, highest / peak);
            }
        }
        double sum = 0;
        // Starts one entry short, as the loop adds the newest before it averages. The sound must
        // have at least window samples.
        for (int i = -window; i < window; i++) sum += least[(i + length) % length];
        for (int i = 0; i < length; i++)
        {
            sum += least[(i + window) % length];
            // Near a peak of 0.9 all averaged entries are at most 0.63 / 0.9 = 0.7, so their mean
            // is low enough too.
            float gain = (float)(sum / (2 * window + 1));
            sum -= least[(i - window + length) % length];
            foreach (float[] side in sides) side[i] *= gain;
        }
    }

    struct Biquad(double b0, double b1, double b2, double a1, double a2)
    {
        double _one, _two;

        public double Next(double sample)
        {
            double result = b0 * sample + _one;
            // Uses the old _two, so it must come before the next line.
            _one = b1 * sample - a1 * result + _two;
            _two = b2 * sample - a2 * result;
            return result;
        }
    }
}
