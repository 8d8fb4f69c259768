using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The shop's window, which holds more pages than any other.</summary>
static class ShopWindow
{
    const double MaxOpening = 0.2;

    [Benchmark("shop")]
    static Figure Measured()
    {
        double seconds = AppWindows.MedianOf(AppType.Buy);
        return new(seconds <= MaxOpening, $"{seconds * 1000:0} ms", null, "the first window within 200 ms");
    }
}
