using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.AssetManagers;
using SkiaSharp;

namespace Kelvarin.Bench;

/// <summary>A popup as a screen has many of them.</summary>
sealed partial class BenchPopup : AssetRootWidget;

/// <summary>Changing to a large scene, and showing a template again.</summary>
static class Scenes
{
    const int Rows = 375, Pictures = 60;
    const double Frame = 1 / 60.0, LongestFrame = 0.040;

    const string Signs = "夜航纸灯霓虹星河远山旧信晚风长街细雨清晨薄雾归人渡口潮声落叶微光故事明天朋友礼物开始继续返回设置消息钱包照片音乐天气地图商店背包任务奖励等级经验";

    [Benchmark("scene")]
    static Figure Switch()
    {
        // In a process of its own, because the first scene of a game meets code that never ran. The best of several: a single moment in
        // which something else runs on this machine would count as ours.
        double[] best = Enumerable.Range(0, 5).Select(_ => Measure.InNewProcess("scene")).MinBy(run => run.Take(2).Max())!;
        var (first, later, shown, again) = (best[0], best[1], best[2], best[3]);
        return new(Math.Max(first, later) < LongestFrame * 1000,
            $"longest frame {first:0} ms in the game's first change to a scene with {Rows * 8 + 2} components, {later:0} ms in later ones; "
                + $"a template shows in {shown:0.0} ms, again in {again:0.00} ms without being read",
            null, "no frame over 40 ms, and a template that is read once");
    }

    [Run("scene")]
    static void Run()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin-bench").FullName;
        Log.MessageLogged += entry => Console.Error.WriteLine(entry.Message);
        Font.Preload();
        using (var world = new World())
        {
            Logic.Initialize();
            AssetManager.InitDatabase();
            Store();
            var queue = new DrawQueue();
            // What the player sees while the first scene comes.
            var waiting = Tree(1);
            world.NextFrame();
            world.Draw(queue);
            waiting.Destroy();
            double first = LongestOf(world, queue, "first"), later = 0;
            for (int i = 0; i < 6; i++) later = Math.Max(later, LongestOf(world, queue, i % 2 == 0 ? "second" : "first"));
            var (shown, again) = Show();
            Measure.Report(first * 1000, later * 1000, shown, again);
        }
        Directory.Delete(DataFolder.Root, recursive: true);
    }

    /// <summary>Seconds of the longest frame until the scene stands and has been drawn.</summary>
    static double LongestOf(World world, DrawQueue queue, string scene)
    {
        double longest = 0;
        scene.LoadScene();
        for (int rest = 10; rest > 0;)
        {
            long start = Stopwatch.GetTimestamp();
            world.NextFrame();
            queue.Reset();
            world.Draw(queue);
            double passed = Stopwatch.GetElapsedTime(start).TotalSeconds;
            longest = Math.Max(longest, passed);
            if (passed < Frame) Thread.Sleep((int)((Frame - passed) * 1000));
            if (ObjectMapEncoder.LoadProcess == 1) rest--;
        }
        return longest;
    }

    /// <summary>Milliseconds of the first time and of a later one, for which the stored bytes are worthless.</summary>
    static (double First, double Again) Show()
    {
        long start = Stopwatch.GetTimestamp();
        var popup = Helper.getAssetRoot<BenchPopup>();
        double first = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        AssetManager.UpdateResource("pfb.benchpopup", [], 1);
        double again = Measure.Median(50, () => Helper.getAssetRoot<BenchPopup>().Object.Destroy()) * 1000;
        popup.Object.Destroy();
        return (first, again);
    }

    static void Store()
    {
        for (int i = 0; i < Pictures; i++)
        {
            // Two fill the screen, the others are icons.
            var size = i < 2 ? new SKSizeI(1080, 1920) : new SKSizeI(192, 192);
            AssetManager.UpdateResource($"spr.{i}", Serializer.Write(new SpriteData { Texture2D = new() { Content = Draw(size, i) } }), 1);
        }
        foreach (string scene in (string[])["first", "second"]) Store("skn." + scene, Tree(Rows), new SceneData());
        var popup = Tree(20);
        popup.Add<BenchPopup>();
        Store("pfb.benchpopup", popup, null);
    }

    static void Store(string key, SceneObject root, SceneData? scene)
    {
        AssetManager.UpdateResource(key, ObjectMapWriter.Write([root], target => target is Sprite sprite ? sprite.Name : "fnt.", scene), 1);
        root.Destroy();
    }

    static byte[] Draw(SKSizeI size, int seed)
    {
        using var bitmap = new SKBitmap(size.Width, size.Height);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        var dice = new Random(seed);
        for (int i = 0; i < 40; i++)
        {
            paint.Color = new SKColor((uint)dice.Next() | 0xff000000);
            canvas.DrawCircle(dice.Next(size.Width), dice.Next(size.Height), dice.Next(size.Width / 3), paint);
        }
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    /// <summary>Rows of an icon, a text and a button: eight components.</summary>
    static SceneObject Tree(int rows)
    {
        var any = new Texture("any", 1, 1);
        var root = new SceneObject("canvas", active: false);
        root.Add<Canvas>();
        for (int i = 0; i < rows; i++)
        {
            var row = new SceneObject($"row {i}", root);
            var face = row.Add<Image>();
            row.Add<Button>().TargetGraphic = face;
            face.Sprite = new Sprite($"spr.{i % Pictures}", any, new(0, 0, 1, 1));
            var icon = new SceneObject("icon", row).Add<Image>();
            icon.Sprite = new Sprite($"spr.{i * 7 % Pictures}", any, new(0, 0, 1, 1));
            var text = new SceneObject("text", row).Add<Label>();
            text.Text = $"{Signs[(i * 3 % 60)..(i * 3 % 60 + 6)]} {i}";
            text.Object.Add<Shadow>();
            row.Rect!.AnchoredPosition = new(i % 20 * 50 - 500, i / 20 * 100 - 900);
        }
        root.IsActive = true;
        return root;
    }
}
