namespace Kelvarin.Rules;

/// <summary>
/// Arithmetic for everything that a player has a count of. Client and server both use it, so they agree at the limits too.
/// </summary>
public static class Balance
{
    /// <summary>The sum, clamped to the range from 0 to <see cref="int.MaxValue"/>.</summary>
    public static int Add(int balance, int amount) => (int)Math.Clamp((long)balance + amount, 0, int.MaxValue);

    /// <summary>A balance that has not been loaded yet stays null.</summary>
    public static int? Add(int? balance, int amount) => balance is { } known ? Add(known, amount) : null;
}
