using Kelvarin.Data;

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

public static class AppIcons
{
    /// <summary>The icon for that theme. Every app, dragon and egg has one for each theme.</summary>
    public static string ForTheme(this AppIcon[] icons, int themeId) => Array.Find(icons, icon => icon.ThemeId == themeId)?.Icon
        ?? throw new KeyNotFoundException($"There is no icon for theme {themeId}");
}
