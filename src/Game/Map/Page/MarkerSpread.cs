namespace Kelvarin.Game;

/// <summary>Keeps the figures on the map apart, which lie on each other when it is zoomed out.</summary>
public static class MarkerSpread
{
    const int Rounds = 30;

    /// <summary>Pins are taller than wide, so those above each other need more room.</summary>
    const float Flatness = 0.85f;

    /// <summary>Moves places apart until they have this distance from each other. The first one, the player's, stays.</summary>
    public static void MoveApart(Span<Vector2> places, float distance)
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
                    float length = way.Length();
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
