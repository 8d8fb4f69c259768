namespace Kelvarin.Game;

/// <summary>Shows the rank that the player takes into a new season.</summary>
public sealed partial class InheritDanAnimPanel : AssetRootWidget
{
    [Stored] Image _danIcon, _grayDanIcon;
    [Stored] Label _danName, _starCount;
    [Stored] Image[] _stars = [];
    [Stored] Button _continueBtn;

    protected override void OnCreate() => _continueBtn.Clicked.Add(OnContinueClick);

    public void Display(Dan dan)
    {
        var cfgs = Helper.getCfg<DuelDanCfgs>(AssetRoot);
        var cfg = cfgs[dan.Type]!;
        _danIcon.Sprite = _grayDanIcon.Sprite = cfg.DanIcon.LoadSprite(AssetRoot);
        _danName.Text = cfg.DanName + dan.RomanSuff;
        _danName.Color = cfgs.NameColors[(int)cfg.StarType];
        DanStars.Show(_stars, _starCount, dan, AssetRoot);
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_rank_up");
    }

    public void OnContinueClick() => Object.Destroy();
}
