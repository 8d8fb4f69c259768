using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Server;

/// <summary>
/// Reads server-only data that belongs in no game table: an embedded JSON file beside the code that uses it. Each row has a line of its
/// own, or several if it is long.
/// </summary>
static class EmbeddedTable
{
    static readonly JsonSerializerOptions Options = new() { Converters = { new JsonStringEnumConverter() } };

    public static T[] Read<T>(string name)
    {
        using var file = typeof(EmbeddedTable).Assembly.GetManifestResourceStream(name)!;
        return JsonSerializer.Deserialize<T[]>(file, Options)!;
    }
}
