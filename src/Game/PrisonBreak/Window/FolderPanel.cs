using System.Collections.Specialized;

namespace Kelvarin.Game;

/// <summary>The folders. A tap opens an unlocked one, and asks for the password of another.</summary>
public partial class FolderPanel : Frame
{
    [Stored] FilePanel _filePanel;

    PrisonBreakManager _manager = null!;

    /// <summary>By folder, from id 1.</summary>
    readonly List<IconItem> _folderIcons = [];

    PrisonFolderCfgs Folders => Helper.getCfg<PrisonFolderCfgs>(AssetRoot);

    protected override void OnCreate() => _manager = Object.GetInParents<PrisonBreakManager>()!;

    public override async void Show()
    {
        base.Show();
        var state = await Player.Current.PrisonBreak.GetFolderStateAsync().While(this.BeginRefresh());
        // Closed while the folders were loading, or shown twice.
        if (!IsVisible || _folderIcons.Count > 0) return;
        foreach (var folder in Folders.Table)
        {
            var icon = _manager.IconList.Alloc(Object);
            _folderIcons.Add(icon);
            Display(icon, folder, folder.Unlock || IsOpen(state, folder));
        }
    }

    static bool IsOpen(BitVector32 state, PrisonFolderCfg folder) => state[1 << folder.Id];

    void Display(IconItem icon, PrisonFolderCfg folder, bool isOpen)
    {
        icon.DisplayFolder(folder, isOpen);
        icon.Clicked.Clear();
        icon.Clicked.Add(isOpen ? () => _filePanel.ShowFiles(folder) : () => _manager.MessageBox.DisplayDecode(folder));
    }

    public override void Hide()
    {
        base.Hide();
        foreach (var icon in _folderIcons) _manager.IconList.Free(icon);
        _folderIcons.Clear();
    }

    /// <summary>The folder's password has been solved.</summary>
    public void UnlockFolder(int folderId)
    {
        Player.Current.PrisonBreak.ReqUnLock(folderId);
        if (folderId <= _folderIcons.Count) Display(_folderIcons[folderId - 1], Folders[folderId]!, isOpen: true);
    }
}
