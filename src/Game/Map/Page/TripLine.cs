namespace Kelvarin.Game;

/// <summary>The dotted way to the monster that the player travels to, with a dragon that flies ahead along it.</summary>
public sealed partial class TripLine : Graphic
{
    const float DotGap = 28, Bend = 0.22f;

    /// <summary>Seconds of one flight, of which the dragon fades in and out for a share.</summary>
    const float FlightTime = 5, FadeShare = 0.12f;

    /// <summary>Beyond this, a long way has wider gaps.</summary>
    const int MaxDots = 160;

    [Stored] Sprite _dot;
    [Stored] Image _dragon;

    Vector2 _from, _middle, _to;
    float _flown;

    internal void Place(Vector2 from, Vector2 to, float seconds)
    {
        var way = to - from;
        (_from, _middle, _to) = (from, (from + to) / 2 + new Vector2(way.Y, -way.X) * Bend, to);
        _flown = (_flown + seconds / FlightTime) % 1;

        var dragon = _dragon.RectTransform;
        dragon.AnchoredPosition = At(_flown);
        // It is drawn flying to the upper right.
        dragon.LocalScale = new(way.X < 0 ? -1 : 1, 1, 1);
        float fade = Math.Min(_flown, 1 - _flown) / FadeShare;
        _dragon.Color = Color.White.WithAlpha(Math.Clamp(fade, 0, 1));
    }

    Vector2 At(float share)
    {
        float rest = 1 - share;
        return _from * (rest * rest) + _middle * (2 * rest * share) + _to * (share * share);
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        float length = (_to - _from).Length();
        int dots = Math.Min((int)(length / DotGap), MaxDots);
        var size = _dot.Size;
        var visible = RectTransform.Rect;
        for (int i = 1; i < dots; i++)
        {
            var at = At((float)i / dots);
            if (!visible.Contains(at)) continue;
            queue.Simple(_dot, new(at.X - size.X / 2, at.Y - size.Y / 2, size.X, size.Y), color.Rgba, world);
        }
    }
}
