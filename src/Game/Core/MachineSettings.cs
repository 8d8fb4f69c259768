using System.Text.Json;
using System.Text.Json.Serialization;
using Kelvarin.Engine;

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

    /// <summary>The address of services elsewhere, without a slash at its end, such as "http://192.168.0.7:8080". Empty: the game starts its own.</summary>
    public string Services { get; set; } = "";

    /// <summary>What apps may use of this machine, as the player has answered them.</summary>
    public HashSet<string> Permissions { get; set; } = [];

    /// <summary>The weather service elsewhere, with what it wants to see. Without an address the game asks its own.</summary>
    public string WeatherUrl { get; set; } = "";
    public string WeatherAppCode { get; set; } = "";
    public string WeatherToken { get; set; } = "";

    /// <summary>A broken file is kept beside a fresh one, so that nothing a person wrote is lost.</summary>
    public static MachineSettings Load(string dataFolder)
    {
        string file = Path.Combine(dataFolder, "settings.json");
        MachineSettings? settings = null;
        try
        {
            if (File.Exists(file)) settings = JsonSerializer.Deserialize<MachineSettings>(File.ReadAllText(file), Json);
        }
        catch (JsonException e)
        {
            Log.Warning($"settings.json can't be read and is set aside as settings.broken.json: {e.Message}");
            File.Move(file, Path.ChangeExtension(file, ".broken.json"), overwrite: true);
        }
        settings ??= new();
        settings._file = file;
        return settings;
    }

    public void Save()
    {
        // Written beside and moved over, so that a killed game leaves the old file or the new one.
        string beside = _file + ".new";
        File.WriteAllText(beside, JsonSerializer.Serialize(this, Json));
        File.Move(beside, _file, overwrite: true);
    }
}
