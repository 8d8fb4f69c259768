using System.Globalization;

namespace Kelvarin.Server;

/// <summary>Simulates weather from position and date: it changes every few hours, drifts from west to east and has seasons.</summary>
static class WeatherService
{
    // Ordered so that neighbouring conditions tend to follow each other.
    static readonly string[] _warm = ["晴", "晴", "多云", "多云", "阴", "小雨", "雷阵雨", "阴", "多云"],
        _cool = ["晴", "晴", "多云", "多云", "阴", "小雨", "中雨", "阴", "多云"],
        _cold = ["晴", "多云", "阴", "雾", "小雪", "中雪", "阴", "多云", "晴"];

    static readonly (double Latitude, double Longitude, string City, string District)[] _cities =
    [
        (31.23, 121.47, "上海市", "黄浦区"), (39.90, 116.41, "北京市", "东城区"), (23.13, 113.26, "广州市", "越秀区"), (22.54, 114.06, "深圳市", "福田区"),
        (30.27, 120.16, "杭州市", "西湖区"), (30.57, 104.07, "成都市", "武侯区"), (29.56, 106.55, "重庆市", "渝中区"), (30.59, 114.31, "武汉市", "江岸区"),
        (34.34, 108.94, "西安市", "碑林区"), (32.06, 118.80, "南京市", "玄武区"), (36.07, 120.38, "青岛市", "市南区"), (45.80, 126.53, "哈尔滨市", "南岗区"),
        (25.04, 102.71, "昆明市", "五华区"), (43.83, 87.62, "乌鲁木齐市", "天山区"), (29.65, 91.14, "拉萨市", "城关区"), (20.04, 110.20, "海口市", "龙华区"),
    ];

    /// <summary>Returns null for invalid coordinates.</summary>
    public static object? At(string? latitude, string? longitude, DateTimeOffset now)
    {
        if (!TryRead(latitude, 90, out double lat) || !TryRead(longitude, 180, out double lon))
            return new { code = 400, msg = "invalid position" };
        var (_, _, city, district) = _cities.MinBy(c => Math.Pow(c.Latitude - lat, 2) + Math.Pow(c.Longitude - lon, 2));
        double year = (now.DayOfYear - 20) / 365.0 * Math.Tau, day = (now.Hour - 15) / 24.0 * Math.Tau;
        int temperature = (int)Math.Round(
            27 - Math.Abs(lat) * 0.45 - Math.Cos(year) * Math.Abs(lat) * 0.35 * Math.Sign(lat == 0 ? 1 : lat) + Math.Cos(day) * 4);
        string[] conditions = temperature > 15 ? _warm : temperature > 3 ? _cool : _cold;
        double front = now.ToUnixTimeSeconds() / 14400.0 - lon / 8 + lat / 11;
        // Two sine waves of different periods give a pattern that takes months to repeat.
        int place = (int)Math.Floor((Math.Sin(front * 0.9) + Math.Sin(front * 0.37 + 1) + 2) / 4.001 * _warm.Length);
        return new
        {
            code = 0,
            msg = "success",
            data = new
            {
                city = new { name = city, secondaryname = district },
                condition = new
                {
                    condition = conditions[place],
                    temp = temperature.ToString(CultureInfo.InvariantCulture),
                },
            },
        };
    }

    static bool TryRead(string? text, double most, out double value) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value) && Math.Abs(value) <= most;
}
