namespace Kelvarin.Game;

/// <summary>The page with the settings of this machine: the system bar, music and sound.</summary>
public partial class SystemSettingsPanel : Frame
{
    [Stored] ScrollView _scrollRect;

    FreeUsedList<SystemSettingsItem> _freeList = null!;

    protected override void OnCreate() => _freeList = this.CreatePool<SystemSettingsItem>();

    public override void Show()
    {
        base.Show();
        _freeList.Recycle();
        foreach (var setting in Helper.getCfg<SetCfg>(AssetRoot).SystemSettings)
            _freeList.Alloc(_scrollRect.Content!.Object).Display(setting);
    }
}
