using System.Security.Cryptography;
using System.Text.Json;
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
    };

    public string CourierUrl { get; set; } = WebServices.CourierPath;
    public string CourierCode { get; set; } = NewSecret();
    public string GatewayUrl { get; set; } = WebServices.GatewayPath;
    public string MerchantId { get; set; } = NewSecret();
    public string MerchantKey { get; set; } = NewSecret();

    /// <summary>Proves which player pays. Unlike the other keys, no game learns it.</summary>
    public string PlayerKey { get; set; } = NewSecret();

    static string NewSecret() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));

    /// <summary>Reads the file, or creates it. Throws an <see cref="IOException"/> if it has a mistake: no key is ever replaced.</summary>
    public static ServiceSettings Load(string folder)
    {
        string file = Path.Combine(folder, FileName);
        if (!File.Exists(file))
        {
            var created = new ServiceSettings();
            // Write a temporary file and rename it, so that a killed process leaves no half-written file.
            File.WriteAllText(file + ".new", JsonSerializer.Serialize(created, Json));
            File.Move(file + ".new", file);
            return created;
        }
        try
        {
            var settings = JsonSerializer.Deserialize<ServiceSettings>(File.ReadAllText(file), Json) ?? throw new JsonException();
            foreach (string address in (string[])[settings.CourierUrl, settings.GatewayUrl])
                if (!IsAddress(address)) throw new IOException($"{file}: an address starts with \"http://\", \"https://\" or a slash");
            return settings;
        }
        catch (JsonException e)
        {
            // The parser's message may quote a key.
            throw new IOException($"{file} has a mistake in line {e.LineNumber + 1}");
        }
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

    static bool IsAddress(string text) =>
        text.StartsWith('/') || (Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https");

    static string Complete(string address, string services) => address.StartsWith('/') ? services + address : address;
}
