namespace Kelvarin.Content;

/// <summary>One character of a spoken line. Times are seconds, pitches semitones, the gain decibels.</summary>
/// <param name="Goal">The pitch that it slides to.</param>
/// <param name="Vowel">Chooses the mouth shape; the same character always has the same.</param>
readonly record struct Syllable(double Begin, double Length, double Pitch, double Goal, double Gain, uint Vowel);

/// <summary>
/// Gives a line its rhythm and melody: a syllable for each character and a rest at punctuation. Phrases move on a pentatonic scale, so
/// no two notes clash. They sink towards a full stop and rise towards a question mark.
/// </summary>
static class Prosody
{
    /// <summary>Seconds of silence before the first syllable, which keep its attack clear of the previous sound.</summary>
    const double LeadIn = 0.04;

    static readonly int[] Scale = [0, 2, 4, 7, 9];

    enum Ending { Open, Statement, Question, Exclamation, Trailing }

    public static List<Syllable> Plan(Voice voice, string text)
    {
        var syllables = new List<Syllable>();
        double time = LeadIn;
        foreach (var (words, ending) in Phrases(text))
        {
            int step = 0;
            for (int i = 0; i < words.Length; i++)
            {
                uint character = StableHash.Of(words.AsSpan(i, 1));
                int remaining = words.Length - 1 - i;
                step = NextStep(voice, step, character, i, remaining, ending);
                bool asks = remaining == 0 && ending == Ending.Question && voice.Range > 0;
                double pitch = voice.Pitch
                    + (voice.Tune.Length > 0 && !asks ? voice.Tune[syllables.Count % voice.Tune.Length] : Semitones(step));
                if (asks && i > 0) pitch = Math.Max(pitch, syllables[^1].Pitch + 2);
                double duration = Duration(voice, character, i, remaining);
                double goal = pitch + (asks ? 3 : Slide(voice, character, remaining));
                syllables.Add(new(time, duration * voice.Hold, pitch, goal, Gain(i, remaining, ending), character >> 16));
                time += duration;
            }
            time += Rest(ending) / Math.Sqrt(voice.Pace / 6);
        }
        return syllables;
    }

    /// <summary>Splits at punctuation and blanks. Quotes and brackets are silent, and rich-text tags are not read out.</summary>
    static List<(string Words, Ending Ending)> Phrases(string text)
    {
        var phrases = new List<(string Words, Ending Ending)>();
        string words = "";
        bool isInTag = false;
        foreach (char letter in text.Replace("\\n", " "))
        {
            isInTag = letter == '<' || isInTag && letter != '>';
            if (isInTag) continue;
            if (char.IsLetterOrDigit(letter)) words += letter;
            else if (words != "" && EndingOf(letter) is { } ending)
            {
                phrases.Add((words, ending));
                words = "";
            }
        }
        if (words != "") phrases.Add((words, Ending.Statement));
        // A line such as "……" is a single murmur.
        if (phrases.Count == 0) phrases.Add(("嗯", Ending.Trailing));
        return phrases;
    }

    static Ending? EndingOf(char mark) => mark switch
    {
        '。' or '.' => Ending.Statement,
        '？' or '?' => Ending.Question,
        '！' or '!' => Ending.Exclamation,
        '…' or '—' or '～' => Ending.Trailing,
        '，' or ',' or '、' or '；' or '：' or ' ' => Ending.Open,
        _ => null,
    };

    static int NextStep(Voice voice, int previous, uint character, int index, int remaining, Ending ending)
    {
        int range = (int)voice.Range;
        if (range == 0) return 0;
        if (remaining == 0)
        {
            return ending switch
            {
                Ending.Question => Math.Max(previous + 1, range),
                Ending.Exclamation => Math.Max(previous, 1),
                Ending.Open => Math.Clamp(previous, 0, 1),
                _ => Math.Max(Math.Min(previous - 1, -1), -range - 1),
            };
        }
        // Each character pulls towards a note of its own, higher at the start of a phrase. Leaps are kept small.
        int own = (int)(character % (2 * range + 1)) - range + (index < 2 ? 1 : 0);
        int step = Math.Clamp(Math.Clamp(own, previous - 2, previous + 2), -range, range);
        return step != previous || index == 0 ? step : step + (step > 0 ? -1 : 1);
    }

    static int Semitones(int step)
    {
        int octave = (int)Math.Floor(step / (double)Scale.Length);
        return 12 * octave + Scale[step - octave * Scale.Length];
    }

    /// <summary>Syllables come in long and short pairs, and a phrase lingers on its last one.</summary>
    static double Duration(Voice voice, uint character, int index, int remaining)
    {
        if (voice.Range == 0) return 1 / voice.Pace;
        double lilt = remaining == 0 ? 1.6 : index % 2 == 0 ? 1.08 : 0.92;
        return (lilt + ((character >> 8) % 5 - 2.0) * 0.04) / voice.Pace;
    }

    /// <summary>Level, rising or falling, like the tones of speech.</summary>
    static double Slide(Voice voice, uint character, int remaining) => voice.Slide * (remaining == 0 ? -1 : (character >> 12) % 3 - 1.0);

    static double Gain(int index, int remaining, Ending ending) => ending switch
    {
        Ending.Trailing => -2.5 * Math.Max(0, 3 - remaining),
        Ending.Exclamation => remaining == 0 ? 2 : 1,
        _ => index % 2 == 0 ? 0 : -2,
    };

    static double Rest(Ending ending) => ending switch
    {
        Ending.Open => 0.16,
        Ending.Trailing => 0.45,
        _ => 0.3,
    };
}
