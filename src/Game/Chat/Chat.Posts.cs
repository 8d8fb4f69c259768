using NetMsg.Chat;

namespace Kelvarin.Game;

// What the player publishes, within daily limits: posts in the friends circle and barrages in the square.
partial class Chat
{
    /// <summary>Newest first.</summary>
    readonly List<FriendCircleInfo> _circleInfos = [];
    int _barrageCount = -1, _circleTimes;
    bool _stillHasCircleData;

    public int CircleInfosCount => _circleInfos.Count;

    static int CirclePageNum => Cfg.CirclePageNum;

    /// <summary>The number of posts left today.</summary>
    public async CoroutineTask<int> GetCircleTimesAsync()
    {
        if (_rooms is null) await Gate.SendAsync(new GetChatInfoQ());
        return _circleTimes;
    }

    /// <summary>Loads the posts from this offset on, unless they are loaded; 0 starts afresh.</summary>
    public async CoroutineTask RefrehCircleAsync(int offset)
    {
        if (offset == 0)
        {
            _circleInfos.Clear();
            _stillHasCircleData = true;
        }
        if (!_stillHasCircleData || offset < _circleInfos.Count) return;
        await Gate.SendAsync(new GetFriendCircleQ(Gate.ServerTime, offset, CirclePageNum));
    }

    /// <param name="content">The post's text.</param>
    /// <param name="batteryRwd">The stamina that a post earns.</param>
    public void SendFriendCircle(string content, int batteryRwd)
    {
        _circleTimes--;
        _circleInfos.Insert(0, new(Player.Current.PlayerId, content, Gate.ServerTime));
        Gate.Send(new SendFriendCircleQ(content));
        Player.Current.ModifyStamina(batteryRwd);
    }

    /// <summary>Index 0 is the newest post; null outside the list.</summary>
    public FriendCircleInfo? GetCircleInfoByIndex(int index) => _circleInfos.ElementAtOrDefault(index);

    /// <summary>Posts that were published since the first page shift the server's list, so a page may repeat loaded ones.</summary>
    void AddCirclePage(List<FriendCircleInfo> page)
    {
        _circleInfos.AddRange([.. page.Where(post => !_circleInfos.Exists(known => IsSame(known, post))).OrderByDescending(p => p.Time)]);
        _stillHasCircleData = page.Count == CirclePageNum;

        static bool IsSame(FriendCircleInfo a, FriendCircleInfo b) => (a.PlayerId, a.Time, a.Content) == (b.PlayerId, b.Time, b.Content);
    }

    /// <summary>The number of shots left today.</summary>
    public async CoroutineTask<int> GetBarrageCountAsync()
    {
        if (_barrageCount < 0) await Gate.SendAsync(new GetChatInfoQ());
        return _barrageCount;
    }

    public async CoroutineTask<List<BarrageInfo>> GetBarrageAsync() => (await Gate.SendAsync(new GetBarrageQ())).Barrages;

    public void LaunchBarrageReq(BarrageInfo info)
    {
        _barrageCount--;
        Gate.Send(new LaunchBarrageQ(info));
    }

    public void BulletHitNone()
    {
        _barrageCount--;
        Gate.Send(new HitNoneQ());
    }

    /// <summary>Returns the diamonds won, which have been booked.</summary>
    public async CoroutineTask<int> BulletHitReward()
    {
        _barrageCount--;
        return (await Gate.SendAsync(new HitRewardQ())).Diamond;
    }
}
