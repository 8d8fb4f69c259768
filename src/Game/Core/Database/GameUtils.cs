namespace Kelvarin.Game;

/// <summary>Keys of the settings that don't belong to any player.</summary>
public static class GameUtils
{
    /// <summary>The remembered login. It contains a password digest, so it is stored encrypted.</summary>
    public const string LastLogin = "LastLogin";

    /// <summary>Whether anybody has ever logged in with this data folder.</summary>
    public const string HasAccount = "HasAccount";
    public const string IsLoginBgmMute = "IsLoginBgmMute";

    /// <summary>The version of the game's content after the last update.</summary>
    public const string Version = "Version";
    public const string WeatherInfo = "WeatherInfo";

    /// <summary>Followed by the name of a permission that the player has granted to the apps.</summary>
    public const string PermissionPrefix = "Permission.";
}

public static partial class Database
{
    const string Utils = "GameUtils";

    /// <summary>Returns a stored value or the default.</summary>
    public static T GetGameUtils<T>(string key, T defVal)
    {
        byte[]? data = Instance.Get(Utils, key);
        if (data is not null && key == GameUtils.LastLogin) data = Decrypt(key, data);
        return data is null ? defVal : DatabaseHelper.Deserialize<T>(data);
    }

    /// <summary>Data whose key was lost are forgotten, and the player is told.</summary>
    static byte[]? Decrypt(string key, byte[] data)
    {
        if (ProtectedData.Unprotect(data, GameFolder.Root) is { } content) return content;
        DeleteGameUtils(key);
        FrameDispatcher.Post(static () => FlyTip.Show("记住的密码读不出来了，请再输入一次"));
        return null;
    }

    public static bool UpdateGameUtils(string key, object value) => Write(trans =>
    {
        byte[] data = DatabaseHelper.Serialize(value);
        trans.Put(Utils, key, key == GameUtils.LastLogin ? ProtectedData.Protect(data, GameFolder.Root) : data);
    });

    public static bool DeleteGameUtils(string key) => Write(trans => trans.Delete(Utils, key));
}
