using Kelvarin.Data;
using NetMsg.App;

namespace Kelvarin.Rules;

public enum AppPermissionType { Camera, Microphone, CoarseLocation, FineLocation, ExternalStorageRead, ExternalStorageWrite }

public sealed partial class AppIcon
{
    [Stored] public int ThemeId;
    [Stored, Sprite] public string Icon = "";
}

public sealed partial class AppPermission
{
    [Stored] public AppPermissionType PermissionType;

    /// <summary>Why the app needs it.</summary>
    [Stored] public string Desc = "";
}

public sealed partial class AppCfg
{
    /// <summary>The number of its <see cref="NetMsg.App.AppType"/>.</summary>
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public AppIcon[] AppIcons = [];

    /// <summary>Asked for in this order when the app is opened.</summary>
    [Stored] public List<AppPermission> Permissions = [];
}

public sealed partial class AppCfgs : ScriptIdCfg<AppCfg>;

/// <summary>The device permissions of one app, by the platform's names.</summary>
public sealed partial class AppPermissionCfg
{
    [Stored] public int Id;
    [Stored] public AppType Type;
    [Stored] public string[] Permissions = [];
}

/// <summary>What a platform has to be told of before the game runs on it. In the game, the apps ask with <see cref="AppCfg"/>.</summary>
public sealed partial class AppPermissionCfgs : ScriptIdCfg<AppPermissionCfg>;

public static class AppPermissions
{
    /// <summary>The platform's name of this permission; empty for an unknown one.</summary>
    public static string PlatformName(this AppPermissionType type) => type switch
    {
        AppPermissionType.Camera => "android.permission.CAMERA",
        AppPermissionType.Microphone => "android.permission.RECORD_AUDIO",
        AppPermissionType.CoarseLocation => "android.permission.ACCESS_COARSE_LOCATION",
        AppPermissionType.FineLocation => "android.permission.ACCESS_FINE_LOCATION",
        AppPermissionType.ExternalStorageRead => "android.permission.READ_EXTERNAL_STORAGE",
        AppPermissionType.ExternalStorageWrite => "android.permission.WRITE_EXTERNAL_STORAGE",
        _ => "",
    };
}

public static class AppIcons
{
    /// <summary>The icon for that theme. Every app, dragon and egg has one for each theme.</summary>
    public static string ForTheme(this AppIcon[] icons, int themeId) => Array.Find(icons, icon => icon.ThemeId == themeId)?.Icon
        ?? throw new KeyNotFoundException($"There is no icon for theme {themeId}");
}
