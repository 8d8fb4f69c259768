using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>
/// A place on the Mercator map of the whole world, which is 1 wide: x to the east, y to the south. Beyond the date line x continues, and
/// the poles are cut off.
/// </summary>
readonly record struct WorldPoint(double X, double Y)
{
    const double MaxLatitude = 85.05;

    public static WorldPoint Of(LngLat place)
    {
        double latitude = Math.Clamp(place.y, -MaxLatitude, MaxLatitude) * Math.PI / 180;
        return new(place.x / 360 + 0.5, 0.5 - Math.Asinh(Math.Tan(latitude)) / Math.Tau);
    }

    /// <summary>The way to another place, across the date line if that is shorter.</summary>
    public WorldPoint To(WorldPoint other)
    {
        double x = other.X - X;
        return new(x - Math.Round(x), other.Y - Y);
    }

    public WorldPoint Plus(WorldPoint way, double share = 1) => new(X + way.X * share, Y + way.Y * share);
}

/// <summary>Which part of the world the map page shows. Points of the view are in logical units from its middle, y up.</summary>
sealed class MapCamera
{
    /// <summary>Logical units for a metre at <see cref="StandardZoom"/>.</summary>
    const double Magnification = 2.9;
    const int StandardZoom = 16;

    /// <summary>Shares of the remaining way that a change covers in a second, as an exponent.</summary>
    const double Haste = 11;

    double _zoom = StandardZoom, _wantedZoom = StandardZoom;
    WorldPoint? _wantedCenter;

    public MapCamera() => SetLatitude(0);

    public WorldPoint Center { get; private set; }

    /// <summary>
    /// The length of a metre in the world around the player. The map has this scale everywhere, so that it looks the same near a pole.
    /// </summary>
    public double Metre { get; private set; }

    /// <summary>Logical units for the width of the world.</summary>
    public double Scale { get; private set; }

    /// <summary>1 at the standard zoom, 2 one level closer.</summary>
    public double Enlargement => Math.Pow(2, _zoom - StandardZoom);

    public void SetLatitude(double latitude)
    {
        double parallel = Math.Cos(Math.Clamp(Math.Abs(latitude), 0, 85) * Math.PI / 180);
        Metre = 1 / (Math.Tau * MapDistance.EarthRadious * parallel);
        UpdateScale();
    }

    void UpdateScale() => Scale = Magnification * Enlargement / Metre;

    public void JumpTo(WorldPoint center, int zoom)
    {
        (Center, _wantedCenter) = (center, null);
        _zoom = _wantedZoom = zoom;
        UpdateScale();
    }

    public void GlideTo(WorldPoint center) => _wantedCenter = center;

    public void ZoomTo(int zoom) => _wantedZoom = zoom;

    /// <summary>Moves the map under the pointer: right and down are positive.</summary>
    public void Drag(float right, float down)
    {
        _wantedCenter = null;
        double y = Math.Clamp(Center.Y - down / Scale, 0, 1);
        Center = new(Center.X - right / Scale, y);
    }

    public void Advance(float seconds)
    {
        double share = 1 - Math.Exp(-Haste * seconds);
        if (_zoom != _wantedZoom)
        {
            double rest = _wantedZoom - _zoom;
            _zoom = Math.Abs(rest) < 0.002 ? _wantedZoom : _zoom + rest * share;
            UpdateScale();
        }
        if (_wantedCenter is not { } wanted) return;
        var way = Center.To(wanted);
        bool isThere = Math.Abs(way.X) * Scale < 0.3 && Math.Abs(way.Y) * Scale < 0.3;
        Center = Center.Plus(way, isThere ? 1 : share);
        if (isThere) _wantedCenter = null;
    }

    public Vector2 ToView(WorldPoint place)
    {
        var way = Center.To(place);
        return new((float)(way.X * Scale), (float)(-way.Y * Scale));
    }
}
