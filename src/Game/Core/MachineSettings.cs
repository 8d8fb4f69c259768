using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Game;

/// <summary>Settings of this machine rather than of a player: the hand-editable "settings.json" in the data folder.</summary>
public sealed class MachineSettings
{
    SettingsFile<MachineSettings>? _file;

    /// <summary>The start position in degrees. On the map, the arrow keys move on from there.</summary>
    public double Longitude { get; set; } = 121.4737;
    public double Latitude { get; set; } = 31.2304;

    /// <summary>When false, the game behaves as if the player had switched location services off.</summary>
    public bool LocationEnabled { get; set; } = true;

    /// <summary>Asks for everything that the apps may use when the game starts, instead of by each app when it is opened.</summary>
    public bool PermissionsAtStart { get; set; }

    /// <summary>
    /// The URL of external services without a trailing slash, such as "http://192.168.0.7:8080". If empty, the game starts its own.
    /// </summary>
    public string Services { get; set => field = value == "" ? "" : ParseAddress(value) ?? throw new JsonException(); } = "";

    /// <summary>
    /// A server for the map's pictures, such as "https://tiles.example.org/{z}/{x}/{y}.png", and the credit that its provider asks for. If
    /// the URL is empty, the map shows a generated town and nothing leaves this machine.
    /// </summary>
    public string MapTiles { get; set; } = "";
    public string MapTilesCredit { get; set; } = "";

    /// <summary>An external weather service and its credentials. If the URL is empty, the game uses its own.</summary>
    public string WeatherUrl { get; set; } = "";
    public string WeatherAppCode { get; set; } = "";
    public string WeatherToken { get; set; } = "";

    /// <summary>Returns the URL of services from a port on this machine or from their full address; null if it is neither.</summary>
    public static string? ParseAddress(string text)
    {
        if (ushort.TryParse(text, out ushort port) && port > 0) return $"http://127.0.0.1:{port}";
        return Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? text.TrimEnd('/') : null;
    }

    /// <summary>Loads the settings. The game does without a file that it isn't allowed to read, and leaves it alone.</summary>
    public static MachineSettings Load(string dataFolder)
    {
        string path = Path.Combine(dataFolder, "settings.json");
        var file = new SettingsFile<MachineSettings>(path, MachineSettingsJson.Default.MachineSettings);
        try
        {
            var settings = file.Load(static () => new());
            settings._file = file;
            return settings;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or StoreException)
        {
            Log.Warning($"The game goes on without settings.json: {e.Message}");
            return new();
        }
    }

    /// <summary>Writes the file if there is none, so that the player has one to edit. An existing file is never touched.</summary>
    public void CreateFile()
    {
        if (_file is { Exists: false }) _file.Save(this);
    }

    public void BackUp() => _file?.BackUp();
}

/// <summary>Generated, because reflection would delay the first picture.</summary>
[JsonSourceGenerationOptions(
    WriteIndented = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(MachineSettings))]
sealed partial class MachineSettingsJson : JsonSerializerContext;
