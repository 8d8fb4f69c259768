using System.Diagnostics;
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>
/// "art [PART OF A FILE OR NAME] [SHEET.png] [--each FOLDER] [--on COLOUR]" draws all pictures that fit on one sheet and writes "art/index.md".
/// </summary>
static class ContactSheet
{
    const int Width = 2000, Gap = 28, Label = 30;
    const string Index = "art/index.md";

    public static int Run(ContentFolder content, string[] args)
    {
        var clock = Stopwatch.StartNew();
        var workspace = new Workspace(content);
        var book = new ArtBook(workspace);
        WriteIndex(content, book);

        string Option(string name, string usual) => Array.IndexOf(args, name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : usual;
        string wanted = args.FirstOrDefault(arg => !arg.EndsWith(".png", StringComparison.Ordinal)) ?? "", file = args.FirstOrDefault(arg => arg.EndsWith(".png", StringComparison.Ordinal)) ?? "art.png";
        string[] words = wanted.Split(',');
        var pictures = book.Pictures.Where(p => words.Any(word => p.Name.StartsWith(word, StringComparison.Ordinal) || p.Place.File.Contains(word, StringComparison.Ordinal))).ToArray();
        var drawn = new SKBitmap?[pictures.Length];
        Parallel.For(0, pictures.Length, i =>
        {
            try
            {
                drawn[i] = PictureRenderer.Draw(pictures[i]);
            }
            catch (ContentException e)
            {
                workspace.Problems.Add(e.Problem.Place, e.Problem.Message);
            }
        });
        if (Option("--each", "") is { Length: > 0 } folder)
        {
            Directory.CreateDirectory(folder);
            Parallel.For(0, pictures.Length, i =>
            {
                if (drawn[i] is { } bitmap) Save(bitmap, Path.Combine(folder, pictures[i].Name + ".png"));
            });
        }
        DrawSheet(pictures, drawn, file, workspace.Palette.Read(Option("--on", "Night"), default), float.Parse(Option("--zoom", "1"), CultureInfo.InvariantCulture));
        foreach (var problem in workspace.Problems.All) Console.WriteLine(problem);
        Console.WriteLine($"{pictures.Length} pictures in {file}, {clock.Elapsed.TotalSeconds:0.0} s");
        return workspace.Problems.IsEmpty ? 0 : 1;
    }

    static void DrawSheet(Picture[] pictures, SKBitmap?[] drawn, string file, Data.Color ground, float zoom)
    {
        var places = new SKRect[pictures.Length];
        float x = Gap, y = Gap, row = 0;
        for (int i = 0; i < pictures.Length; i++)
        {
            float scale = zoom * Math.Min(1, 600 / Math.Max(pictures[i].Size.X, pictures[i].Size.Y)), width = pictures[i].Size.X * scale, height = pictures[i].Size.Y * scale;
            float room = Math.Max(width, 150);
            if (x + room + Gap > Width) (x, y, row) = (Gap, y + row + Label + Gap, 0);
            places[i] = SKRect.Create(x, y, width, height);
            (x, row) = (x + room + Gap, Math.Max(row, height));
        }
        using var sheet = new SKBitmap(Width, (int)(y + row + Label + Gap));
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(new SKColor((byte)(ground.R * 255), (byte)(ground.G * 255), (byte)(ground.B * 255)));
        using var font = new SKFont(SKTypeface.Default, 15);
        using var ink = new SKPaint { Color = ground.R + ground.G + ground.B > 1.5f ? SKColors.Black : new SKColor(0xA3, 0xAD, 0xD8), IsAntialias = true };
        for (int i = 0; i < pictures.Length; i++)
        {
            if (drawn[i] is not { } bitmap) continue;
            float margin = pictures[i].Margin * places[i].Width / pictures[i].Size.X;
            var all = places[i];
            all.Inflate(margin, margin);
            using var image = SKImage.FromBitmap(bitmap);
            canvas.DrawImage(image, all, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            canvas.DrawText(pictures[i].Name, places[i].Left, places[i].Bottom + 22, SKTextAlign.Left, font, ink);
            bitmap.Dispose();
        }
        Save(sheet, file);
    }

    static void Save(SKBitmap bitmap, string file)
    {
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
    }

    /// <summary>What there is to show, for whoever writes templates and tables.</summary>
    static void WriteIndex(ContentFolder content, ArtBook book)
    {
        var text = new StringBuilder("# Pictures\n\nWritten by `art` of the content compiler; see `docs/art.md`. Sizes in logical units; those with a border are made to be stretched.\n");
        foreach (var file in book.Pictures.GroupBy(picture => picture.Place.File))
        {
            text.Append(CultureInfo.InvariantCulture, $"\n**{file.Key["art/".Length..]}**\n\n");
            foreach (var size in file.GroupBy(p => (p.Size, p.Border)))
            {
                var (area, border) = size.Key;
                text.Append(CultureInfo.InvariantCulture, $"- {area.X} × {area.Y}{(border == default ? "" : $", border {border.Left} {border.Top} {border.Right} {border.Bottom}")}: ");
                text.AppendJoin(", ", size.Select(p => $"`{p.Name}`")).Append('\n');
            }
        }
        File.WriteAllText(content.FullPath(Index), text.ToString());
    }
}
