using System.Text;

namespace Kelvarin.Content;

/// <summary>The clip of one spoken line, synthesized from its text: a wordless babble in the speaker's voice.</summary>
sealed class VoiceAsset(string name, Voice voice, string text, SourceLocation place) : Asset("aud", name, place), IPlayable
{
    /// <summary>Raise it when the code makes the same line sound different, so that cached clips are made again.</summary>
    const int Version = 2;

    const int Rate = ScoreRenderer.Rate;

    /// <summary>Decibels above sound effects: a voice plays alone, with the music paused.</summary>
    const double Level = 2;

    /// <summary>The cutoff in hertz of the filter that takes the edge off.</summary>
    const double Cutoff = 3200;

    /// <summary>The first two formants of a, e, i, o and u, in hertz.</summary>
    static readonly double[][] Vowels = [[800, 1200], [520, 1500], [340, 1900], [520, 880], [360, 760]];

    public bool IsMusic => false;
    public override IEnumerable<string> Files => [];
    public override string CacheKey => $"{Version} {ScoreRenderer.Version}\n{voice.Definition}\n{text}";

    public override byte[] Compile() => BuildCache.Get($"voice {CacheKey}", () => Write(Play()));

    public byte[] Write(float[][] sides) => OggFile.Write(sides, isLoop: false);

    public float[][] Play()
    {
        var random = new Random((int)StableHash.Of(text));
        var tones = Prosody.Plan(
            voice, text).ConvertAll(syllable => (Start: (int)(syllable.Begin * Rate), Samples: Sing(syllable, random)));
        // The filter needs a moment to fall silent.
        float[] mix = new float[tones.Max(tone => tone.Start + tone.Samples.Length) + Rate / 20];
        foreach (var (start, samples) in tones)
            for (int i = 0; i < samples.Length; i++) mix[start + i] += samples[i];
        LowPass(mix);
        LowPass(mix);
        float[][] sides = [mix, [.. mix]];
        Master.Finish(sides, isMusic: false, Level + voice.Level);
        return sides;
    }

    float[] Sing(Syllable syllable, Random random)
    {
        var instrument = voice.Instrument;
        if (instrument.Vowel.Length > 0) instrument = instrument.WithVowel(Vowels[syllable.Vowel % Vowels.Length]);
        float[] samples = Tone.Make(new Note(instrument, 0, syllable.Length, syllable.Pitch, syllable.Goal, 0.7, 0), 0, random);

        // A formant that meets an overtone would make its syllable jump out. The same span is measured in long and short ones.
        int measured = Math.Min(samples.Length, (int)(voice.Hold / voice.Pace * Rate));
        double rms = Math.Sqrt(samples.Take(measured).Average(sample => (double)sample * sample));
        float gain = (float)(Math.Pow(10, syllable.Gain / 20) / Math.Max(rms, 1e-6));
        for (int i = 0; i < samples.Length; i++) samples[i] *= gain;
        return samples;
    }

    static void LowPass(float[] samples)
    {
        float share = (float)(1 - Math.Exp(-Math.Tau * Cutoff / Rate));
        float level = 0;
        for (int i = 0; i < samples.Length; i++) samples[i] = level += (samples[i] - level) * share;
    }
}

/// <summary>The words of a spoken line, under the name of its clip.</summary>
sealed class VoiceTextAsset(string name, string text, SourceLocation place) : Asset("txt", name, place)
{
    public override IEnumerable<string> Files => [];
    public override string CacheKey => text;

    public override byte[] Compile() => Encoding.UTF8.GetBytes(text.Replace("\\n", "\n"));
}
