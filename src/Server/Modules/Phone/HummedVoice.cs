namespace Kelvarin.Server;

/// <summary>What a bot says in a call: a short phrase of hummed syllables, at a pitch of its own.</summary>
static class HummedVoice
{
    const double Lowest = 150, Level = 0.3, Attack = 0.03, Slide = 0.06;

    /// <summary>Semitones of the scale that the syllables keep to.</summary>
    static readonly int[] Scale = [0, 2, 4, 7, 9, 12];

    /// <summary>Strengths of the harmonics.</summary>
    static readonly double[] Timbre = [1, 0.45, 0.2, 0.08];

    /// <returns>Samples at <see cref="VoiceMessage.Frequency"/>.</returns>
    public static short[] Speak(Random random, int voice)
    {
        var samples = new List<short>();
        double phase = 0;
        int syllables = random.Next(5, 12), step = random.Next(1, 4);
        for (int i = 0; i < syllables; i++)
        {
            step = Math.Clamp(step + random.Next(-2, 3), 0, Scale.Length - 1);
            double pitch = Lowest * Math.Pow(2, (voice * 5 % 13 + Scale[step]) / 12.0);
            // The last syllable is held, and a phrase may pause in the middle.
            double length = (i == syllables - 1 ? 0.34 : 0.15) + 0.05 * random.NextDouble();
            AddSyllable(samples, pitch, length, ref phase);
            int pause = (int)(VoiceMessage.Frequency * (i % 4 == 3 ? 0.18 : 0.03));
            samples.AddRange(new short[pause]);
        }
        return [.. samples];
    }

    static void AddSyllable(List<short> samples, double pitch, double length, ref double phase)
    {
        for (int n = 0; n < length * VoiceMessage.Frequency; n++)
        {
            double time = (double)n / VoiceMessage.Frequency;
            double loudness = Math.Min(1, time / Attack) * Math.Min(1, (length - time) / Slide);
            // Each syllable glides up to its note.
            phase += pitch * (1 - 0.06 * Math.Max(0, 1 - time / Slide)) / VoiceMessage.Frequency;
            double wave = 0;
            for (int h = 0; h < Timbre.Length; h++) wave += Timbre[h] * Math.Sin(Math.Tau * (h + 1) * phase);
            samples.Add((short)(short.MaxValue * Level * loudness * wave));
        }
    }
}
