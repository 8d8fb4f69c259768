namespace Kelvarin.Game;

/// <summary>The page that tells what the next level brings to the app store.</summary>
public partial class AppStoreInfoWidget : Widget
{
    [Stored] Label _desc, _extension;
    [Stored] UpgradeManager _manager;

    public override void Show()
    {
        base.Show();
        _desc.Text = string.Format(_manager.StrCfg.SysUpgradeAppStoreExtension, _manager.NextLevel);
        _extension.Text = _manager.NextStep?.AppstoreDesc ?? _manager.StrCfg.Null;
    }
}
