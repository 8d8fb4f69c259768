/*
 * Turns the text of a sound file into notes timed in seconds. ScoreText.Split cuts the file at its
 * "music" and "sound" lines, and the Score constructor does the rest: it reads the settings, sorts
 * the other lines into parts, and plays the parts one after another. Within a part, time is
 * counted in bars until Swing and the bar's length turn it into seconds, so the settings must be
 * known before Play runs. Bad input ends in a ContentException that carries a place in the file.
 */
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>Times in seconds, pitches in semitones with middle C at 60, strength from 0 to 1.</summary>
readonly record struct Note(Instrument Instrument, double Begin, double Length, double Pitch, double Goal, double Strength, double Gain)
{
    /// <summary>Where a gliding note is, a time after its beginning.</summary>
    public double At(double time) => Pitch + (Goal - Pitch) * Math.Clamp(time / Length, 0, 1);
}

/// <summary>A sound as its author wrote it: from its first line to the next sound's.</summary>
sealed record ScoreText(string Name, bool IsMusic, SourceLocation Location, List<(SourceLocation Place, string Text)> Lines)
{
    /// <summary>Splits a file into its scores.</summary>
    public static IEnumerable<ScoreText> Split(string file, string text)
    {
        ScoreText? current = null;
        int number = 0;
        foreach (string raw in text.Split('\n'))
        {
            // Counted before blank lines and comments are skipped, so that places match the file;
            // its first line is 1.
            var place = new SourceLocation(file, ++number);
            string line = raw.Trim();
            // Only a leading "#" starts a comment, since notes contain it too.
            if (line.Length == 0 || line[0] == '#') continue;
            if (line.Split(' ', StringSplitOptions.RemoveEmptyEntries) is ["music" or "sound", var name, ..] words)
            {
                // A sound goes out only when the next one begins, or after the loop, since its
                // lines are still being added until then.
                if (current is not null) yield return current;
                current = new(name, words[0] == "music", place, []);
                // The rest of the heading counts as the sound's first line: "sound click bar 0.5"
                // leaves "bar 0.5".
                line = string.Join(' ', words[2..]);
                if (line.Length == 0) continue;
            }
            if (current is null) throw new ContentException(place, "begin with \"music NAME\" or \"sound NAME\"");
            current.Lines.Add((place, line));
        }
        if (current is not null) yield return current;
    }
}

/// <summary>All notes of a sound, in order; docs/sound.md shows how they are written.</summary>
sealed class Score
{
    const double LongestSeconds = 15 * 60;

    readonly Dictionary<string, Instrument> _instruments;
    readonly List<Note> _notes = [];
    /// <summary>
    /// A bar's length in seconds, the beats per minute, and the swing as a share of half a beat. A
    /// tempo of 0 means that the bar's length doesn't come from a tempo.
    /// </summary>
    double _bar, _tempo, _swing;
    int _beats = 4;

    public Score(ScoreText text, Dictionary<string, Instrument> instruments)
    {
        _instruments = instruments;
        IsMusic = text.IsMusic;
        _bar = text.IsMusic ? 4 : 1;
        var parts = new List<(string Name, List<(SourceLocation Place, string Text)> Lines)>();
        (SourceLocation Place, string[] Names)? order = null;
        foreach (var (place, line) in text.Lines)
        {
            // Settings count only before the first part or line of notes. After that, "tempo 90"
            // is read as an instrument and its notes.
            if (line[0] == '[') parts.Add((line.Trim('[', ']'), []));
            else if (line.StartsWith("play ", StringComparison.Ordinal))
                order = (place, line.Split(' ', StringSplitOptions.RemoveEmptyEntries)[1..]);
            else if (parts.Count > 0 || !Set(line, place))
            {
                // Notes without a heading above them go into a part with no name.
                if (parts.Count == 0) parts.Add(("", []));
                parts[^1].Lines.Add((place, line));
            }
        }
        if (parts.Count == 0) throw new ContentException(text.Location, $"\"{text.Name}\" has no notes");
        foreach (string name in order?.Names ?? [.. parts.Select(part => part.Name)])
        {
            int part = parts.FindIndex(part => part.Name == name);
            // Only a name from a "play" line can be missing, since the default order is made of
            // the parts themselves. So order is not null below.
            if (part < 0)
            {
                throw new ContentException(
                    order!.Value.Place, $"there is no part [{name}].{Spelling.Suggest(name, parts.Select(p => p.Name))}");
            }
            if (parts[part].Lines.Count == 0)
                throw new ContentException(text.Location, $"the part [{name}] of \"{text.Name}\" has no notes: write some, or take it out");
            // Length is passed as the start before it grows: with parts of 8 and 4 seconds, the
            // second begins at 8 and Length becomes 12.
            Length += Play(parts[part].Lines, Length);
        }
        if (Length > LongestSeconds)
            throw new ContentException(text.Location, $"\"{text.Name}\" would last {Length / 60:0} minutes: check its tempo");
    }

    public bool IsMusic { get; }
    public IReadOnlyList<Note> Notes => _notes;

    /// <summary>The loop length in seconds; notes may ring longer.</summary>
    public double Length { get; }

    /// <summary>The reverb amount, and the gain in dB.</summary>
    public double Room { get; private set; } = 0.3;
    public double Level { get; private set; }

    /// <summary>Returns false when the line is not a settings line.</summary>
    bool Set(string line, SourceLocation place)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words[0] is not ("tempo" or "beats" or "bar" or "swing" or "room" or "level")) return false;
        for (int i = 0; i < words.Length; i += 2)
        {
            double value = Instrument.Number(i + 1 < words.Length ? words[i + 1] : "", place);
            switch (words[i])
            {
                case "tempo": _tempo = value; break;
                case "beats": _beats = (int)value; break;
                case "bar": _bar = value; break;
                case "swing": _swing = value; break;
                case "room": Room = value; break;
                case "level": Level = value; break;
                default:
                    throw new ContentException(place, $"there is no setting \"{words[i]}\": use tempo, beats, bar, swing, room or level");
            }
        }
        // Worked out after all pairs are read, so their order in the line doesn't matter: "tempo
        // 120 beats 3" gives 3 * 60 / 120 = 1.5 seconds. A "bar" wins over a tempo and clears it,
        // so that a later line with only "beats" leaves the bar's length alone.
        if (words.Contains("bar")) _tempo = 0;
        else if (_tempo != 0 || words.Contains("tempo")) _bar = _beats * 60 / _tempo;
        // A tempo of 0 makes the bar infinite, or NaN when the beats are 0 too, and both fail
        // here.
        return _bar > 0 && double.IsFinite(_bar) && _beats > 0
            ? true
            : throw new ContentException(place, "a bar needs a length: tempo, beats and bar must be above 0");
    }

    /// <summary>Adds a part and returns its length.</summary>
    double Play(List<(SourceLocation Place, string Text)> lines, double begin)
    {
        var chords = new List<(double Begin, Chord Chord)>();
        var voices = lines.Select(line =>
        {
            string[] words = line.Text.Split((char[]?)null, 2, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length < 2) throw new ContentException(line.Place, "a line must be an instrument followed by its notes");
            return (line.Place, Name: words[0], Bars: words[1].Trim().Trim('|').Split('|'));
        }).ToList();
        // The longest line sets the length of the part and shorter ones start over: a bass of two
        // bars under a melody of four is read as 0, 1, 0, 1.
        int bars = voices.Max(voice => voice.Bars.Length);

        // Read before the voices, wherever the line stands, because each VoiceReader is given the
        // list. The times are in bars: two names in bar 2 begin at 2 and 2.5.
        if (voices.Find(voice => voice.Name == "chords") is { Bars: { } harmony } row)
        {
            Chord? last = null;
            for (int bar = 0; bar < bars; bar++)
            {
                string[] names = harmony[bar % harmony.Length].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
                for (int i = 0; i < names.Length; i++)
                    chords.Add((bar + i / (double)names.Length, last = Chord.Read(names[i], last, row.Place)));
            }
        }
        foreach (var (place, name, all) in voices)
        {
            if (name == "chords") continue;
            if (!_instruments.TryGetValue(name, out var instrument))
                throw new ContentException(place, $"there is no instrument \"{name}\".{Spelling.Suggest(name, _instruments.Keys)}");
            var voice = new VoiceReader(instrument, place, chords);
            for (int bar = 0; bar < bars; bar++) voice.Read(all[bar % all.Length], bar);
            foreach (var note in voice.Notes)
            {
                // Both ends are swung and the length is their difference, so a note still ends
                // where the next one begins.
                double from = Swing(note.Begin) * _bar, to = Swing(note.Begin + note.Length) * _bar;
                // Rounded, so that equal notes are equal.
                _notes.Add(note with { Begin = begin + from, Length = Math.Round(to - from, 4) });
            }
        }
        return bars * _bar;
    }

    /// <summary>Moves the second half of each beat back; the quarters beside it follow.</summary>
    double Swing(double at)
    {
        // Whole beats stay in place and the two halves meet at the moved middle. With a swing of
        // 0.2, the positions 0.25, 0.5 and 0.75 in a beat become 0.3, 0.6 and 0.8.
        double beat = at * _beats, inside = beat - Math.Floor(beat);
        return (Math.Floor(beat) + (inside < 0.5 ? inside * (1 + _swing) : 1 - (1 - inside) * (1 - _swing))) / _beats;
    }
}
