using System.Runtime.ExceptionServices;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;
using Script.UI.Login.Bulletin;

namespace Script.UI.Login;

/// <summary>
/// Brings the assets up to date before the player logs in: asks for the version, shows its bulletin and downloads what has changed.
/// </summary>
public partial class CheckUpdate : Component
{
    /// <summary>Downloads at the same time, for each processor.</summary>
    const int _preCoreTask = 2;

    const double _megabyte = 1048576, _kilobyte = 1024;

    /// <summary>A download fails after this long without data.</summary>
    internal TimeSpan StallTimeout { get; init; } = TimeSpan.FromSeconds(30);

    [Stored] BulletinPanel _bulletinPanel;
    [Stored] ShutDownPanel _shutDownPanel;

    /// <summary>The progress bar and its frame, shown during a download.</summary>
    [Stored] public SceneObject ProcessObj;
    [Stored] public Image ProcessImg;
    [Stored] public Label ProcessInfo;

    /// <summary>The options shown after a failed update.</summary>
    [Stored] SceneObject _failedObj;
    [Stored] Button _againBtn, _leaveBtn;

    /// <summary>Bytes of this run.</summary>
    long _total, _received;
    bool _startUpdate;

    static string Service => Logic.LoginInfo.UpdateUrl;

    protected override void OnWake()
    {
        _againBtn.Clicked.Add(CheckVersion);
        _leaveBtn.Clicked.Add(() => LoadScene.Load(LoadScene.DiaryLaunch));
        CheckVersion();
    }

    protected override void OnFrame()
    {
        if (_startUpdate) RefreshDownLoadInfo();
    }

    /// <summary>Runs the whole check. Every failure leaves the player a way to continue.</summary>
    async void CheckVersion()
    {
        _failedObj.IsActive = ProcessObj.IsActive = false;
        ProcessInfo.Text = PreludeText.OnUpdateCheck;
        try
        {
            // The services may still be starting.
            Logic.Instance.SetLoginCfg(await Task.Run(LoginConfig.Load));
            // They may have replaced a damaged file when they started.
            await RepairNotice.ShowServices();
            long installed = Database.GetGameUtils(GameUtils.Version, 0L);
            switch (JsonRecords.Read<IServerState>(await Web.Get(URL.VersionCheck(Service))))
            {
                case ServerVersion { Version: var version }:
                    if (version != 0 && version != installed) await CheckUpdateInfo(version, installed);
                    if (!IsDestroyed) LoadScene.Load(LoadScene.Login);
                    return;
                case ServerClosed closed:
                    _shutDownPanel.Display(closed.Content);
                    Fail("服务器正在休息");
                    return;
                default:
                    Fail(PreludeText.UpdateFailed);
                    return;
            }
        }
        catch (HttpRequestException e)
        {
            Web.Fail(e);
        }
        catch (Exception e)
        {
            Log.Exception(e, "The update");
            if (e is StoreException problem) PlainMessage.Show(problem);
        }
        if (!IsDestroyed) Fail(PreludeText.UpdateFailed);
    }

    void Fail(string status)
    {
        _startUpdate = false;
        ProcessInfo.Text = status;
        ProcessObj.IsActive = false;
        _failedObj.IsActive = true;
    }

    async Task CheckUpdateInfo(long version, long installed)
    {
        var info = JsonRecords.Read<UpdateInfo>(await Web.Get(URL.UpdateInfo(Service, version, installed))) ?? new();
        var log = new AssetUpdateLog(version, info);
        Database.InsertUpdateLog(log);
        _bulletinPanel.Display(log);
        await _bulletinPanel.ClickAction;
        ProcessObj.IsActive = _startUpdate = true;
        await DownloadItems(Service, version, info);
        _startUpdate = false;
    }

    /// <summary>The version counts as installed only when every item is downloaded; finished items are kept for a retry.</summary>
    internal async Task DownloadItems(string service, long version, UpdateInfo info)
    {
        var missing = (info.Items ?? []).Where(item => !IsInstalled(item)).ToArray();
        (_total, _received) = (missing.Sum(item => (long)item.Size), 0);
        var options = new ParallelOptions { MaxDegreeOfParallelism = _preCoreTask * Environment.ProcessorCount };
        Exception? failure = null;
        await Task.Run(() => Parallel.ForEachAsync(missing, options, async (item, _) =>
        {
            try
            {
                await DownloadItem(service, item);
            }
            catch (Exception e) when (e is not StoreException)
            {
                // The others go on: what has arrived needn't be downloaded again.
                Interlocked.CompareExchange(ref failure, e, null);
            }
        }));
        if (failure is not null) ExceptionDispatchInfo.Throw(failure);
        Database.UpdateGameUtils(GameUtils.Version, version);
    }

    static bool IsInstalled(UpdateItem item) =>
        AssetManager.GetResourceUpdateTime(item.Name ?? "") is not 0 and var time && time >= item.Version;

    async Task DownloadItem(string service, UpdateItem item)
    {
        using var packed = new MemoryStream(item.Size);
        await using (var body = await Web.Open(URL.Download(service, item.Version, item.Name ?? "")))
        {
            byte[] buffer = new byte[1 << 16];
            for (int read; (read = await body.ReadAsync(buffer).AsTask().WaitAsync(StallTimeout)) > 0; Interlocked.Add(ref _received, read))
                packed.Write(buffer, 0, read);
        }
        // A truncated item decompresses without error, and once stored it would count as installed.
        if (packed.Length < item.Size) throw new InvalidDataException($"{item.Size - packed.Length} bytes of \"{item.Name}\" are missing");
        AssetManager.UpdateResource(item.Name ?? "", Gzip.UnZip(packed.ToArray()), item.Version);
    }

    void RefreshDownLoadInfo()
    {
        long received = Interlocked.Read(ref _received);
        ProcessInfo.Text = string.Format(PreludeText.DownLoadInfotext, GetUnitShow(received, received), GetUnitShow(received, _total));
        ProcessImg.FillAmount = _total == 0 ? 1 : (float)received / _total;
    }

    /// <summary>Formats a size in the unit that suits the downloaded amount, so that both numbers on the line share one unit.</summary>
    public static string GetUnitShow(long download, long size) => download switch
    {
        > (long)_megabyte => $"{size / _megabyte:F2}MB",
        > (long)_kilobyte => $"{size / _kilobyte:F1}KB",
        _ => $"{size}B",
    };
}

/// <summary>Shows why the services are closed.</summary>
public partial class ShutDownPanel : Widget
{
    [Stored] Button _confirmBtn;
    [Stored] Label _content;

    protected override void OnWake()
    {
        base.OnWake();
        _confirmBtn.Clicked.Add(Hide);
    }

    public void Display(string content)
    {
        Show();
        _content.Text = content;
    }
}

/// <summary>Shows on the update screen that a service is unreachable.</summary>
public partial class LogoPanel : Widget, INotifierEventListener
{
    public NotifierEventType AttentionEvents => NotifierEventType.NetRequestFailed;

    public void DispatchEvent(NotifierEvent e) => SimpleMsgBox.Instance.DisplayNetException(Logic.LoginInfo.UpdateUrl);
}
