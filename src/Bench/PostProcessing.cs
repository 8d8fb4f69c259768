/*
 * Measures how much time each of five post-processing effects adds to a drawn frame, and what all
 * five together allocate. DrawEach runs in a process of its own, times the scene without effects
 * and then with each one, and reports the bytes first and the costs after them. Measured matches
 * those costs to names by their place in Effects, so both processes rely on its order.
 */
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Bench;

/// <summary>What each effect that stays on under software drawing adds to a frame of 540 × 960.</summary>
static class PostProcessing
{
    const double Budget = 1 / 60.0 / 3;

    static PostProcessEffect[] Effects =>
    [
        new Vignette { Intensity = 0.5f },
        new ColorGrading { Saturation = -0.5f },
        new AutoExposure { MaxExposure = 1 },
        new Bloom { Intensity = 1 },
        new Blur { Amount = 1 },
    ];

    [Benchmark("post")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("post effects");
        var (bytes, costs) = (run[0], run[1..]);
        string each = string.Join(", ", Effects.Select((effect, i) => $"{effect.GetType().Name} {costs[i] * 1000:0.0} ms"));
        return new(costs.Max() < Budget && bytes == 0, $"{each}, {bytes:0} bytes a frame", null, "each under a third of a frame, 0 bytes");
    }

    [Run("post effects")]
    static void DrawEach()
    {
        using var window = new GameWindow(540, 960);
        using var world = new World(new ManualTime());
        var camera = new SceneObject("camera");
        camera.Add<Camera>();
        camera.Add<PostProcessLayer>();
        var profile = camera.Add<PostProcessVolume>().Profile = new();
        // Kept in a variable because turning world.Draw into a delegate in each Step would
        // allocate.
        Action<DrawQueue> frame = world.Draw;

        void Step() => window.Step(frame);

        double Seconds(params PostProcessEffect[] effects)
        {
            profile.Settings = [.. effects];
            // The first frames compile the shaders.
            for (int i = 0; i < 20; i++) Step();
            return Measure.Median(100, Step);
        }

        double plain = Seconds();
        // A difference of two medians, so noise can make the cost of a cheap effect slightly
        // negative.
        double[] costs = [.. Effects.Select(effect => Seconds(effect) - plain)];
        // Called only to switch all five effects on and warm them up for the allocation count
        // below.
        Seconds(Effects);
        Measure.Report([Measure.Allocated(100, Step), .. costs]);
    }
}
