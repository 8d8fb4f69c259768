using System.Diagnostics;

namespace Kelvarin.Bench;

/// <summary>How long an author waits for the preview after changing a model.</summary>
static class Models
{
    const double ReloadBudget = 2;

    [Benchmark("models")]
    static Figure Measured()
    {
        double reload = Reload();
        return new(reload <= ReloadBudget, $"{reload:0.00} s until the preview shows a changed dragon", null, "2 seconds");
    }

    /// <summary>The median time from saving a copy of the sources until a running preview reports that it has reloaded.</summary>
    static double Reload()
    {
        string folder = ContentBuild.CopySources();
        var start = new ProcessStartInfo(ContentBuild.Compiler, "preview DragonFireGrown")
        {
            WorkingDirectory = folder,
            RedirectStandardOutput = true,
        };
        using var preview = Process.Start(start)!;
        try
        {
            WaitForReload(preview);
            string file = Path.Combine(folder, "content/models/dragons.xml");
            string source = File.ReadAllText(file);
            return Enumerable.Range(0, 3).Select(_ => TimeChange(preview, file, source)).Order().ElementAt(1);
        }
        finally
        {
            preview.Kill();
            preview.WaitForExit();
            Directory.Delete(folder, recursive: true);
        }
    }

    static double TimeChange(Process preview, string file, string source)
    {
        // A snout and an eye colour that no earlier run has built, since meshes and paint are cached.
        string changed = source
            .Replace("snout=\"28\"", FormattableString.Invariant($"snout=\"{28 + Random.Shared.NextDouble():0.00000}\""))
            .Replace("iris=\"#FFB03B\"", $"iris=\"#{Random.Shared.Next(1 << 24):X6}\"");
        if (changed == source) throw new InvalidOperationException("the dragon's source has nothing that this benchmark can change");
        // Renamed into place from outside the watched folder, so that the preview sees one change.
        string saved = Path.Combine(preview.StartInfo.WorkingDirectory, "saved.xml");
        File.WriteAllText(saved, changed);
        var clock = Stopwatch.StartNew();
        File.Move(saved, file, overwrite: true);
        WaitForReload(preview);
        return clock.Elapsed.TotalSeconds;
    }

    static void WaitForReload(Process preview)
    {
        if (preview.StandardOutput.ReadLineAsync().WaitAsync(TimeSpan.FromMinutes(1)).Result is null)
            throw new InvalidOperationException("the preview has ended");
    }
}
