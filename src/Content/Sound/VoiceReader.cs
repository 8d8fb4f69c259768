/*
 * Turns the text of a bar into Note records. The public Read splits the text into steps, the
 * private one divides the time among them and calls itself for brackets, and Step adds notes,
 * lengthens them or ends them. The held notes, the last octave and the level carry over from one
 * bar to the next, so one reader must get the bars of a voice in playing order. Tones relative to
 * a chord are looked up in the chords list, which must be sorted by Begin.
 */
using System.Globalization;

namespace Kelvarin.Content;

/// <summary>Reads one line of a part. Times are bars.</summary>
sealed class VoiceReader(Instrument instrument, SourceLocation place, List<(double Begin, Chord Chord)> chords)
{
    /// <summary>dB between a "!" and an ordinary note, and between that and a "?".</summary>
    const double Accent = 4;

    /// <summary>
    /// Indexes into Notes, because "_" replaces the records there. Removing or reordering notes
    /// between bars would make them point to others.
    /// </summary>
    readonly List<int> _sounding = [];
    int _octave = 4;
    double _gain;

    public List<Note> Notes { get; } = [];

    public void Read(string bar, int number)
    {
        // The padding makes "(c d)" four strings. Dropping the empty ones lets later code read the
        // last character of a step.
        string[] steps = bar.Replace("(", " ( ").Replace(")", " ) ").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        // "-6" before the notes of a bar holds from there on.
        if (steps is [['-' or '+', _, ..] level, ..] && double.TryParse(level, CultureInfo.InvariantCulture, out _gain)) steps = steps[1..];
        Read(steps, number, 1);
    }

    /// <summary>All steps take the same time; those in brackets share that of one.</summary>
    void Read(ReadOnlySpan<string> steps, double begin, double length)
    {
        var starts = new List<Range>();
        for (int i = 0; i < steps.Length; i++)
        {
            int first = i;
            for (int depth = steps[i] == "(" ? 1 : 0; depth > 0;)
            {
                if (++i == steps.Length) throw new ContentException(place, "a bracket isn't closed");
                depth += steps[i] == "(" ? 1 : steps[i] == ")" ? -1 : 0;
            }
            starts.Add(first..(i + 1));
        }
        for (int i = 0; i < starts.Count; i++)
        {
            var step = steps[starts[i]];
            // With begin 2 and length 1, "c (d e)" gives c the time from 2 to 2.5, d starts at 2.5
            // and e at 2.75.
            double from = begin + length * i / starts.Count, time = length / starts.Count;
            // A group has at least its two brackets, so more than one string means a group.
            if (step.Length > 1) Read(step[1..^1], from, time);
            else Step(step[0], from, time);
        }
    }

    void Step(string step, double begin, double length)
    {
        if (step == "_")
        {
            // After a rest the list is empty, and "_" just prolongs the silence.
            foreach (int note in _sounding) Notes[note] = Notes[note] with { Length = Notes[note].Length + length };
            return;
        }
        _sounding.Clear();
        if (step == ".") return;
        // The mark is cut off before the comparison with "*", so "*!" is an accented chord.
        int accent = step[^1] == '!' ? 1 : step[^1] == '?' ? -1 : 0;
        if (accent != 0) step = step[..^1];
        // A chord of three tones becomes "1+2+3".
        if (step == "*") step = string.Join('+', Enumerable.Range(1, ChordAt(begin).Tones.Length));
        string[] tones = step.Split('+');
        for (int i = 0; i < tones.Length; i++)
        {
            string[] ends = tones[i].Split('~');
            // The left end is read first, so in "c5~e" the octave 5 also holds for e.
            double pitch = Tone(ends[0], begin), goal = ends.Length > 1 ? Tone(ends[1], begin) : pitch;
            _sounding.Add(Notes.Count);
            // Several at once shouldn't be louder than one.
            Notes.Add(new(instrument, begin, length, pitch, goal, 0.7 + 0.3 * accent,
                instrument.Level + _gain + Accent * accent - 6 * Math.Log10(tones.Length)));
        }
    }

    double Tone(string written, double at)
    {
        string tone = written.TrimEnd('\'', ',');
        int octaves = written.Count(c => c == '\'') - written.Count(c => c == ',');
        if (tone == "x") return instrument.Pitch + 12 * octaves;
        if (tone == "v") return ChordAt(at).Bass + 7 + 12 * octaves;
        if (int.TryParse(tone, CultureInfo.InvariantCulture, out int number) && number >= 0) return ChordAt(at).Tone(number) + 12 * octaves;
        // A plain number has returned above as a chord tone, so this digit follows a name. It also
        // holds for later notes, whereas ' and , shift just this one.
        if (tone.Length > 1 && char.IsAsciiDigit(tone[^1]))
        {
            _octave = tone[^1] - '0';
            tone = tone[..^1];
        }
        return Pitch.Step(tone, place) + 12 * (_octave + 1 + octaves);
    }

    Chord ChordAt(double at)
    {
        // A chord lasts until the next begins. The tolerance catches steps whose divided time
        // lands just before the chord's start.
        int index = chords.FindLastIndex(chord => chord.Begin <= at + 0.0001);
        return index >= 0 ? chords[index].Chord : throw new ContentException(place, "numbers and * need a line of chords in this part");
    }
}
