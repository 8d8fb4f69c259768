namespace Script.AssetManagers;

/// <summary>Addresses of the web services, in a file beside the assets.</summary>
public partial class LoginConfig
{
    const string FileName = "bin.loginconfig";

    /// <summary>Both addresses end without a slash.</summary>
    [Stored] public string UpdateServerUrl = "";
    [Stored] public string LoginServerUrl = "";
    [Stored] public int SpecifiedServerID;
    [Stored] public LogType LogLevel = LogType.Log;

    /// <summary>Supplies the address of the game's own services, used when the file names none. May block briefly after start-up.</summary>
    public static Func<string> Services { get => _services.Value; set => _services.Value = value; }
    static readonly WorldLocal<Func<string>> _services = new(() => static () => "");

    /// <summary>False if the file is missing or corrupt; the assets must then be unpacked.</summary>
    public static bool IsInstalled => Read() is not null;

    static LoginConfig? Read()
    {
        string file = Path.Combine(AssetManager.OriginalPath, FileName);
        try
        {
            return File.Exists(file) ? DatabaseHelper.Deserialize<LoginConfig>(File.ReadAllBytes(file)) : null;
        }
        catch (StoredException)
        {
            return null;
        }
    }

    public static LoginConfig Load()
    {
        var config = Read() ?? new();
        if (config.UpdateServerUrl == "") config.UpdateServerUrl = Services();
        if (config.LoginServerUrl == "") config.LoginServerUrl = Services();
        return config;
    }
}
