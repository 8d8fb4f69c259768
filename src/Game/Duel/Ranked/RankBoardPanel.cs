using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The ladder. The next page is loaded when the list's end comes near.</summary>
public sealed partial class RankBoardPanel : Widget
{
    const int _pageNum = 20;

    [Stored] Button _backBtn;
    [Stored] ListView _loopList;

    bool _stillHasRank = true, _isLoading;
    List<RankInfo> _gameRanks = [];

    protected override void OnCreate() => _backBtn.Clicked.Add(Hide);

    protected override void OnWake()
    {
        _loopList.Begin<RankBoardItem>(0, (item, index) => item.Display(_gameRanks[index], index + 1));
        _loopList.EndNear.Add(LoadMore);
    }

    public override async void Show()
    {
        base.Show();
        await Load(offset: 0);
        _loopList.SetCount(_gameRanks.Count);
        _loopList.Refresh();
    }

    async void LoadMore()
    {
        if (_isLoading || !_stillHasRank || Player.Instance is null) return;
        await Load(_gameRanks.Count);
        _loopList.SetCount(_gameRanks.Count, resetPosition: false);
    }

    async CoroutineTask Load(int offset)
    {
        _isLoading = true;
        _gameRanks = await Player.Current.Card.GetRankedGameRanksAsync(offset, _pageNum).While(this);
        _isLoading = false;
        _stillHasRank &= _gameRanks.Count - offset >= _pageNum;
    }
}
