/*
 * Renders the chosen sounds in parallel, writes each as an Ogg file, and prints its length,
 * loudness, peak and size. The work on a sound runs inside Problems.Try, and whatever problems the
 * workspace holds at the end are listed and make the exit code 1.
 */
using System.Diagnostics;

namespace Kelvarin.Content;

/// <summary>"sound [PART OF A NAME,...] [FOLDER]" renders scores to audio files and prints their measurements.</summary>
static class SoundExport
{
    public static int Run(ContentFolder content, string[] args)
    {
        string[] wanted = args.Length > 0 ? args[0].Split(',') : [""];
        string folder = args.Length > 1 ? args[1] : "artifacts/sound";
        Directory.CreateDirectory(folder);
        var workspace = new Workspace(content);
        var sounds = workspace.Assets.All.OfType<IPlayable>()
            .Where(sound => wanted.Any(name => sound.Name.Contains(name, StringComparison.Ordinal)))
            .OrderBy(sound => sound.Name, StringComparer.Ordinal);
        long all = 0;
        // Sounds finish in varying order, so the printed lines need not follow the names, and the
        // shared byte count needs Interlocked.
        Parallel.ForEach(sounds, sound =>
        {
            workspace.Problems.Try(() =>
            {
                var clock = Stopwatch.StartNew();
                float[][] sides = sound.Play();
                byte[] ogg = sound.Write(sides);
                File.WriteAllBytes(Path.Combine(folder, sound.Name + ".ogg"), ogg);
                Interlocked.Add(ref all, ogg.Length);
                // A largest sample of 1 gives 0 dB, and 0.5 about -6 dB.
                double peak = 20 * Math.Log10(sides.Max(side => side.Max(Math.Abs)));
                Console.WriteLine($"{sound.Name,-26}{sides[0].Length / (double)ScoreRenderer.Rate,7:0.00} s "
                    + $"{Master.Loudness(sides, ofWhole: sound.IsMusic),7:0.0} LUFS {peak,7:0.0} dB {ogg.Length / 1024,6} "
                    + $"KB   made in {clock.Elapsed.TotalSeconds:0.0} s");
            });
        });
        foreach (var problem in workspace.Problems.All) Console.Error.WriteLine(problem);
        Console.WriteLine($"{all / 1024} KB in {folder}");
        return workspace.Problems.IsEmpty ? 0 : 1;
    }
}
