using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>One player on the ladder.</summary>
public sealed partial class RankBoardItem : Widget
{
    [Stored] Image _rankBkg;
    [Stored] Label _rank;
    [Stored] Image _rankIcon;
    [Stored] PlayerHead _head;
    [Stored] Label _name;
    [Stored] Image _danIcon;
    [Stored] Label _romanSuffix;
    [Stored] Image[] _starIcons = [];
    [Stored] Label _starCount;
    [Stored] Button _watchBtn;

    /// <summary>Of the name: the player's own, and everybody else's.</summary>
    [Stored] Color _ownColor, _otherColor;

    DuelRankedCfg Cfg => Helper.getCfg<DuelRankedCfg>(AssetRoot);

    protected override void OnCreate() => _watchBtn.Clicked.Add(OnWatchBtnClick);

    /// <param name="rank">Counted from 1.</param>
    public void Display(RankInfo rankInfo, int rank)
    {
        _rank.Text = $"{rank}";
        _rankBkg.Sprite = Cfg.RankBkgs[(rank - 1) % Cfg.RankBkgs.Length].LoadSprite(AssetRoot);
        _watchBtn.Get<Image>()!.Sprite = Cfg.WatchBkgs[(rank - 1) % Cfg.WatchBkgs.Length].LoadSprite(AssetRoot);
        bool hasMedal = rank <= Cfg.RankIcons.Length;
        _rankIcon.Object.IsActive = hasMedal;
        if (hasMedal) _rankIcon.Sprite = Cfg.RankIcons[rank - 1].LoadSprite(AssetRoot);
        _watchBtn.Object.IsActive = rank <= Cfg.WatchMaxRank;
        RefreshPlayerInfo(rankInfo.PlayerId);
        RefreshDan(Helper.getCfg<DuelDanCfgs>(AssetRoot).CalculateDan(rankInfo.Score));
    }

    public void RefreshPlayerInfo(long playerId)
    {
        _head.Display(playerId);
        _name.Color = playerId == Player.Current.PlayerId ? _ownColor : _otherColor;
    }

    public void RefreshDan(Dan dan)
    {
        _danIcon.Sprite = Helper.getCfg<DuelDanCfgs>(AssetRoot)[dan.Type]!.DanIcon.LoadSprite(AssetRoot);
        _romanSuffix.Text = dan.RomanSuff;
        DanStars.Show(_starIcons, _starCount, dan, AssetRoot, kingStars: 0);
    }

    public void OnWatchBtnClick() => FlyTip.Refuse("暂未开放");
}
