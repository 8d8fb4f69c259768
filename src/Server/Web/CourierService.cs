using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Server;

/// <summary>Stands in for a courier's tracking service: a parcel moves on with its age, and nothing is really posted.</summary>
sealed class CourierService(GameWorld world)
{
    enum Delivery { Warehousing, OnTheWay, Sending, Signed }

    /// <summary>What happens to a parcel, and how many minutes after it was sent.</summary>
    static readonly (int Minutes, Delivery State, string Text)[] _stations =
    [
        (0, Delivery.Warehousing, "纸灯镇邮局已收件，正在打包"),
        (30, Delivery.OnTheWay, "包裹已坐上夜航邮车"),
        (5 * 60, Delivery.OnTheWay, "到达湖心转运站，正在分拣"),
        (14 * 60, Delivery.OnTheWay, "到达你所在的城市"),
        (22 * 60, Delivery.Sending, "送信人阿箬正在派送"),
        (26 * 60, Delivery.Signed, "已送到门口，记得确认收货"),
    ];

    /// <summary>Answers in the courier's own format, in which all values are strings.</summary>
    public async Task<object> Track(string? authorization, string? number)
    {
        byte[] wanted = Encoding.UTF8.GetBytes($"AppCode {world.Settings.CourierCode}");
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(authorization ?? ""), wanted)) return new { status = "401" };
        if (number is not { Length: > 0 and <= 32 }) return new { status = "201" };
        int sentAt = await world.Run(() => world.State.Get<Parcel>(number).SentAt);
        if (sentAt == 0) return new { status = "205" };

        var passed = _stations.Where(station => sentAt + station.Minutes * 60 <= world.Now).Reverse().ToList();
        return new
        {
            status = "0",
            result = new
            {
                deliverystatus = $"{(int)passed.FirstOrDefault().State}",
                list = passed.Select(station => new { time = Time(sentAt + station.Minutes * 60), status = station.Text }),
            },
        };
    }

    string Time(int seconds) =>
        TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeSeconds(seconds), world.Clock.LocalTimeZone)
            .ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
}
