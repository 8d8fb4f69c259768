namespace Kelvarin.Game;

/// <summary>Cached texts of the numbers that change with every shot.</summary>
static class NumberText
{
    static readonly string[] _texts = [.. Enumerable.Range(0, 1000).Select(number => $"{number}")];

    public static string Of(int number) => (uint)number < _texts.Length ? _texts[number] : $"{number}";
}
