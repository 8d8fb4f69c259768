namespace Kelvarin.Game;

/// <summary>
/// The device's location service. A desktop has none, so the position comes from the settings and the arrow keys move it.
/// </summary>
public sealed class DeviceLocation(MachineSettings settings)
{
    /// <summary>Walking speed in metres per second, a quarter of that of a trip that the player pays for.</summary>
    const double Pace = 8;
    const double MetresPerDegree = 111_320;
    const double MaxLatitude = 85;

    public bool IsEnabledByUser => settings.LocationEnabled;
    public bool IsRunning { get; private set; }

    /// <summary>From -180 to 180.</summary>
    public double Longitude => double.IsFinite(settings.Longitude) ? Math.IEEERemainder(settings.Longitude, 360) : 0;

    /// <summary>Never nearer to a pole than 85 degrees, where all longitudes meet.</summary>
    public double Latitude => Math.Clamp(settings.Latitude, -MaxLatitude, MaxLatitude);

    public void Start() => IsRunning = true;
    public void Stop() => IsRunning = false;

    /// <summary>Walks while arrow keys or WASD are held and nothing lies over the map.</summary>
    public void Walk(Component map, double seconds)
    {
        if (!IsRunning) return;
        var direction = map.World.Input.KeyDirection;
        if (direction == default || !KeyFocus.Reaches(map)) return;
        double degrees = Pace * seconds / MetresPerDegree;
        settings.Latitude = Latitude + direction.Y * degrees;
        settings.Longitude = Longitude + direction.X * degrees / Math.Cos(Latitude * Math.PI / 180);
    }
}
