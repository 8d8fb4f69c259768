using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Distances on the globe.</summary>
public static class MapDistance
{
    /// <summary>The radius at the equator, in metres.</summary>
    public const int EarthRadious = 6378137;

    /// <summary>Metres along the great circle.</summary>
    public static double Between(LngLat a, LngLat b)
    {
        double latitude1 = double.DegreesToRadians(a.y), latitude2 = double.DegreesToRadians(b.y);
        double north = Math.Sin((latitude1 - latitude2) / 2);
        double east = Math.Sin(double.DegreesToRadians((double)a.x - b.x) / 2);
        double square = north * north + Math.Cos(latitude1) * Math.Cos(latitude2) * east * east;
        return 2 * EarthRadious * Math.Asin(Math.Sqrt(Math.Min(1, square)));
    }
}
