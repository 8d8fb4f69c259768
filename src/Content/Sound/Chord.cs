using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>
/// A chord as it is played: the bass note, and the others close together above it. Pitches are semitones, middle C is 60.
/// </summary>
sealed record Chord(int Bass, int[] Tones)
{
    /// <summary>The lowest place for the deepest of the tones, and for the bass.</summary>
    const int Lowest = 52, LowestBass = 36;

    static readonly Dictionary<string, int[]> Kinds = new()
    {
        [""] = [0, 4, 7],
        ["m"] = [0, 3, 7],
        ["5"] = [0, 7],
        ["dim"] = [0, 3, 6],
        ["sus2"] = [0, 2, 7],
        ["sus4"] = [0, 5, 7],
        ["6"] = [0, 4, 7, 9],
        ["m6"] = [0, 3, 7, 9],
        ["7"] = [0, 4, 7, 10],
        ["m7"] = [0, 3, 7, 10],
        ["maj7"] = [0, 4, 7, 11],
        ["7sus4"] = [0, 5, 7, 10],
        ["add9"] = [0, 2, 4, 7],
        ["madd9"] = [0, 2, 3, 7],
        ["m7b5"] = [0, 3, 6, 10],

        // With the bass below, these can do without their root.
        ["9"] = [2, 4, 7, 10],
        ["m9"] = [2, 3, 7, 10],
        ["maj9"] = [2, 4, 7, 11],
        ["69"] = [2, 4, 7, 9],
        ["9sus4"] = [2, 5, 7, 10],
        ["m11"] = [3, 5, 7, 10],
        ["13"] = [4, 9, 10, 14],
    };

    /// <summary>Of "Dmaj9" or "G/B". Each voice moves as little as it can from the chord before.</summary>
    public static Chord Read(string name, Chord? before, SourceLocation place)
    {
        string[] sides = name.Split('/');
        int after = sides[0].Length > 1 && sides[0][1] is '#' or 'b' ? 2 : 1;
        int root = Pitch.Step(sides[0][..after], place);
        if (!Kinds.TryGetValue(sides[0][after..], out int[]? kind))
            throw new ContentException(place, $"there is no chord \"{name}\".{Spelling.Suggest(sides[0][after..], Kinds.Keys)}");
        int bass = sides.Length > 1 ? Pitch.Step(sides[1], place) : root;
        int[] classes = [.. kind.Select(tone => (root + tone) % 12).Distinct().Order()];
        var ways = Enumerable.Range(0, classes.Length * 2).Select(way => Stack(classes, way));
        int[] tones = before is null ? ways.MinBy(way => Math.Abs(way[0] - 57))! : ways.MinBy(way => Distance(way, before.Tones))!;
        return new(LowestBass + bass, tones);
    }

    /// <summary>The tones from one of them upwards.</summary>
    static int[] Stack(int[] classes, int way)
    {
        int[] tones = new int[classes.Length];
        int last = Lowest - 1 + way / classes.Length * 6;
        for (int i = 0; i < tones.Length; i++)
        {
            int tone = classes[(i + way) % classes.Length];
            last = tones[i] = last + 1 + ((tone - last - 1) % 12 + 12) % 12;
        }
        return tones;
    }

    /// <summary>How far the voices move; it also costs to leave the middle, or chords would wander off.</summary>
    static double Distance(int[] way, int[] before) =>
        way.Sum(tone => before.Min(b => Math.Abs(tone - b))) + before.Sum(b => way.Min(tone => Math.Abs(tone - b)))
        + 0.35 * Math.Abs(way.Average() - 62);

    /// <summary>Tone 1 is the lowest; after the highest they begin again an octave up. 0 is the bass.</summary>
    public int Tone(int number) => number == 0 ? Bass : Tones[(number - 1) % Tones.Length] + 12 * ((number - 1) / Tones.Length);
}

static class Pitch
{
    /// <summary>Semitones above C of "f#", "Bb".</summary>
    public static int Step(string name, SourceLocation place)
    {
        int step = name.Length is 1 or 2 ? "c d ef g a b".IndexOf(char.ToLowerInvariant(name[0])) : -1;
        if (step < 0 || name[0] == ' ' || name.Length == 2 && name[1] is not ('#' or 'b'))
            throw new ContentException(place, $"\"{name}\" is not a note: write it like c4, f#3 or bb5");
        return (step + (name.Length == 1 ? 0 : name[1] == '#' ? 1 : 11)) % 12;
    }
}
