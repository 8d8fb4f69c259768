using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>The bulletin of one update.</summary>
public partial class AssetUpdateLog
{
    [Stored] public int LogId;
    [Stored] public long Version;
    [Stored] public string Title = "";
    [Stored] public string Content = "";
    /// <summary>Names of the pictures, separated by ";".</summary>
    [Stored] public string Pictures = "";

    public AssetUpdateLog() { }

    public AssetUpdateLog(int logId, UpdateLog log) : this(logId, log.Version, log.Title, log.Content, log.Pictures) { }

    public AssetUpdateLog(long version, UpdateInfo info) : this(info.Id, version, info.Title, info.Content, info.Pictures) { }

    AssetUpdateLog(int logId, long version, string? title, string? content, string[]? pictures) =>
        (LogId, Version, Title, Content, Pictures) = (logId, version, title ?? "", content ?? "", string.Join(";", pictures ?? []));
}
