using System.Text.Json.Serialization;

namespace Script.AOT.Jsons;

// Replies of the web services. A key that is missing leaves its member at null, 0 or false; one that is unknown is skipped.
// Plain classes on purpose: a record would print its members into the log.

/// <summary>What changed since the installed version.</summary>
public sealed class UpdateInfo
{
    public int Id { get; set; }
    public string? Title { get; set; }
    public string? Content { get; set; }
    public string[]? Pictures { get; set; }
    public UpdateItem[]? Items { get; set; }
}

/// <summary>One changed item: its asset key, its version and the bytes to download.</summary>
public sealed class UpdateItem
{
    public string? Name { get; set; }
    public long Version { get; set; }
    public int Size { get; set; }
}

/// <summary>A bulletin.</summary>
public sealed class UpdateLog
{
    public long Version { get; set; }
    public string? Title { get; set; }
    public string? Content { get; set; }
    public string[]? Pictures { get; set; }
}

/// <summary>A reward in a mail's text; <c>RTValue</c> is a <see cref="NetMsg.Player.RewardType"/>.</summary>
public sealed class CompoundRewardWrapper
{
    public int RTValue { get; set; }
    public int[]? Args { get; set; }
    public int Amount { get; set; }

    [JsonIgnore]
    public NetMsg.Player.RewardType Type => (NetMsg.Player.RewardType)RTValue;
}

public sealed class WeatherQueryReply
{
    [JsonPropertyName("code")] public int Code { get; set; }
    [JsonPropertyName("data")] public QueryData? Data { get; set; }
    [JsonPropertyName("msg")] public string? Msg { get; set; }
}

public sealed class QueryData
{
    [JsonPropertyName("city")] public CityInfo? City { get; set; }
    [JsonPropertyName("condition")] public ConditionInfo? Condition { get; set; }

    public sealed class CityInfo
    {
        /// <summary>The more exact of the two names.</summary>
        public string? CityName => SecondaryName ?? Name;
        [JsonPropertyName("name")] public string? Name { get; set; }
        [JsonPropertyName("secondaryname")] public string? SecondaryName { get; set; }
    }

    public sealed class ConditionInfo
    {
        [JsonPropertyName("condition")] public string? Condition { get; set; }
        [JsonPropertyName("temp")] public string? Temp { get; set; }
    }
}

/// <summary>The courier's answer about one parcel.</summary>
public sealed class KdiQueryReply
{
    [JsonPropertyName("status")] public string? Status { get; set; }
    [JsonPropertyName("result")] public DeliveryResult? Result { get; set; }
}

public sealed class DeliveryResult
{
    [JsonPropertyName("deliverystatus")] public string? DeliveryStatus { get; set; }
    [JsonPropertyName("list")] public DeliveryItem?[]? List { get; set; }
}

/// <summary>One station of the parcel; the time reads "yyyy-MM-dd HH:mm:ss".</summary>
public sealed class DeliveryItem
{
    [JsonPropertyName("time")] public string? Time { get; set; }
    [JsonPropertyName("status")] public string? Status { get; set; }
}

/// <summary>Where the courier and the payment gateway are, and their keys. Only a logged-in player's game gets it.</summary>
public sealed class ShopServices
{
    public string CourierUrl { get; set; } = "";

    /// <summary>Authorizes courier queries.</summary>
    public string CourierCode { get; set; } = "";
    public string GatewayUrl { get; set; } = "";
    public string MerchantId { get; set; } = "";

    /// <summary>Signs payment requests.</summary>
    public string MerchantKey { get; set; } = "";
}

/// <summary>The gateway's answer to a payment request.</summary>
public sealed class PaymentReply
{
    /// <summary>True for a repeated request too, although it is paid and credited only once.</summary>
    public bool IsPaid { get; set; }
}

/// <summary>A postal address as orders keep it.</summary>
public sealed class PostalAddress
{
    public string Name { get; set; } = "";
    public string Phone { get; set; } = "";
    public string Address { get; set; } = "";
    public string Door { get; set; } = "";
}
