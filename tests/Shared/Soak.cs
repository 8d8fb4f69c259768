namespace Kelvarin.Tests;

/// <summary>
/// Long runs that are also ordinary tests: CI plays a short sample with a fixed seed, <c>./soak NAME</c> the whole length.
/// Mark such a test with <c>[Trait("soak", NAME)]</c>.
/// </summary>
static class Soak
{
    public static bool IsLong { get; } = Environment.GetEnvironmentVariable("KELVARIN_SOAK") == "1";

    public static int Count(int sample, int full) => IsLong ? full : sample;

    /// <summary>Fixed in CI so that a failure repeats; another one in each long run, printed for the same reason.</summary>
    public static int Seed { get; } = ChooseSeed();

    static int ChooseSeed()
    {
        if (int.TryParse(Environment.GetEnvironmentVariable("KELVARIN_SEED"), out int given)) return given;
        if (!IsLong) return 20261226;
        int seed = Environment.TickCount;
        Console.WriteLine($"seed {seed} (repeat with KELVARIN_SEED={seed})");
        return seed;
    }
}
