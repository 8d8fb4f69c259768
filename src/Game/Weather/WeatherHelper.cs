using System.Globalization;
using System.Text.Json;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Queries the weather service for the player's location and caches the last response for the next start.</summary>
public static class WeatherHelper
{
    const string _path = "/weather/brief";

    /// <summary>The place that is asked about, in degrees.</summary>
    readonly record struct QueryRequest(string Latitude, string Longitude)
    {
        /// <summary>The form, in the order that the service expects.</summary>
        public KeyValuePair<string, string>[] Paris =>
            [new("lat", Latitude), new("lon", Longitude), new("token", Logic.Settings.WeatherToken)];
    }

    static readonly WorldLocal<Action<WeatherInfo>?> _reply = new();
    static readonly WorldLocal<WeatherInfo?> _weather = new();

    /// <summary>Calls back at once if today's weather is cached, and again when the service responds.</summary>
    public static void Register(Action<WeatherInfo> reply)
    {
        _reply.Value = reply;
        if (!CheckNeedQuery()) reply(_weather.Value!);
        DoQuery();
    }

    public static void Clear() => _reply.Value = null;

    /// <summary>True when there is no cached weather to show.</summary>
    public static bool CheckNeedQuery()
    {
        if (_weather.Value is not null) return false;
        if (Database.GetGameUtils<WeatherInfo?>(GameUtils.WeatherInfo, null) is not { } stored) return true;
        _weather.Value = stored;
        return stored.DateTime.Date != World.Current.Clock.LocalNow.Date;
    }

    /// <summary>Without an answer the widget keeps what it shows.</summary>
    public static async void DoQuery()
    {
        try
        {
            var place = await Logic.Location.GetLngLat();
            HandleReply(await Task.Run(() => Ask(place)));
        }
        catch (Exception e) when (e is HttpRequestException or JsonException or UriFormatException or InvalidOperationException)
        {
            // Never log the request: it contains the service's credentials.
            Log.Warning($"天气查询失败:{e.GetType().Name}");
        }
    }

    static async Task<WeatherQueryReply?> Ask(LngLat place)
    {
        var settings = Logic.Settings;
        var request = new HttpRequestMessage(
            HttpMethod.Post, settings.WeatherUrl != "" ? settings.WeatherUrl : LoginConfig.Services() + _path);
        request.Headers.TryAddWithoutValidation("Authorization", $"AppCode {settings.WeatherAppCode}");
        request.Content = new FormUrlEncodedContent(new QueryRequest(Text(place.y), Text(place.x)).Paris);
        return JsonRecords.Read<WeatherQueryReply>(await Web.Get(request));

        static string Text(float degrees) => degrees.ToString("G7", CultureInfo.InvariantCulture);
    }

    public static void HandleReply(WeatherQueryReply? reply)
    {
        if (reply is not { Code: 0 })
        {
            Log.Error($"天气查询返回码错误:{reply?.Code}");
            return;
        }
        if (reply.Msg != "success")
        {
            Log.Error($"天气查询失败:{reply.Msg}");
            return;
        }
        if (reply.Data is not { City: { } city, Condition: { } condition })
        {
            Log.Error("天气查询失败:没有数据");
            return;
        }
        _weather.Value ??= new();
        (_weather.Value.City, _weather.Value.Temperature, _weather.Value.Weather, _weather.Value.DateTime) =
            (city.CityName ?? "", condition.Temp ?? "", condition.Condition ?? "", World.Current.Clock.LocalNow.DateTime);
        _reply.Value?.Invoke(_weather.Value);
        Database.UpdateGameUtils(GameUtils.WeatherInfo, _weather.Value);
    }
}
