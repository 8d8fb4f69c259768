using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>How one speaker sounds: a line of "content/dialogues/voices.txt".</summary>
sealed record Voice(string Name, Instrument Instrument)
{
    public const string File = "dialogues/voices.txt";

    /// <summary>The middle of the voice in semitones, with middle C at 60.</summary>
    public double Pitch { get; init; } = 60;

    /// <summary>Syllables per second.</summary>
    public double Pace { get; init; } = 6;

    /// <summary>How many steps of the pentatonic scale the melody moves to either side. 0 stays on one pitch, even in a question.</summary>
    public double Range { get; init; } = 2;

    /// <summary>The share of its time for which a syllable is held.</summary>
    public double Hold { get; init; } = 0.7;

    /// <summary>How many semitones a held syllable slides at most.</summary>
    public double Slide { get; init; } = 1;

    /// <summary>Decibels above or below the other speakers.</summary>
    public double Level { get; init; }

    /// <summary>Semitones from <see cref="Pitch"/>, one for each syllable in turn. Empty for a melody that follows the text.</summary>
    public double[] Tune { get; init; } = [];

    /// <summary>The source lines of the voice and its instrument: everything that its sound depends on.</summary>
    public string Definition { get; init; } = "";

    /// <summary>Returns the voices by the speaker's name.</summary>
    public static Dictionary<string, Voice> ReadAll(Workspace workspace)
    {
        var voices = new Dictionary<string, Voice>();
        if (!workspace.Content.Has(File)) return voices;
        var instruments = Instrument.ReadAll(workspace);
        foreach (var (index, line) in workspace.Content.ReadText(File).Split('\n').Index())
        {
            var place = new SourceLocation(File, index + 1);
            string[] words = line.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length > 0 && !voices.TryAdd(words[0], Read(words, instruments, place)))
                throw new ContentException(place, $"there are two voices \"{words[0]}\": rename one");
        }
        return voices;
    }

    static Voice Read(string[] words, Dictionary<string, Instrument> instruments, SourceLocation place)
    {
        if (words.Length % 2 != 0)
            throw new ContentException(place, "a voice is a name and an instrument, then settings with their values");
        if (!instruments.TryGetValue(words[1], out var instrument))
            throw new ContentException(place, $"there is no instrument \"{words[1]}\".{Spelling.Suggest(words[1], instruments.Keys)}");

        var voice = new Voice(words[0], instrument) { Definition = $"{string.Join(' ', words)}\n{instrument.Text}" };
        for (int i = 2; i < words.Length; i += 2)
        {
            double[] values = [.. words[i + 1].Split(',').Select(word => Instrument.Number(word, place))];
            voice = words[i] switch
            {
                "pitch" => voice with { Pitch = Within(30, 96) },
                "pace" => voice with { Pace = Within(1, 20) },
                "range" => voice with { Range = Within(0, 5) },
                "hold" => voice with { Hold = Within(0.1, 1) },
                "slide" => voice with { Slide = Within(0, 12) },
                "level" => voice with { Level = Within(-20, 6) },
                "tune" => voice with { Tune = values },
                _ =>
                    throw new ContentException(place, $"a voice takes pitch, pace, range, hold, slide, level and tune, not \"{words[i]}\""),
            };

            double Within(double least, double most) => values[0] >= least && values[0] <= most
                ? values[0]
                : throw new ContentException(place, $"{words[i]} must be between {least} and {most}");
        }
        return voice;
    }
}
