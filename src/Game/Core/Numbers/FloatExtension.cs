namespace Kelvarin.Game;

public static class FloatExtension
{
    /// <summary>A difference of exactly <paramref name="precision"/> still counts as equal.</summary>
    public static bool AlmostEquals(this float f1, float f2, float precision) => Math.Abs(f1 - f2) <= precision;
}
