using System.Globalization;
using System.Reflection;
using Kelvarin.Data;

namespace Kelvarin.Content;

enum Playing
{
    /// <summary>Plucked or struck: decays by itself.</summary>
    Struck,

    /// <summary>Blown, bowed or hummed: sounds while it is held.</summary>
    Held,

    /// <summary>Air: brushes, rain, wind. Its pitch says which part of the noise is heard.</summary>
    Noise,
}

/// <summary>A line of "content/sound/instruments.txt". Times are seconds, levels dB.</summary>
sealed record Instrument(string Name, Playing Playing)
{
    public const string File = "sound/instruments.txt";

    public double Level { get; private set; }

    /// <summary>The stereo position, from -1 (left) to 1.</summary>
    public double Pan { get; private set; }

    /// <summary>The reverb send level.</summary>
    public double Room { get; private set; } = 1;

    /// <summary>The note for "x".</summary>
    public double Pitch { get; private set; } = 60;

    public double Attack { get; private set; } = 0.002;

    /// <summary>Seconds until a struck middle C is silent, or until a held note has decayed to <see cref="Sustain"/>.</summary>
    public double Decay { get; private set; } = 2;
    public double Sustain { get; private set; } = 1;

    /// <summary>Seconds from release to silence. 0 lets a struck note ring.</summary>
    public double Release { get; private set; }

    /// <summary>
    /// Overtones as multiples of the pitch, with their strengths. When empty, <see cref="Harmonics"/> overtones of the harmonic series are
    /// used.
    /// </summary>
    public double[] Ratios { get; private set; } = [];
    public double[] Strengths { get; private set; } = [];
    public double Harmonics { get; private set; } = 12;

    /// <summary>How fast the strength of higher overtones falls: 1 is bright, 3 dull.</summary>
    public double Slope { get; private set; } = 1.5;

    /// <summary>How much faster higher overtones fade.</summary>
    public double Dulling { get; private set; } = 0.4;

    /// <summary>Where along the string it is plucked, from 0 to 0.5. 0: everywhere.</summary>
    public double Pick { get; private set; }

    /// <summary>Stretches the overtones like a stiff string.</summary>
    public double Stiffness { get; private set; }

    /// <summary>Detuning, in semitones to either side, of a doubling voice.</summary>
    public double Spread { get; private set; }

    /// <summary>Semitones.</summary>
    public double Vibrato { get; private set; }

    /// <summary>The level of finger, hammer or breath noise.</summary>
    public double Breath { get; private set; }

    /// <summary>Semitones above the pitch at which a held note begins.</summary>
    public double Fall { get; private set; }

    /// <summary>Formant frequencies of held notes, in hertz.</summary>
    public double[] Vowel { get; private set; } = [];

    /// <summary>How wide a band of noise is, in octaves.</summary>
    public double Width { get; private set; } = 1;

    /// <summary>The source line; sounds that use the instrument are rebuilt when it changes.</summary>
    public string Text { get; private init; } = "";

    static readonly PropertyInfo[] Settings =
        [.. typeof(Instrument).GetProperties().Where(p => p.PropertyType == typeof(double) || p.PropertyType == typeof(double[]))];

    public Instrument WithVowel(double[] formants) => this with { Vowel = formants };

    public static Dictionary<string, Instrument> ReadAll(Workspace workspace)
    {
        var all = new Dictionary<string, Instrument>();
        int number = 0;
        foreach (string line in workspace.Content.ReadText(File).Split('\n'))
        {
            var place = new SourceLocation(File, ++number);
            string[] words = line.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length > 0 && !all.TryAdd(words[0], Read(words, line, place)))
                throw new ContentException(place, $"there are two instruments \"{words[0]}\": rename one");
        }
        return all;
    }

    static Instrument Read(string[] words, string line, SourceLocation place)
    {
        if (words.Length % 2 != 0 || !Enum.TryParse(words[1], ignoreCase: true, out Playing playing))
            throw new ContentException(place, "an instrument is written \"name struck|held|noise\", then settings, each with its value");
        var instrument = new Instrument(words[0], playing) { Text = line };
        for (int i = 2; i < words.Length; i += 2)
        {
            var setting = Array.Find(Settings, s => s.Name.Equals(words[i], StringComparison.OrdinalIgnoreCase))
                ?? throw new ContentException(
                    place,
                    $"instruments have no setting "
                        + $"\"{words[i]}\".{Spelling.Suggest(words[i], Settings.Select(s => s.Name.ToLowerInvariant()))}");
            double[] values = [.. words[i + 1].Split(',').Select(word => Number(word, place))];
            setting.SetValue(instrument, setting.PropertyType == typeof(double) ? values[0] : values);
        }
        return instrument;
    }

    public static double Number(
        string word,
        SourceLocation place) => double.TryParse(word, CultureInfo.InvariantCulture, out double value) && double.IsFinite(value)
        ? value : throw new ContentException(place, $"\"{word}\" should be a number");
}
