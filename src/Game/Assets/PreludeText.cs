namespace Script.AssetManagers;

/// <summary>Texts that are shown before any table can be read.</summary>
public static class PreludeText
{
    public const string UpdateFailed = "更新失败";
    /// <summary>Arguments: the received and the total size, each with its unit.</summary>
    public const string DownLoadInfotext = "正在下载:{0}/{1}";
    public const string CheckUnZipAsset = "系统资源检测中...";
    public const string LoadingZipAsset = "加载系统资源";
    public const string OnUnZipAsset = "正在安装系统资源";
    public const string OnUpdateCheck = "更新检测中...";
}
