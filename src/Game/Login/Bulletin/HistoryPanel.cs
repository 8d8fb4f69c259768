using Protocol.HTTP;
using Script.AOT.Jsons;

namespace Script.UI.Login.Bulletin;

/// <summary>Earlier bulletins, the latest first. More are loaded when the list's end comes near.</summary>
public partial class HistoryPanel : Widget
{
    const int _pageCount = 12, _minUpdateId = 1;

    [Stored] ListView _loopList;
    [Stored] BulletinPanel _bulletinPanel;
    [Stored] Button _closeBtn;

    readonly List<AssetUpdateLog> _updateLogs = [];
    int _startId;
    bool _isLoading;

    protected override void OnWake()
    {
        base.OnWake();
        _startId = Database.FindMaxUpdateLogId();
        _loopList.Begin<HistoryItem>(0, OnGetItemByIndex);
        _loopList.EndNear.Add(() => Load(resetPosition: false));
        _closeBtn.Clicked.Add(Hide);
    }

    public override void Show()
    {
        base.Show();
        Load(resetPosition: true);
    }

    /// <summary>Loads one page at a time.</summary>
    async void Load(bool resetPosition)
    {
        if (_isLoading || _startId < _minUpdateId) return;
        _isLoading = true;
        await FillUpdateLog().While(this);
        _isLoading = false;
        _loopList.SetCount(_updateLogs.Count, resetPosition);
        _loopList.Refresh();
    }

    async Task FillUpdateLog()
    {
        try
        {
            for (int i = 0; i < _pageCount && _startId >= _minUpdateId && !IsDestroyed; i++, _startId--)
                _updateLogs.Add(Database.FindUpdateLog(_startId) ?? await Fetch(_startId));
        }
        catch (HttpRequestException e)
        {
            Web.Fail(e);
        }
        catch (System.Text.Json.JsonException e)
        {
            Log.Exception(e, $"The bulletin {_startId}");
        }
    }

    static async Task<AssetUpdateLog> Fetch(int id)
    {
        // Restarts local services that have died.
        Logic.Instance.SetLoginCfg(await Task.Run(LoginConfig.Load));
        byte[] answer = await Web.Get(URL.UpdateLog(Logic.LoginInfo.UpdateUrl, id));
        var log = new AssetUpdateLog(id, JsonRecords.Read<UpdateLog>(answer) ?? new());
        Database.InsertUpdateLog(log);
        return log;
    }

    void OnGetItemByIndex(HistoryItem item, int index)
    {
        var log = _updateLogs[index];
        item.Display(log);
        item.Clicked.Clear();
        item.Clicked.Add(() => OnHistoryClick(log));
    }

    void OnHistoryClick(AssetUpdateLog updateLog)
    {
        Hide();
        _bulletinPanel.Display(updateLog);
    }
}

/// <summary>The row of one bulletin.</summary>
public partial class HistoryItem : Button
{
    [Stored] Label _timeTxt, _titleTxt;

    public void Display(AssetUpdateLog updateLog)
    {
        _timeTxt.Text = TimerManager.GetDateTime(updateLog.Version).ToString("·yyyy/MM/dd");
        _titleTxt.Text = updateLog.Title;
    }
}
