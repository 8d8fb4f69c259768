using System.Diagnostics;
using System.IO.Compression;
using System.Numerics;
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Kelvarin.Server;
using NetMsg.App;
using Script.AssetManagers;

namespace Kelvarin.Bench;

/// <summary>The phone's home page in its window, with real services behind it.</summary>
static class Home
{
    const double Frame = 1 / 60.0, Opening = 0.3;

    [Benchmark("home")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("home");
        var (frame, bytes, opening) = (run[0], run[1], run[2]);
        return new(frame <= Frame && bytes == 0 && opening <= Opening,
            $"{frame * 1000:0.0} ms and {bytes:0} bytes a frame while the pages are swiped, "
                + $"{opening * 1000:0} ms until an app's window is seen for the first time", null,
            "60 frames a second in a window of 540 × 960, nothing allocated, and 300 ms");
    }

    [Run("home")]
    static void Run()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin-bench").FullName;
        Log.MessageLogged += entry => Console.Error.WriteLine(entry.Message);
        string builtIn = Path.Combine(AppContext.BaseDirectory, "../../Desktop/release/BuiltIn");
        ZipFile.ExtractToDirectory(Path.Combine(builtIn, "assets"), Path.Combine(DataFolder.Root, "Assets"));
        var services = Task.Run(() => Services.Start(Tables.All, Path.Combine(DataFolder.Root, "Services"),
            Path.Combine(builtIn, "updates"), TimeProvider.System)).Result;
        LoginConfig.Services = () => services.Address;
        Font.Preload();
        using (var window = new GameWindow(540, 960))
        using (var world = new World())
        {
            void Step() => window.Step(queue =>
            {
                world.NextFrame();
                world.Draw(queue);
            });

            Logic.Initialize();
            AssetManager.InitDatabase();
            var login = new QuickLogin("小灯").Run();
            while (!login.IsCompleted) Step();
            // The icons come over the first frames, the weather a moment later.
            for (int i = 0; i < 200; i++) Step();

            // There and back again, one page in half a second.
            int time = 0;
            void Swipe()
            {
                int at = time++ % 60;
                bool isBack = time / 60 % 2 == 1;
                var place = new Vector2(isBack ? 200 + at * 24 : 880 - at * 24, 900);
                if (at == 0) world.Input.Feed(InputEvent.Press(place));
                else if (at < 26) world.Input.Feed(InputEvent.Move(place));
                else if (at == 26) world.Input.Feed(InputEvent.Release(place));
                Step();
            }
            double frame = Measure.Median(600, Swipe);
            // A press makes one event, which serves until the release; what counts is the way in between.
            world.Input.Feed(InputEvent.Press(new(880, 900)));
            long bytes = Measure.Allocated(600, () =>
            {
                world.Input.Feed(InputEvent.Move(new(540 + 300 * MathF.Sin(time++ * 0.1f), 900)));
                Step();
            });
            world.Input.Feed(InputEvent.Release(new(540, 900)));

            long start = Stopwatch.GetTimestamp();
            WindowManager.Show(AppType.AppStore);
            while (FrameStack.Top is not AppStoreManager) Step();
            Step();
            double opening = Stopwatch.GetElapsedTime(start).TotalSeconds;
            Measure.Report(frame, bytes, opening);
        }
        Task.Run(async () => await services.DisposeAsync()).Wait();
        Directory.Delete(DataFolder.Root, recursive: true);
    }
}
