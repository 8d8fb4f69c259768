using System.Text.Json;
using Microsoft.Data.Sqlite;
using Script.AOT.Jsons;
using SkiaSharp;
using Svg.Skia;

namespace Kelvarin.Content;

/// <summary>Does the one-time initialization that a build needs later on idle cores, while the sources are still being read.</summary>
static class WarmUp
{
    /// <param name="content">The source folder.</param>
    /// <param name="lastBuild">When the last build ended, in UTC. Only what the files saved since then will need is prepared.</param>
    public static void Start(string content, DateTime lastBuild)
    {
        // Otherwise the parallel reading of the sources would queue behind these tasks.
        ThreadPool.SetMinThreads(Environment.ProcessorCount * 3, 1);
        Task.Run(LoadSqlite);
        Task.Run(PrepareJson);
        Task.Run(() =>
        {
            if (HasChanged("templates") || HasChanged("parts") || HasChanged("scenes")) Engine.Font.Preload();
            if (HasChanged("art")) DrawSomething();
        });

        bool HasChanged(string folder) => new DirectoryInfo(Path.Combine(content, folder)) is { Exists: true } directory
            && directory.EnumerateFiles("*", SearchOption.AllDirectories).Any(file => file.LastWriteTimeUtc > lastBuild);
    }

    static void DrawSomething()
    {
        using var svg = new SKSvg();
        using var bitmap = new SKBitmap(8, 8);
        using var canvas = new SKCanvas(bitmap);
        canvas.DrawPicture(svg.FromSvg("""
            <svg xmlns="http://www.w3.org/2000/svg" width="8" height="8" viewBox="0 0 8 8">
              <linearGradient id="a" x1="0"><stop offset="0" stop-color="#102030" stop-opacity="1"/></linearGradient>
              <g transform="scale(1)"><path d="M0 0 C1 2 3 4 8 8Z" fill="url(#a)" stroke="#405060"/><circle r="2"/><rect width="2"/></g>
            </svg>
            """));
        bitmap.Encode(SKEncodedImageFormat.Png, 100).Dispose();
    }

    static void PrepareJson()
    {
        JsonSerializer.Deserialize("""{"Assets": {"key": "hash"}}""", BuildStateJson.Default.BuildState);
        JsonSerializer.Serialize(new UpdateInfo { Items = [new()] });
    }

    static void LoadSqlite()
    {
        using var connection = new SqliteConnection("Data Source=:memory:");
        connection.Open();
    }
}
