namespace Kelvarin.Game;

/// <summary>The page that tells what the next level brings to the phone app.</summary>
public partial class PhoneInfoWidget : Widget
{
    [Stored] Label _desc, _extension;
    [Stored] UpgradeManager _manager;

    public override void Show()
    {
        base.Show();
        _desc.Text = string.Format(_manager.StrCfg.SysUpgradePhoneExtension, _manager.NextLevel);
        _extension.Text = _manager.NextStep?.PhoneDesc ?? _manager.StrCfg.Null;
    }
}
