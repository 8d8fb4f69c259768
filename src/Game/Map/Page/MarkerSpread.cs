namespace Kelvarin.Game;

/// <summary>Keeps the figures on the map apart, which lie on each other when it is zoomed out.</summary>
public static class MarkerSpread
{
    const int Rounds = 30;

    /// <summary>Pins are taller than wide, so those above each other need more room.</summary>
    const float Flatness = 0.85f;

    /// <summary>Moves the monsters' places apart.</summary>
    /// <param name="places">The first one is the player's, and stays.</param>
    /// <param name="fromPlayer">The distance that they should have from the player.</param>
    /// <param name="apart">The distance that they should have from each other.</param>
    public static void MoveApart(Span<Vector2> places, float fromPlayer, float apart)
    {
        bool isCrowded = true;
        for (int round = 0; isCrowded && round < Rounds; round++)
        {
            isCrowded = false;
            for (int i = 1; i < places.Length; i++)
            {
                for (int j = 0; j < i; j++)
                {
                    var way = (places[i] - places[j]) * new Vector2(1, Flatness);
                    float length = way.Length(), distance = j == 0 ? fromPlayer : apart;
                    if (length >= distance) continue;
                    isCrowded = true;
                    var (sin, cos) = MathF.SinCos(i);
                    var direction = length < 0.01f ? new Vector2(cos, sin) : way / length;
                    var push = direction * (distance - length) / new Vector2(1, Flatness);
                    places[i] += j == 0 ? push : push / 2;
                    if (j > 0) places[j] -= push / 2;
                }
            }
        }
    }
}
