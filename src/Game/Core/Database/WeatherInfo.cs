namespace Kelvarin.Game;

/// <summary>The last weather report and when it came.</summary>
public partial class WeatherInfo
{
    [Stored] public string City = "";
    [Stored] public string Temperature = "";
    [Stored] public string Weather = "";
    [Stored] public DateTime DateTime;
}
