using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Script.AOT.JsonFormatters;

namespace Script.AOT.Jsons;

/// <summary>
/// Reads and writes every JSON record of the outside services and of the map page. Malformed text throws a
/// <see cref="JsonException"/>, which names the place and never the content.
/// </summary>
[JsonSerializable(typeof(UpdateInfo))]
[JsonSerializable(typeof(UpdateLog))]
[JsonSerializable(typeof(WeatherQueryReply))]
[JsonSerializable(typeof(KdiQueryReply))]
[JsonSerializable(typeof(ShopServices))]
[JsonSerializable(typeof(PaymentReply))]
[JsonSerializable(typeof(PostalAddress))]
[JsonSerializable(typeof(CompoundRewardWrapper[]))]
[JsonSerializable(typeof(CreateMap))]
[JsonSerializable(typeof(SetMonsters))]
[JsonSerializable(typeof(SetZoom))]
[JsonSerializable(typeof(ModifyRoam))]
[JsonSerializable(typeof(SetTraveller))]
[JsonSerializable(typeof(ILoginState))]
[JsonSerializable(typeof(ICreateState))]
[JsonSerializable(typeof(IServerState))]
[JsonSerializable(typeof(IJ2CMessageType))]
public sealed partial class JsonRecords : JsonSerializerContext
{
    public static T? Read<T>(ReadOnlySpan<byte> utf8)
    {
        try
        {
            return JsonSerializer.Deserialize(utf8, Info<T>());
        }
        catch (JsonException e)
        {
            // The reader's own message may quote all that follows a mistake, a token too.
            throw new JsonException($"{typeof(T).Name} can't be read at line {e.LineNumber + 1}, byte {e.BytePositionInLine}.");
        }
    }

    public static T? Read<T>(string text) => Read<T>(Encoding.UTF8.GetBytes(text));

    public static string Write<T>(T record) => JsonSerializer.Serialize(record, Info<T>());

    static JsonTypeInfo<T> Info<T>() => (JsonTypeInfo<T>)(Default.GetTypeInfo(typeof(T))
        ?? throw new NotSupportedException($"{typeof(T).Name} is no JSON record"));
}
