namespace Kelvarin.Game;

/// <summary>Darkens the map towards the edges of the view.</summary>
static class MapShade
{
    /// <summary>The share of darkness in the corners.</summary>
    const float Strength = 0.5f;

    static readonly Color _night = Color.Parse("#070A1C");

    /// <summary>
    /// Tints the corners of quads, which costs nothing a pixel, unlike a picture over all of them. The shade grows with the square of the
    /// distance: then a quad that moves has the same error between its corners everywhere, and doesn't flicker.
    /// </summary>
    public static void Apply(Span<Vertex> vertices, Rect view)
    {
        foreach (ref var vertex in vertices)
        {
            var way = (new Vector2(vertex.Position.X, vertex.Position.Y) - view.Center) / (view.Size / 2);
            float share = Math.Min(way.LengthSquared() / 2 * Strength, 1);
            vertex.Color = (Color.FromRgba(vertex.Color) * Color.Lerp(Color.White, _night, share)).Rgba;
        }
    }
}
