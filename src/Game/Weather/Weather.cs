namespace Kelvarin.Game;

/// <summary>Shows today's date and the local weather in the current theme.</summary>
public partial class Weather : Widget, IThemeElement, INotifierEventListener
{
    /// <summary>The longest delay, in seconds, before the date updates after midnight.</summary>
    const float _dateInterval = 30;

    /// <summary>Holds the moving part of the picture.</summary>
    [Stored] Transform _weatherParentTransform;
    [Stored] public Label TimeText, WeatherText, CityText, TmpText;

    /// <summary>Hidden until the weather is known.</summary>
    [Stored] public Image WeatherImg, TipBarImg;

    /// <summary>Holds what belongs to the present kind of weather.</summary>
    readonly VirtualAssetRoot _virtualAssetRoot = new();
    Lazy<WeatherCfgs> _weatherCfg = null!;
    WeatherType _lasWeatherType = WeatherType.InValid;

    public NotifierEventType AttentionEvents => NotifierEventType.RefreshTheme;

    protected override void OnWake()
    {
        base.OnWake();
        _weatherCfg = Helper.lazyCfg<WeatherCfgs>(AssetRoot);
        ShowDate();
        this.AddTimer(_dateInterval, ShowDate, cycle: true);
        if (Player.Instance is not null) WeatherHelper.Register(OnQueryReply);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        WeatherHelper.Clear();
        AssetManager.Release(_virtualAssetRoot);
    }

    void ShowDate() => TimeText.Text = World.Clock.LocalNow.ToString("MMMM dd号 dddd");

    public void OnQueryReply(WeatherInfo info) => Refresh(info.City, info.Temperature, info.Weather);

    public void Refresh(string city, string temperature, string weather)
    {
        ShowDate();
        (TmpText.Text, WeatherText.Text, CityText.Text) = ($"{temperature}°C", weather, city);
        var type = _weatherCfg.Value[weather].WeatherType;
        if (type == _lasWeatherType || Player.Instance is not { } player) return;
        AssetManager.Release(_virtualAssetRoot);
        _lasWeatherType = type;
        RefreshTheme(player.Setting.ThemeId);
    }

    public void RefreshTheme(int themeId)
    {
        if (_lasWeatherType == WeatherType.InValid) return;
        var cfg = Array.Find(_weatherCfg.Value.WeatherCfg, cfg => cfg.WeatherType == _lasWeatherType)!;
        var style = Array.Find(cfg.Styles, style => style.ThemeId == themeId)!;
        WeatherImg.Sprite = style.WeatherPicture.LoadSprite(_virtualAssetRoot);
        WeatherImg.Object.IsActive = TipBarImg.Object.IsActive = true;
        var parent = _weatherParentTransform.Object;
        if (parent.ChildCount > 0) parent.Child(0).Destroy();
        style.WeatherPrefab.LoadGameObject(_virtualAssetRoot).Copy(parent).IsActive = true;
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (e is RefreshThemeEvent theme) RefreshTheme(theme.Theme);
    }
}
