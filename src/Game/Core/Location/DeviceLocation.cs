namespace Kelvarin.Game;

/// <summary>
/// The device's location service. A desktop has none, so the position comes from the settings and the arrow keys move it.
/// </summary>
public sealed class DeviceLocation(MachineSettings settings)
{
    /// <summary>Walking speed in metres per second.</summary>
    const double Pace = 30;
    const double MetresPerDegree = 111_320;

    public bool IsEnabledByUser => settings.LocationEnabled;
    public bool IsRunning { get; private set; }
    public double Longitude => settings.Longitude;
    public double Latitude => settings.Latitude;

    public void Start() => IsRunning = true;
    public void Stop() => IsRunning = false;

    /// <summary>Walks while arrow keys are held and no text is being entered.</summary>
    public void Walk(Input input, double seconds)
    {
        if (!IsRunning || input.TextEntry is not null) return;
        double east = Axis(Key.Right, Key.Left), north = Axis(Key.Up, Key.Down);
        if (east == 0 && north == 0) return;
        double degrees = Pace * seconds / MetresPerDegree / Math.Sqrt(east * east + north * north);
        settings.Latitude = Math.Clamp(settings.Latitude + north * degrees, -85, 85);
        double longitude = settings.Longitude + east * degrees / Math.Cos(settings.Latitude * Math.PI / 180);
        settings.Longitude = longitude > 180 ? longitude - 360 : longitude < -180 ? longitude + 360 : longitude;

        int Axis(Key plus, Key minus) => (input.IsHeld(plus) ? 1 : 0) - (input.IsHeld(minus) ? 1 : 0);
    }
}
