using Protocol.HTTP;

namespace Script.UI.Login.Bulletin;

/// <summary>An update's bulletin: title, date, text and pictures. Pictures are downloaded when first shown.</summary>
public partial class BulletinPanel : Widget
{
    [Stored] HistoryPanel _historyPanel;
    [Stored] BulletinTopArea _topArea;

    /// <summary>Holds a thumbnail for each picture.</summary>
    [Stored] ToggleGroup _itemGroup;
    [Stored] Button _historyBtn, _confirmBtn;
    [Stored] Label _content, _time, _title;

    readonly ActionAwaiter _awaiter = new();
    readonly List<BulletinItem> _bulletinItems = [];
    FreeUsedList<BulletinItem> _freeUsedList = null!;

    /// <summary>Awaited until the player has read it.</summary>
    public ActionAwaiter ClickAction => _awaiter;

    protected override void OnWake()
    {
        base.OnWake();
        _freeUsedList = new(this, CreateBulletinItem);
        _topArea.Initialize(this);
        _confirmBtn.Clicked.Add(OnConfirmBtnClick);
        _historyBtn.Clicked.Add(() => _historyPanel.Show());
    }

    public BulletinItem CreateBulletinItem() => this.Instantiate<BulletinItem>(null).Initialize(this);

    public async void Display(AssetUpdateLog updateInfo)
    {
        Show();
        var refresh = this.BeginRefresh();
        string[] pictures = updateInfo.Pictures.Split(';', StringSplitOptions.RemoveEmptyEntries);
        string[] names = Array.ConvertAll(pictures, picture => picture["spr.".Length..]);
        (_content.Text, _title.Text) = (updateInfo.Content, updateInfo.Title);
        _time.Text = TimerManager.GetDateTime(updateInfo.Version).ToString("yyyy/MM/dd");

        _freeUsedList.Recycle();
        _bulletinItems.Clear();
        _topArea.Clear();
        foreach (string _ in pictures)
        {
            var item = _freeUsedList.Alloc();
            item.Object.SetParent(_itemGroup.Object);
            item.Group = _itemGroup;
            _bulletinItems.Add(item);
        }
        var waiter = new AsyncCompletedWaiter(pictures.Length);
        for (int i = 0; i < pictures.Length; i++) DownloadPicture(i, pictures[i], names[i], updateInfo.Version, refresh, waiter);
        await waiter.While(refresh);
        _topArea.Display(names);
    }

    async void DownloadPicture(int index, string picture, string nudePicture, long version, AwaitScope refresh, AsyncCompletedWaiter waiter)
    {
        try
        {
            await Task.Run(() => Fetch(picture, version)).While(refresh);
        }
        catch (HttpRequestException e)
        {
            Web.Fail(e);
            return;
        }
        _bulletinItems[index].Display(nudePicture, index);
        waiter.Signal();
    }

    static async Task Fetch(string picture, long version)
    {
        if (AssetManager.GetResourceUpdateTime(picture) == version) return;
        AssetManager.UpdateResource(picture, Gzip.UnZip(await Web.Get(URL.Download(Logic.LoginInfo.UpdateUrl, version, picture))), version);
    }

    public void OnConfirmBtnClick()
    {
        Hide();
        _historyPanel.Hide();
        _awaiter.Invoke();
    }

    /// <summary>Called when another picture has scrolled to the middle.</summary>
    public void OnSlideBulletin(int index) => _bulletinItems[index].IsOn = true;

    /// <summary>Called when a thumbnail is selected.</summary>
    public void OnClickBulletin(int index) => _topArea.ResetBulletin(index);
}
