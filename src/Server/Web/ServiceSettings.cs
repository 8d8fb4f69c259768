using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>
/// Where the courier and the payment gateway are, and their keys: "settings.json" in the services' folder, which the first run creates.
/// An address that starts with a slash is on these services. Never log any of this.
/// </summary>
sealed class ServiceSettings
{
    const string FileName = "settings.json";

    static readonly JsonSerializerOptions Json = new()
    {
        WriteIndented = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        RespectNullableAnnotations = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver(),
    };

    public string CourierUrl { get; set => field = CheckAddress(value); } = WebServices.CourierPath;
    public string CourierCode { get; set; } = NewSecret();
    public string GatewayUrl { get; set => field = CheckAddress(value); } = WebServices.GatewayPath;
    public string MerchantId { get; set; } = NewSecret();
    public string MerchantKey { get; set; } = NewSecret();

    /// <summary>Proves which player pays. Unlike the other keys, no game learns it.</summary>
    public string PlayerKey { get; set; } = NewSecret();

    static string NewSecret() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));

    public static SettingsFile<ServiceSettings> FileIn(string folder) =>
        new(Path.Combine(folder, FileName), (JsonTypeInfo<ServiceSettings>)Json.GetTypeInfo(typeof(ServiceSettings)));

    /// <summary>Reads the file, or creates it.</summary>
    public static ServiceSettings Load(string folder)
    {
        var file = FileIn(folder);
        return file.Load(() =>
        {
            var created = new ServiceSettings();
            file.Save(created);
            return created;
        });
    }

    /// <summary>Returns what a game needs to use the courier and the gateway.</summary>
    /// <param name="services">The address of these services.</param>
    public ShopServices ForGame(string services) => new()
    {
        CourierUrl = Complete(CourierUrl, services),
        CourierCode = CourierCode,
        GatewayUrl = Complete(GatewayUrl, services),
        MerchantId = MerchantId,
        MerchantKey = MerchantKey,
    };

    /// <summary>Anything else counts as a mistake in the file.</summary>
    static string CheckAddress(string text) =>
        text.StartsWith('/') || (Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https")
            ? text
            : throw new JsonException();

    static string Complete(string address, string services) => address.StartsWith('/') ? services + address : address;
}
