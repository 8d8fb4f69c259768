namespace Kelvarin.Game;

/// <summary>The page that lists the phone's themes.</summary>
public partial class ThemePanel : Frame
{
    [Stored] ToggleGroup _itemParent;

    FreeUsedList<ThemeItem> _freeUsedList = null!;

    protected override void OnCreate() => _freeUsedList = this.CreatePool<ThemeItem>(item => item.Initialize(_itemParent));

    public override void Show()
    {
        base.Show();
        SetManager.Instance?.SetTitle(Helper.getCfg<StringCfg>(AssetRoot).SetThemeTitle);

        int current = Player.Current.Setting.ThemeId;
        _freeUsedList.Recycle();
        foreach (var theme in Helper.getCfg<ThemeCfgs>(AssetRoot).Table)
            _freeUsedList.Alloc(_itemParent.Object).Display(theme, isOn: theme.Id == current);
    }
}
