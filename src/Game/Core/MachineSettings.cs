using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Game;

/// <summary>Settings of this machine rather than of a player: the hand-editable "settings.json" in the data folder.</summary>
public sealed class MachineSettings
{
    string _file = "";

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
    public string Services { get; set; } = "";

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

    /// <summary>
    /// Loads the settings. An invalid file is set aside and an unreadable one is never overwritten, so hand edits aren't lost.
    /// </summary>
    public static MachineSettings Load(string dataFolder)
    {
        string file = Path.Combine(dataFolder, "settings.json");
        try
        {
            var settings = Read(file) ?? new();
            settings._file = file;
            return settings;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The game goes on without settings.json: {e.Message}");
            return new();
        }
    }

    static MachineSettings? Read(string file)
    {
        try
        {
            return File.Exists(file)
                ? JsonSerializer.Deserialize(File.ReadAllText(file), MachineSettingsJson.Default.MachineSettings)
                : null;
        }
        catch (JsonException e)
        {
            // Don't log the parser's message: it may quote the secrets that follow the error.
            Log.Warning($"settings.json has a mistake in line {e.LineNumber + 1} and is set aside as settings.broken.json");
            File.Move(file, Path.ChangeExtension(file, ".broken.json"), overwrite: true);
            return null;
        }
    }

    /// <summary>Writes the file if there is none, so that the player has one to edit. An existing file is never touched.</summary>
    public void CreateFile()
    {
        if (_file == "" || File.Exists(_file)) return;
        // Write a temporary file and rename it, so that a killed game leaves no half-written file.
        string beside = _file + ".new";
        File.WriteAllText(beside, JsonSerializer.Serialize(this, MachineSettingsJson.Default.MachineSettings));
        File.Move(beside, _file, overwrite: true);
    }
}

/// <summary>Generated, because reflection would delay the first picture.</summary>
[JsonSourceGenerationOptions(
    WriteIndented = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(MachineSettings))]
sealed partial class MachineSettingsJson : JsonSerializerContext;
