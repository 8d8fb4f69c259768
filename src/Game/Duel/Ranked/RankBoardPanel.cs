using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The ladder. The next page is loaded when a drag ends at the bottom of the list.</summary>
public sealed partial class RankBoardPanel : Widget
{
    const int _pageNum = 20;

    /// <summary>The share of the scroll range that counts as its bottom.</summary>
    const float BottomRange = 0.1f;

    [Stored] Button _backBtn;
    [Stored] ListView _loopList;

    bool _stillHasRank = true;
    List<RankInfo> _gameRanks = [];

    protected override void OnCreate() => _backBtn.Clicked.Add(Hide);

    protected override void OnWake()
    {
        _loopList.Begin<RankBoardItem>(0, (item, index) => item.Display(_gameRanks[index], index + 1));
        _loopList.DragEnded.Add(OnEndDrag);
    }

    public override async void Show()
    {
        base.Show();
        _gameRanks = await Player.Current.Card.GetRankedGameRanksAsync(0, _pageNum).While(this.BeginRefresh());
        _loopList.SetCount(_gameRanks.Count);
        _loopList.Refresh();
    }

    async void OnEndDrag()
    {
        if (!_stillHasRank || _loopList.VerticalNormalizedPosition > BottomRange) return;
        int count = _gameRanks.Count;
        _gameRanks = await Player.Current.Card.GetRankedGameRanksAsync(count, _pageNum).While(this.BeginRefresh());
        _stillHasRank = _gameRanks.Count - count >= _pageNum;
        _loopList.SetCount(_gameRanks.Count, resetPosition: false);
    }
}
