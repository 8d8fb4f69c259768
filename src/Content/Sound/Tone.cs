/*
 * Makes the samples of one note in one of three ways: Strike sums decaying partials, Hold reads a
 * looped wave, and Blow filters noise. Strike and Hold take their partials from Overtones, noise
 * goes through a Band, and all three end with Shape. The caller's Random is shared by successive
 * tones, so one more or one fewer draw here changes the tones made after it; ScoreRenderer.Version
 * must then be raised, or cached sounds stay as they were.
 */
using System.Runtime.Intrinsics;

namespace Kelvarin.Content;

/// <summary>Makes the sound of single notes.</summary>
static class Tone
{
    const int Rate = ScoreRenderer.Rate;

    /// <summary>Overtones above this frequency, in hertz, are omitted because they would sound harsh.</summary>
    const double Highest = 13000;

    /// <summary>Natural logarithm of the thousandth at which a sound counts as silent.</summary>
    const double Silence = -6.9;

    const int Cycle = 2048;

    /// <param name="detune">Semitones beside the written pitch, for the second player.</param>
    public static float[] Make(in Note note, double detune, Random dice) => note.Instrument.Playing switch
    {
        Playing.Struck => Strike(note, detune, dice),
        Playing.Held => Hold(note, detune, dice),
        _ => Blow(note, dice),
    };

    /// <summary>
    /// Pitch 69 is 440 Hz and each 12 semitones double it, so 81 is 880 Hz.
    /// </summary>
    static double Hertz(double pitch) => 440 * Math.Pow(2, (pitch - 69) / 12);

    /// <summary>Sums decaying sine partials, computed as rotating phasors, eight at a time.</summary>
    static float[] Strike(in Note note, double detune, Random dice)
    {
        var instrument = note.Instrument;
        // Higher notes die away sooner: at 261.6 Hz the decay is as written, an octave above it is
        // 0.73 of that. The copy tuned down rings a quarter longer, so the two players differ in
        // more than pitch.
        double root = Hertz(note.Pitch + detune), decay = instrument.Decay * Math.Pow(261.6 / root, 0.45) * (detune < 0 ? 1.25 : 1);
        var parts = Overtones(instrument, root, note.Strength);
        // Rounded up to whole groups, since each vector is loaded from eight values. Ten partials
        // make two groups, whose six spare places stay 0 and add nothing.
        int groups = (parts.Count + 7) / 8;
        int length = (int)(Rate * Math.Min(decay, instrument.Release > 0 ? note.Length + instrument.Release : 12));
        Span<float> x = new float[groups * 8], y = new float[groups * 8], turnX = new float[groups * 8], turnY = new float[groups * 8];
        for (int i = 0; i < parts.Count; i++)
        {
            var (ratio, strength) = parts[i];
            // The factor per sample that brings a partial of ratio 1 to a thousandth after the
            // decay time. Dulling speeds up the higher ones: at 0.5, a ratio of 3 fades twice as
            // fast.
            double fade = Math.Exp(Silence * (1 + instrument.Dulling * (ratio - 1)) / (decay * Rate)),
                angle = Math.Tau * root * ratio / Rate;
            (turnX[i], turnY[i]) = ((float)(fade * Math.Cos(angle)), (float)(fade * Math.Sin(angle)));
            double begin = dice.NextDouble() * 0.6;
            (x[i], y[i]) = ((float)(strength * Math.Cos(begin)), (float)(strength * Math.Sin(begin)));
        }

        float[] samples = new float[length];
        for (int group = 0; group < groups; group++)
        {
            Vector256<float> vx = Vector256.Create<float>(x[(group * 8)..]), vy = Vector256.Create<float>(y[(group * 8)..]),
                tx = Vector256.Create<float>(turnX[(group * 8)..]), ty = Vector256.Create<float>(turnY[(group * 8)..]);
            for (int i = 0; i < length; i++)
            {
                // The sound is the y of each phasor. Multiplying by the turn then advances the
                // angle and shrinks the length in one step, without a sine per sample. Both halves
                // must be computed from the old pair, hence the tuple.
                samples[i] += Vector256.Sum(vy);
                (vx, vy) = (vx * tx - vy * ty, vx * ty + vy * tx);
            }
        }
        if (instrument.Breath > 0) Knock(samples, instrument.Breath, Math.Min(root * 3, 2500), dice);
        // Without a release the note rings until its samples end, so Shape gets a length that it
        // never reaches.
        Shape(samples, instrument.Attack, instrument.Release > 0 ? note.Length : double.MaxValue, instrument.Release);
        return samples;
    }

    /// <summary>
    /// Lists each partial as a multiple of the root with its strength. The list is empty when all
    /// lie above Highest, and the note then has no tone.
    /// </summary>
    static List<(double Ratio, double Strength)> Overtones(Instrument instrument, double root, double strength)
    {
        var parts = new List<(double, double)>();
        // A soft stroke is also a duller one.
        double slope = instrument.Slope + (1 - strength) * 0.8;
        int count = instrument.Ratios.Length > 0 ? instrument.Ratios.Length : (int)instrument.Harmonics;
        for (int n = 1; n <= count; n++)
        {
            double ratio = instrument.Ratios.Length > 0 ? instrument.Ratios[n - 1] : n * Math.Sqrt(1 + instrument.Stiffness * n * n);
            // Skips rather than stops, since given ratios need not rise.
            if (root * ratio > Highest) continue;
            double loud = n <= instrument.Strengths.Length ? instrument.Strengths[n - 1] : Math.Pow(n, -slope);
            // A string has no overtones that rest where it is plucked: at 0.5, the middle, every
            // even one vanishes.
            if (instrument.Pick > 0) loud *= Math.Abs(Math.Sin(Math.PI * n * instrument.Pick));
            // Each vowel frequency, in hertz, lifts the partials near it; a quarter of an octave
            // away the lift is down to 0.37.
            foreach (double hollow in instrument.Vowel)
                loud += Math.Pow(n, -0.6) * Math.Exp(-Math.Pow(Math.Log2(root * ratio / hollow) * 4, 2));
            parts.Add((ratio, loud));
        }
        return parts;
    }

    /// <summary>Adds the attack noise of a hammer or finger.</summary>
    static void Knock(float[] samples, double strength, double center, Random dice)
    {
        var band = new Band(center, 1.5);
        for (int i = 0; i < Math.Min(samples.Length, Rate / 20); i++)
            samples[i] += (float)(strength * band.Next(dice.NextDouble() * 2 - 1) * Math.Exp(-i / (0.008 * Rate)));
    }

    /// <summary>Plays a looped wavetable, so that the pitch can vary freely.</summary>
    static float[] Hold(in Note note, double detune, Random dice)
    {
        var instrument = note.Instrument;
        // The higher end of a glide decides which overtones fit below Highest, since the wave is
        // built once for the whole note.
        double root = Hertz(Math.Max(note.Pitch, note.Goal));
        // One sample more than a cycle, so that reading between two samples needs no wrap at the
        // last position.
        float[] wave = new float[Cycle + 1];
        foreach (var (ratio, strength) in Overtones(instrument, root, note.Strength))
            for (int i = 0; i <= Cycle; i++) wave[i] += (float)(strength * Math.Sin(Math.Tau * i * ratio / Cycle));

        float[] samples = new float[(int)(Rate * (note.Length + instrument.Release))];
        // A single player starts at the wave's beginning, and detuned ones anywhere in it. The
        // number is drawn in both cases.
        double phase = dice.NextDouble() * (detune == 0 ? 0 : Cycle), step = 0, shake = dice.NextDouble() * Math.Tau, sink = 1;
        double sinking = Math.Exp(Silence / 2 / (instrument.Decay * Rate));
        var band = new Band(Hertz(note.Pitch + 12), 1.2);
        for (int i = 0; i < samples.Length; i++)
        {
            double time = i / (double)Rate;
            // The ear doesn't hear steps of pitch this short.
            if (i % 32 == 0)
            {
                // Vibrato sets in after 0.25 seconds and is full at 0.75, at about five swings a
                // second.
                double vibrato = instrument.Vibrato * Math.Clamp(time * 2 - 0.5, 0, 1) * Math.Sin(time * 31 + shake);
                // Table positions to advance per sample. Fall starts the note off its pitch by
                // that many semitones and fades within about a tenth of a second.
                step = Hertz(note.At(time) + detune + vibrato + instrument.Fall * Math.Exp(-time * 40)) * Cycle / Rate;
            }
            int at = (int)phase;
            double heard = wave[at] + (wave[at + 1] - wave[at]) * (phase - at);
            if (instrument.Breath > 0) heard += instrument.Breath * band.Next(dice.NextDouble() * 2 - 1);
            samples[i] = (float)(heard * (instrument.Sustain + (1 - instrument.Sustain) * sink));
            sink *= sinking;
            // Phase must stay below Cycle, or the next read would run past the table.
            phase += step;
            while (phase >= Cycle) phase -= Cycle;
        }
        Shape(samples, instrument.Attack, note.Length, instrument.Release);
        return samples;
    }

    static float[] Blow(in Note note, Random dice)
    {
        var instrument = note.Instrument;
        float[] samples = new float[(int)(Rate * (note.Length + instrument.Release))];
        // No detuning is needed here: two players differ because each draws its own noise.
        var band = new Band(Hertz(note.Pitch), instrument.Width);
        double sink = 1, sinking = Math.Exp(Silence / (instrument.Decay * Rate));
        for (int i = 0; i < samples.Length; i++)
        {
            if (i % 32 == 0 && note.Goal != note.Pitch) band.Move(Hertz(note.At(i / (double)Rate)));
            samples[i] = (float)(band.Next(dice.NextDouble() * 2 - 1) * (instrument.Sustain + (1 - instrument.Sustain) * sink));
            sink *= sinking;
        }
        Shape(samples, instrument.Attack, note.Length, instrument.Release);
        return samples;
    }

    /// <summary>Applies the attack and release envelope, without which each note would click.</summary>
    static void Shape(float[] samples, double attack, double length, double release)
    {
        // An attack of 0 gives a rise of 0, which skips the loop and its division.
        int rise = Math.Min(samples.Length, (int)(attack * Rate));
        for (int i = 0; i < rise; i++) samples[i] *= (float)(0.5 - 0.5 * Math.Cos(Math.PI * i / rise));
        double loud = 1, fall = release > 0 ? Math.Exp(Silence / (release * Rate)) : 1;
        for (int i = (int)Math.Min(length * Rate, samples.Length); i < samples.Length; i++) samples[i] *= (float)(loud *= fall);
        // The release only falls to a thousandth, and a ringing note may be cut off at full
        // strength, so the last fiftieth of a second is also led down to nearly 0.
        int end = Math.Min(samples.Length, Rate / 50);
        for (int i = 1; i <= end; i++) samples[^i] *= i / (float)end;
    }

    /// <summary>A band-pass filter.</summary>
    struct Band(double center, double octaves)
    {
        /// <summary>
        /// The filter's memory. It changes with each sample, so a Band must stay in one variable: a
        /// copy would go its own way.
        /// </summary>
        double _low, _mid, _turn = Turn(center);
        readonly double _damp = Math.Clamp(octaves, 0.05, 2) * 0.7;

        /// <summary>
        /// The limit on the center keeps the result below about 0.87, as this kind of filter
        /// becomes unstable at high values.
        /// </summary>
        static double Turn(double center) => 2 * Math.Sin(Math.PI * Math.Min(center, Rate / 7) / Rate);

        /// <summary>
        /// Keeps the memory, so that a glide doesn't click.
        /// </summary>
        public void Move(double to) => _turn = Turn(to);

        public double Next(double sample)
        {
            // The order matters: the low part is updated from the new middle one. Scaling by the
            // damping keeps the level at the center about the same for any width.
            double high = sample - _low - _damp * _mid;
            _mid += _turn * high;
            _low += _turn * _mid;
            return _mid * _damp;
        }
    }
}
