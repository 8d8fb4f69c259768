namespace Kelvarin.Game;

/// <summary>The three tabs that branch from the level emblem. Each has an image, and a highlight as its first child.</summary>
public partial class UpgradeTree : Widget
{
    const float UnselectedAlpha = 0.5f;

    [Stored] TabBar _upgradeTab;
    [Stored] TabItem _lvTab;
    [Stored] Label _nextLvlText;
    [Stored] UpgradeManager _manager;

    protected override void OnCreate()
    {
        _upgradeTab.OnSelected = tab => Highlight(tab, isSelected: true);
        _upgradeTab.OnUnSelected = tab => Highlight(tab, isSelected: false);
    }

    /// <summary>The app always opens on the level tab.</summary>
    protected override void OnEnable()
    {
        _upgradeTab.NotifySelected(_lvTab);
        RefreshNextLvlText();
    }

    public void RefreshNextLvlText() => _nextLvlText.Text = string.Format(_manager.StrCfg.LevelNoDot, _manager.NextLevel);

    static void Highlight(TabItem tab, bool isSelected)
    {
        var image = tab.Get<Image>()!;
        image.Color = image.Color with { A = isSelected ? 1 : UnselectedAlpha };
        tab.Object.Child(0).IsActive = isSelected;
    }
}
