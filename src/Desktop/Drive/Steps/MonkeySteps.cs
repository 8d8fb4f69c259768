/*
 * Starts random play with a seed that can be repeated, and prints the memory in use. Environment
 * variables can override what the script asks for, so one script serves both short runs and long
 * soaks.
 */
using System.Collections;
using System.Globalization;

namespace Kelvarin.Desktop.Drive;

/// <summary>Random play, and the memory that it leaves behind.</summary>
sealed class MonkeySteps(Driver driver)
{
    const double SoakMinutes = 60;

    static readonly bool _isSoak = Environment.GetEnvironmentVariable("KELVARIN_SOAK") == "1";

    [Step("monkey PLAYER MINUTES", "plays at random as this player and as new ones, while the services fail")]
    public IEnumerable Play(string player, double minutes)
    {
        // KELVARIN_SEED wins over all else; then a soak takes the tick count, and other runs take
        // the script's seed or 1.
        int seed = _isSoak ? Environment.TickCount : driver.State.Seed ?? 1;
        if (int.TryParse(Environment.GetEnvironmentVariable("KELVARIN_SEED"), CultureInfo.InvariantCulture, out int given)) seed = given;
        Console.Error.WriteLine($"seed {seed} (repeat with KELVARIN_SEED={seed})");
        using var monkey = new Monkey(driver, seed, player);
        // A soak ignores the script's MINUTES and plays for 60. The monkey is disposed when this
        // iterator ends.
        yield return monkey.Play(_isSoak ? SoakMinutes : minutes);
    }

    [Step("memory", "prints how much memory the game uses after a collection")]
    public void PrintMemory() => Console.WriteLine(MemoryUse.Measure(driver));
}
