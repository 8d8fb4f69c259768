/*
 * Implements the art command, which draws a selection of pictures onto one labelled PNG sheet. Run
 * writes the index of all pictures first, then filters them, lets Location assign each a
 * rectangle, and draws them in parallel onto a shared canvas. The rectangles must be complete
 * before the bitmap is made, since they decide its height. Problems are gathered on the way,
 * printed at the end and reflected in the exit code.
 */
using System.Diagnostics;
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>
/// "art [PART OF A FILE OR NAME] [SHEET.png] [--each FOLDER] [--on COLOUR]" draws all pictures that fit on one sheet and writes
/// "art/index.md".
/// </summary>
static class ContactSheet
{
    const int Width = 2000, Gap = 28, Label = 30;
    const string Index = "art/index.md";

    public static int Run(ContentFolder content, string[] args)
    {
        var clock = Stopwatch.StartNew();
        var workspace = new Workspace(content);
        var book = workspace.Art;
        WriteIndex(content, book);

        // The value is the argument after the name; a name that comes last, with nothing after it,
        // counts as not given.
        string Option(string name, string usual) =>
            Array.IndexOf(args, name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : usual;
        // The first argument that isn't a PNG file is taken as the filter, so the filter has to
        // stand ahead of the options.
        string wanted = args.FirstOrDefault(arg => !arg.EndsWith(".png", StringComparison.Ordinal)) ?? "";
        string file = args.FirstOrDefault(arg => arg.EndsWith(".png", StringComparison.Ordinal)) ?? "art.png";
        // Commas separate alternatives: lamp,door selects pictures that match either word, by the
        // start of their name or anywhere in their file.
        string[] words = wanted.Split(',');
        var pictures = book.Pictures.Where(p => words.Any(word =>
            p.Name.StartsWith(word, StringComparison.Ordinal) || p.File.Contains(word, StringComparison.Ordinal))).ToArray();
        var ground = workspace.Palette.Read(Option("--on", "Night"), default);
        string folder = Option("--each", "");
        if (folder.Length > 0) Directory.CreateDirectory(folder);
        var places = Location(pictures, float.Parse(Option("--zoom", "1"), CultureInfo.InvariantCulture));
        // The sheet ends one label and one gap below the lowest picture. Without pictures the
        // maximum is 0 and the height 58, so there is still a valid bitmap to save.
        using var sheet = new SKBitmap(Width, (int)(places.Select(place => place.Bottom).DefaultIfEmpty().Max() + Label + Gap));
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(new SKColor((byte)(ground.R * 255), (byte)(ground.G * 255), (byte)(ground.B * 255)));
        using var font = new SKFont(SKTypeface.Default, 15);
        using var ink = new SKPaint
        {
            Color = ground.R + ground.G + ground.B > 1.5f ? SKColors.Black : new SKColor(0xA3, 0xAD, 0xD8),
            IsAntialias = true,
        };
        // Drawing and scaling run side by side; only the shared canvas needs the lock. Try catches
        // per picture, so that one failure leaves a blank place and not a missing sheet.
        Parallel.For(0, pictures.Length, i =>
        {
            workspace.Problems.Try(() =>
            {
                using var drawn = PictureRenderer.Draw(pictures[i]);
                if (folder.Length > 0) Save(drawn, Path.Combine(folder, pictures[i].Name + ".png"));
                // This is a hint on the console only: it isn't added to the problems and doesn't
                // change the exit code.
                if (pictures[i].Margin > 0 && IsCutOff(drawn))
                    Console.WriteLine($"{pictures[i].File}: \"{pictures[i].Name}\" is cut off, increase its room attribute");
                // SKRect is a struct, so inflating this copy leaves places[i] as it was for the
                // label. The margin is scaled like the picture: 10 units on a picture 200 wide,
                // shown at 100, become 5.
                var area = places[i];
                float margin = pictures[i].Margin * area.Width / pictures[i].Size.X;
                area.Inflate(margin, margin);
                // A very thin picture would be cut to 0 pixels by the cast, and a bitmap needs at
                // least 1.
                using var small = drawn.Resize(new SKSizeI(Math.Max(1, (int)area.Width), Math.Max(1, (int)area.Height)),
                    new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
                // An SKCanvas must not be used by two threads at once.
                lock (sheet)
                {
                    canvas.DrawBitmap(small, area.Left, area.Top, new SKSamplingOptions());
                    canvas.DrawText(pictures[i].Name, places[i].Left, places[i].Bottom + 22, SKTextAlign.Left, font, ink);
                }
            });
        });
        Save(sheet, file);
        foreach (var problem in workspace.Problems.All) Console.WriteLine(problem);
        Console.WriteLine($"{pictures.Length} pictures in {file}, {clock.Elapsed.TotalSeconds:0.0} s");
        return workspace.Problems.IsEmpty ? 0 : 1;
    }

    /// <summary>Rows of pictures in their real size, as long as they aren't too large for that.</summary>
    static SKRect[] Location(Picture[] pictures, float zoom)
    {
        var places = new SKRect[pictures.Length];
        float x = Gap, y = Gap, row = 0;
        for (int i = 0; i < pictures.Length; i++)
        {
            // The longer side is limited to 600 before zoom: 1200 by 300 becomes 600 by 150, or
            // 1200 by 300 again with a zoom of 2.
            var size = pictures[i].Size * zoom * Math.Min(1, 600 / Math.Max(pictures[i].Size.X, pictures[i].Size.Y));
            // Narrow pictures still take 150, which leaves room for their names.
            float room = Math.Max(size.X, 150);
            // With pictures 600 wide, x runs 28, 656, 1284; the fourth would start at 1912 and
            // opens a new row, below the tallest picture of the last one and its label.
            if (x + room + Gap > Width) (x, y, row) = (Gap, y + row + Label + Gap, 0);
            places[i] = SKRect.Create(x, y, size.X, size.Y);
            (x, row) = (x + room + Gap, Math.Max(row, size.Y));
        }
        return places;
    }

    /// <summary>Whether something plainly visible reaches the edge.</summary>
    static bool IsCutOff(SKBitmap drawn)
    {
        var pixels = drawn.GetPixelSpan();
        int row = drawn.RowBytes, lastRow = (drawn.Height - 1) * row, most = 0;
        // Alpha is the fourth byte of each pixel, hence the start at 3 and the step of 4. Lines
        // are found through RowBytes, as they may be longer than the pixels need.
        for (int x = 3; x < drawn.Width * 4; x += 4) most = Math.Max(most, Math.Max(pixels[x], pixels[lastRow + x]));
        for (int y = 0; y < drawn.Height; y++) most = Math.Max(most, Math.Max(pixels[y * row + 3], pixels[y * row + drawn.Width * 4 - 1]));
        // Alpha runs to 255, so faint traces up to 12 at the edge are let through.
        return most > 12;
    }

    static void Save(SKBitmap bitmap, string file)
    {
        using var pixels = bitmap.PeekPixels();
        using var data = pixels!.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 2));
        File.WriteAllBytes(file, data!.ToArray());
    }

    /// <summary>Names, with "a_1 to a_9" in place of long rows of numbers.</summary>
    static IEnumerable<string> Ranges(string[] names)
    {
        for (int i = 0, last; i < names.Length; i = last + 1)
        {
            last = i;
            // A run goes on while the stem stays the same and the number rises by exactly 1.
            while (last + 1 < names.Length && Split(names[last]) is var (stem, number) && Split(names[last + 1]) == (stem, number + 1))
                last++;
            // Ranges start at three names: lamp_1, lamp_2, lamp_3 become one range, while lamp_1
            // and lamp_2 alone are listed singly, the second in the next round.
            if (last - i < 2) last = i;
            yield return last == i ? $"`{names[i]}`" : $"`{names[i]}` to `{names[last]}`";
        }

        static (string Stem, int Number) Split(string name)
        {
            string stem = name.TrimEnd([.. "0123456789"]);
            // A name without digits gets int.MinValue, which can't be followed by a parsed number,
            // so it never starts a range.
            return (stem, stem.Length < name.Length ? int.Parse(name[stem.Length..], CultureInfo.InvariantCulture) : int.MinValue);
        }
    }

    /// <summary>Writes the index of available pictures, for authors of templates and tables.</summary>
    static void WriteIndex(ContentFolder content, ArtLibrary book)
    {
        var text = new StringBuilder("# Pictures\n\nWritten by `art` of the content compiler; see `docs/art.md`. "
            + "Sizes in logical units; those with a border are nine-sliced.\n");
        foreach (var file in book.Pictures.GroupBy(picture => picture.File))
        {
            text.Append(CultureInfo.InvariantCulture, $"\n**{file.Key["art/".Length..]}**\n\n");
            // Size and border are grouped together, so names share a line only when both agree.
            foreach (var size in file.GroupBy(p => (p.Size, p.Border)))
            {
                var (area, border) = size.Key;
                string borderText = border == default ? "" : $", border {border.Left} {border.Top} {border.Right} {border.Bottom}";
                text.Append(CultureInfo.InvariantCulture, $"- {area.X} × {area.Y}{borderText}: ");
                text.AppendJoin(", ", Ranges([.. size.Select(p => p.Name)])).Append('\n');
            }
        }
        File.WriteAllText(content.FullPath(Index), text.ToString());
    }
}
