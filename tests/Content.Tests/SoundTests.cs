/*
 * Compiles small scores to Ogg Vorbis and checks the decoded samples for length, loudness and a
 * clean loop, and checks the text of reported mistakes. Open writes the instruments and one score
 * into a temporary folder and opens a Workspace there; Compile takes its only sound asset, and
 * Decode splits the result into one sample array per channel. Each call of Open overwrites the
 * score before it.
 */
using Kelvarin.Engine;
using NVorbis;

namespace Kelvarin.Content.Tests;

public sealed class SoundTests : IDisposable
{
    const string Instruments = """
        harp struck level -6 decay 3 harmonics 8 spread 0.01
        pad  held   level -12 attack 0.5 release 1 harmonics 5
        """;

    readonly string _folder = Directory.CreateTempSubdirectory("sound").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void A_track_loops_without_a_seam_and_always_comes_out_alike()
    {
        const string score = """
            music waves
            tempo 120 beats 3 room 0.5
            chords Dmaj9 | A7/C#
            harp   d5 (e5 f#5) _ | 1 2 3
            pad    * _ _ | * _ _
            """;
        // Both calls build from a new workspace, so equal bytes mean that the synthesis, spread
        // and room included, depends only on the sources.
        byte[] ogg = Compile(score), again = Compile(score);
        Assert.Equal(ogg, again);

        float[][] sides = Decode(ogg);
        // Three beats at tempo 120 last 1.5 seconds and the score has two bars, so each side holds
        // exactly 3 seconds. Room and release must not make the loop longer.
        Assert.Equal(3 * SoundMixer.Frequency, sides[0].Length);
        Assert.InRange(sides.Max(side => side.Max(Math.Abs)), 0.2, 0.71);
        foreach (float[] side in sides)
        {
            double largest = side.Skip(1).Zip(side, (next, sample) => Math.Abs(next - sample)).Max();
            // From the last sample back to the first, the wave may jump no farther than it does
            // between neighbours elsewhere; a larger step would click at the seam.
            Assert.True(Math.Abs(side[0] - side[^1]) <= largest);
            // An average away from 0 would be a constant offset in the wave.
            Assert.True(Math.Abs(side.Average()) < 0.001);
        }
    }

    [Theory]
    [InlineData("music")]
    [InlineData("sound")]
    public void Level_adjusts_loops_and_effects(string kind)
    {
        // 6 dB is a factor of 10^(6/20), about 1.995. The ratio would be near 1 if peaks were
        // evened out after the level is applied.
        Assert.InRange(Peak("level 0") / Peak("level -6"), 1.9, 2.1);

        float Peak(string level) => Decode(Compile($"{kind} a\nbar 1 {level}\npad c4 _")).Max(side => side.Max(Math.Abs));
    }

    [Theory]
    [InlineData("sound a\nhrap c4", "2: there is no instrument \"hrap\". Did you mean \"harp\"?")]
    [InlineData("sound a\nharp c4 h4", "2: \"h\" is not a note: write it like c4, f#3 or bb5")]
    [InlineData("sound a\nharp c4 (d4", "2: a bracket isn't closed")]
    [InlineData("sound a\nharp 1 2", "2: numbers and * need a line of chords in this part")]
    [InlineData("sound a\nchords Hm7\nharp 1", "2: \"H\" is not a note: write it like c4, f#3 or bb5")]
    [InlineData("music a\nplay A B\n[A]\nharp c4", "2: there is no part [B]. Did you mean \"A\"?")]
    [InlineData("music a\ntempo 0\nharp c4", "2: a bar needs a length: tempo, beats and bar must be above 0")]
    [InlineData("harp c4", "1: begin with \"music NAME\" or \"sound NAME\"")]
    public void A_mistake_is_told_with_its_line(string score, string expected)
    {
        // Some mistakes are recorded when the workspace opens, others are thrown by Compile.
        // Compile is tried only if nothing was recorded.
        var workspace = Open(score);
        var problem = workspace.Problems.IsEmpty
            ? Assert.Throws<ContentException>(() => workspace.Assets.All.Single(IsSound).Compile()).Problem
            : workspace.Problems.All.Single();
        Assert.Equal("sound/a.score:" + expected, problem.ToString());
    }

    /// <summary>
    /// Single demands exactly one sound, so a score that yields none or several fails here.
    /// </summary>
    byte[] Compile(string score) => Open(score).Assets.All.Single(IsSound).Compile();

    /// <summary>The basic meshes exist without any source.</summary>
    static bool IsSound(Asset asset) => asset.Key.StartsWith("aud.", StringComparison.Ordinal);

    Workspace Open(string score)
    {
        Directory.CreateDirectory(Path.Combine(_folder, "sound"));
        File.WriteAllText(Path.Combine(_folder, "sound/instruments.txt"), Instruments);
        File.WriteAllText(Path.Combine(_folder, "sound/a.score"), score);
        return new(new ContentFolder(_folder));
    }

    static float[][] Decode(byte[] ogg)
    {
        using var reader = new VorbisReader(new MemoryStream(ogg));
        float[] samples = new float[reader.TotalSamples * reader.Channels];
        // ReadSamples may deliver less than asked for, so reading goes on until the buffer is full
        // or nothing more comes. read starts at 1 only to let the loop begin.
        for (int at = 0, read = 1; read > 0 && at < samples.Length; at += read) read = reader.ReadSamples(samples, at, samples.Length - at);
        // Samples of the channels alternate: with two channels, 0, 2, 4 go to the first side and
        // 1, 3, 5 to the second.
        return [.. Enumerable.Range(0, reader.Channels).Select(side => samples.Where((_, i) => i % reader.Channels == side).ToArray())];
    }
}
