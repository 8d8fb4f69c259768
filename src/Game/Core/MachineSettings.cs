using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Game;

/// <summary>
/// What belongs to this machine and not to a player: the file "settings.json" in the data folder, which a person may edit.
/// </summary>
public sealed class MachineSettings
{
    static readonly JsonSerializerOptions Json = new()
    {
        WriteIndented = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        RespectNullableAnnotations = true,
        Converters = { new JsonStringEnumConverter() },
    };

    string _file = "";

    /// <summary>Degrees: where the player stands at the start. Arrow keys move on from there on the map.</summary>
    public double Longitude { get; set; } = 121.4737;
    public double Latitude { get; set; } = 31.2304;

    /// <summary>Off: the game hears that the player has switched the location off.</summary>
    public bool LocationEnabled { get; set; } = true;

    /// <summary>
    /// The address of services elsewhere, without a slash at its end, such as "http://192.168.0.7:8080". Empty: the game starts its own.
    /// </summary>
    public string Services { get; set; } = "";

    /// <summary>The weather service elsewhere, with what it wants to see. Without an address the game asks its own.</summary>
    public string WeatherUrl { get; set; } = "";
    public string WeatherAppCode { get; set; } = "";
    public string WeatherToken { get; set; } = "";

    /// <summary>
    /// A broken file is kept beside a fresh one, and one that can't be opened is never written, so that nothing a person wrote is lost.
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
            return File.Exists(file) ? JsonSerializer.Deserialize<MachineSettings>(File.ReadAllText(file), Json) : null;
        }
        catch (JsonException e)
        {
            // The reader's own message may quote the codes that follow the mistake.
            Log.Warning($"settings.json has a mistake in line {e.LineNumber + 1} and is set aside as settings.broken.json");
            File.Move(file, Path.ChangeExtension(file, ".broken.json"), overwrite: true);
            return null;
        }
    }

    /// <summary>Writes the file if there is none, so that the player has one to edit. An existing file is never touched.</summary>
    public void CreateFile()
    {
        if (_file == "" || File.Exists(_file)) return;
        // Written beside and moved over, so that a killed game leaves no half-written file.
        string beside = _file + ".new";
        File.WriteAllText(beside, JsonSerializer.Serialize(this, Json));
        File.Move(beside, _file, overwrite: true);
    }
}
