using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;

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

    public static LoginConfig Load() => DatabaseHelper.Deserialize<LoginConfig>(File.ReadAllBytes(Path.Combine(AssetManager.OriginalPath, FileName)));
}
