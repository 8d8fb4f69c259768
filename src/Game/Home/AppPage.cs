namespace Kelvarin.Game;

/// <summary>A page of apps, or the dock.</summary>
public partial class AppPage : AssetNodeWidget
{
    /// <summary>Holds the places.</summary>
    [Stored] public Transform MyPosition;

    /// <summary>Its places in order.</summary>
    public List<PageBox> Boxs { get; } = [];

    /// <param name="isSlide">Swiping on one of its icons turns the pages.</param>
    public void Initialize(int count, bool isSlide)
    {
        while (Boxs.Count < count)
        {
            var box = this.Instantiate<PageBox>(MyPosition.Object);
            box.Object.IsActive = true;
            box.Initialize(isSlide);
            Boxs.Add(box);
        }
    }

    /// <summary>Fills it with those of the apps that are installed, and takes them out of that set.</summary>
    public void Initialize(int count, int[] ids, HashSet<int> installedApps, bool isSlide)
    {
        Initialize(count, isSlide);
        foreach (var (place, id) in PageLayout.Fill(count, ids, installedApps)) Boxs[place].SetApp(id);
    }

    /// <summary>False when it is full.</summary>
    public bool InstallNewApp(int id)
    {
        if (Boxs.Find(box => box.IsFree) is not { } free) return false;
        free.SetApp(id);
        return true;
    }

    public bool RemoveApp(int appId)
    {
        if (GetAppPageBox(appId) is not { } found) return false;
        found.SetApp(0);
        return true;
    }

    public PageBox? GetAppPageBox(int id) => Boxs.Find(box => box.AppId == id);

    public bool Contains(int appId) => GetAppPageBox(appId) is not null;

    /// <summary>True when one of its icons is of that kind.</summary>
    public bool SetNotice(int appType, bool set) => Boxs.Exists(box => box.SetNotice(appType, set));

    public int[] GetSaveInfo() => [.. Boxs.Select(box => box.AppId)];

    public void ShowAnchor()
    {
        foreach (var box in Boxs) box.ShowAnchor();
    }

    public void HideAnchor()
    {
        foreach (var box in Boxs) box.HideAnchor();
    }
}
