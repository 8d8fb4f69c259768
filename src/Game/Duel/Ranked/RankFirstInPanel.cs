namespace Kelvarin.Game;

/// <summary>The picture guide of the ranked page, shown on each visit until it has been read to its end.</summary>
public sealed partial class RankFirstInPanel : AssetRootWidget
{
    [Stored] Image _imgHint;
    [Stored] Button _nextBtn, _confirmBtn;

    int _index;

    string[] Pictures => Helper.getCfg<DuelRankedCfg>(AssetRoot).ImgHints;

    protected override void OnCreate()
    {
        _nextBtn.Clicked.Add(OnNextBtnClick);
        _confirmBtn.Clicked.Add(OnConfirmBtnClick);
    }

    public void Initialize()
    {
        _index = 0;
        RefreshImage();
        Show();
        _nextBtn.Object.IsActive = true;
        _confirmBtn.Object.IsActive = false;
    }

    /// <summary>Past the last picture the current one stays.</summary>
    public void RefreshImage()
    {
        if (_index >= Pictures.Length) return;
        _imgHint.Sprite = Pictures[_index].LoadSprite(AssetRoot);
        _imgHint.SetNativeSize();
    }

    public void OnNextBtnClick()
    {
        _index++;
        RefreshImage();
        bool isLast = _index + 1 >= Pictures.Length;
        _nextBtn.Object.IsActive = !isLast;
        _confirmBtn.Object.IsActive = isLast;
    }

    public void OnConfirmBtnClick()
    {
        Player.Current.Persistent.RankedFirstIn = false;
        Object.Destroy();
    }
}
