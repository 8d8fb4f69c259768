using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>The dotted way to the monster that the player travels to, with the dragon that flies along it and lands at the end.</summary>
public sealed partial class TripLine : Graphic
{
    const float DotGap = 28, Bend = 0.22f;

    /// <summary>Where the dragon lands, beside the monster.</summary>
    const float LandingGap = 96;

    /// <summary>Beyond this, a long way has wider gaps.</summary>
    const int MaxDots = 160;

    [Stored] Sprite _dot;
    [Stored] Image _flying, _landed;

    Vector2 _from, _middle, _to;

    /// <summary>Seconds.</summary>
    float _length, _left;

    internal void SetTraveller(SetTraveller traveller)
    {
        var root = AssetManager.GetRootWindow(Transform);
        (_length, _left) = (traveller.Seconds, traveller.Left);
        _flying.Sprite = traveller.Flying.LoadSprite(root);
        _landed.Sprite = traveller.Landed.LoadSprite(root);
    }

    /// <param name="size">That of the figures on the map.</param>
    internal void Place(Vector2 from, Vector2 to, float size, float seconds)
    {
        var way = to - from;
        (_from, _middle, _to) = (from, (from + to) / 2 + new Vector2(way.Y, -way.X) * Bend, to);
        _left = Math.Max(_left - seconds, 0);
        bool hasLanded = _left == 0;
        (_flying.Object.IsActive, _landed.Object.IsActive) = (!hasLanded, hasLanded);

        float flown = hasLanded ? 1 : 1 - _left / _length;
        int side = way.X < 0 ? -1 : 1;
        var dragon = (hasLanded ? _landed : _flying).RectTransform;
        dragon.AnchoredPosition = At(flown) - new Vector2(side * LandingGap * size * flown, 0);
        // It is drawn flying to the upper right.
        dragon.LocalScale = new(side * size, size, 1);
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
