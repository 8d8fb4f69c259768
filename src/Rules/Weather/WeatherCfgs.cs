using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum WeatherType { NoData, Sunny, Rain, Cloudy, InValid = 128 }

public sealed partial class WeatherStyle
{
    [Stored] public int ThemeId;
    [Stored, Sprite] public string WeatherPicture = "";
    [Stored, Template] public string WeatherPrefab = "";
}

public sealed partial class WeatherCfg
{
    [Stored] public WeatherType WeatherType;
    [Stored] public WeatherStyle[] Styles = [];
}

/// <summary>A weather report that contains one of the words shows this weather.</summary>
public sealed partial class WeatherReCfg
{
    [Stored] public List<string> Keys = [];
    [Stored] public WeatherType Type;
}

public sealed partial class WeatherCfgs
{
    [Stored] public WeatherCfg[] WeatherCfg = [];
    [Stored] public List<WeatherReCfg> _weatherReCfgs = [];

    public WeatherCfg DefaultWeather => WeatherCfg[0];

    /// <summary>The first rule with a word that the report contains decides.</summary>
    public WeatherCfg this[string key] =>
        _weatherReCfgs.Find(rule => rule.Keys.Exists(word => key.Contains(word, StringComparison.Ordinal))) is { } match
            ? WeatherCfg[(int)match.Type]
            : DefaultWeather;
}
