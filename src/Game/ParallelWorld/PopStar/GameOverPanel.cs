using NetMsg.ParallelWorld;

namespace Kelvarin.Game;

/// <summary>The end of a star game: the player's score and the ranking, which loads further pages when its end comes near.</summary>
public partial class GameOverPanel : Widget
{
    const int _pageNum = 10;

    [Stored] ListView _loopList;
    [Stored] PlayerHead _selfHead;
    [Stored] Label _selfScore, _selfRank, _adTimes, _lowerRwdHint;
    [Stored] Button _adBtn, _quitBtn;

    readonly List<RankInfo> _ranks = [];

    /// <summary>Whether the last page was full.</summary>
    bool _stillHasRank;
    bool _isLoading;

    PopStarCfg StarCfg => Helper.getCfg<PopStarCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _loopList.Begin<PopStarRankItem>(0, (row, index) => row.Display(_ranks[index].PlayerId, _ranks[index].Score, index + 1));
        _loopList.EndNear.Add(LoadMore);
        _quitBtn.Clicked.Add(OnQuitBtnClick);
        _lowerRwdHint.Text = string.Format(StarCfg.RewardHintFmt, StarCfg.RewardLevel, StarCfg.RewardNum);
    }

    /// <param name="curScore">The score of the game that has just ended.</param>
    public async void Display(int curScore)
    {
        Show();
        RefreshSelfInfo(curScore);
        _selfRank.Object.IsActive = false;
        _ranks.Clear();
        _stillHasRank = false;
        _loopList.SetCount(0);
        var refresh = this.BeginRefresh();
        var record = await Player.Current.ParallelWorld.GetPopStarAsync().While(refresh);
        _adBtn.Object.IsActive = record.AdTimes > 0;
        _adTimes.Text = $"{record.AdTimes}";

        int limit = Math.Min(_pageNum, StarCfg.RankLimit);
        AddPage(await record.GetRangeRanks(0, limit).While(refresh), limit);
        _loopList.SetCount(_ranks.Count);
        _loopList.Refresh();
        _selfRank.Object.IsActive = record.Rank > 0;
        _selfRank.Text = string.Format(StarCfg.OwnRankFmt, record.Rank);
    }

    void AddPage(List<RankInfo?> page, int limit)
    {
        _stillHasRank = page.Count >= limit;
        _ranks.AddRange(page.OfType<RankInfo>());
    }

    public override void Hide()
    {
        base.Hide();
        _ranks.Clear();
    }

    async void LoadMore()
    {
        if (_isLoading || !_stillHasRank || _ranks.Count >= StarCfg.RankLimit || Player.Instance is null) return;
        _isLoading = true;
        var record = await Player.Current.ParallelWorld.GetPopStarAsync();
        int shown = _ranks.Count, limit = Math.Min(_pageNum, StarCfg.RankLimit - shown);
        var page = await record.GetRangeRanks(shown, limit);
        // The cache has been emptied since: the rows above are out of date too.
        var newer = record.CheckRangeSync(0, shown) ? await record.GetRangeRanks(0, shown) : null;
        _isLoading = false;
        // Closed, or closed and opened again, in the meantime.
        if (IsDestroyed || _ranks.Count != shown || shown == 0) return;
        if (newer is not null)
        {
            _ranks.Clear();
            _ranks.AddRange(newer.OfType<RankInfo>());
        }
        AddPage(page, limit);
        _loopList.SetCount(_ranks.Count, resetPosition: false);
        _loopList.Refresh();
    }

    void RefreshSelfInfo(int score)
    {
        _selfScore.Text = $"{score}";
        _selfHead.Display(Player.Current.PlayerId);
    }

    void OnQuitBtnClick()
    {
        Hide();
        FrameStack.Backrack();
    }
}
