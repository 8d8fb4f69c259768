using System.Globalization;
using System.Text.Json;
using Protocol.HTTP;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Asks the courier where a parcel is.</summary>
public static class KdiHelper
{
    /// <summary>
    /// Returns the courier's last news, which are kept in the player's database and asked for again only after a while. If the courier
    /// doesn't answer properly, the previous news are returned.
    /// </summary>
    public static async Task<KdiQueryRecord> Query(string orderId)
    {
        var record = Database.FindKdiQueryRecord(orderId);
        if (!CheckNeedRefresh(record)) return record;
        try
        {
            var answer = Apply(record, await Ask(orderId));
            Database.UpdateKdiQueryRecord(answer);
            return answer;
        }
        catch (Exception e) when (e is HttpRequestException or JsonException or FormatException)
        {
            // Never log the request: it contains the courier's code.
            Log.Warning($"快递查询失败:{e.GetType().Name}");
            return record;
        }
    }

    static BuyCfg Cfg => Player.Current.Cfg<BuyCfg>();

    static DateTime Now => World.Current.Clock.LocalNow.DateTime;

    /// <summary>
    /// A parcel that was delivered or has failed is never asked for again. A query from the future was made while the clock was ahead.
    /// </summary>
    static bool CheckNeedRefresh(KdiQueryRecord record) =>
        record.DeliverStatus <= DeliverStatusType.Sending && Math.Abs((Now - record.LastQuery).TotalSeconds) >= Cfg.BsetQueryInterval;

    static async Task<KdiQueryReply> Ask(string orderId)
    {
        string type = Cfg.KdiType;
        var services = await Player.Current.CrazyShopping.GetServicesAsync();
        string query = URL.ConstructQueryString([new("no", orderId), new("type", type)]);
        var request = new HttpRequestMessage(HttpMethod.Get, new UriBuilder(services.CourierUrl) { Query = query }.Uri);
        request.Headers.TryAddWithoutValidation("Authorization", $"AppCode {services.CourierCode}");
        return JsonRecords.Read<KdiQueryReply>(await Web.GetAnyStatus(request)) ?? throw new JsonException();
    }

    /// <summary>Returns the record with this answer. An answer without news doesn't count, so the courier is asked again soon.</summary>
    static KdiQueryRecord Apply(KdiQueryRecord old, KdiQueryReply reply)
    {
        var record = new KdiQueryRecord
        {
            OrderId = old.OrderId,
            QueryStatus = StatusOf(reply.Status),
            DeliverStatus = old.DeliverStatus,
            LastQuery = old.LastQuery,
        };
        if (record.QueryStatus != QueryStatusType.Success) return record;
        record.DeliverStatus = DeliverStatusOf(reply.Result?.DeliveryStatus);
        record.Items = [.. (reply.Result!.List ?? []).OfType<DeliveryItem>().Select(item => new KdiQueryItem(item))];
        record.LastQuery = Now;
        return record;
    }

    /// <summary>Throws a <see cref="FormatException"/> for an unknown status, which could end the queries for good.</summary>
    static DeliverStatusType DeliverStatusOf(string? code) =>
        int.TryParse(code, CultureInfo.InvariantCulture, out int status) && Enum.IsDefined((DeliverStatusType)status)
            ? (DeliverStatusType)status
            : throw new FormatException();

    static QueryStatusType StatusOf(string? code) => code switch
    {
        "0" => QueryStatusType.Success,
        "203" => QueryStatusType.KdiError,
        "204" => QueryStatusType.TypeError,
        "205" => QueryStatusType.NoResult,
        "207" => QueryStatusType.NoLimit,
        _ => QueryStatusType.NoError,
    };
}
