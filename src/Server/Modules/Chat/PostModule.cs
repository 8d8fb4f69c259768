using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>A player's latest posts in the friends circle, oldest first.</summary>
sealed partial class PlayerPosts
{
    [Stored] public List<DatedText> Posts = [];
}

/// <summary>The latest barrages of all players, oldest first.</summary>
sealed partial class Barrages
{
    [Stored] public List<Barrage> Latest = [];
}

[Stored]
readonly partial record struct Barrage(int ShapeId, string Text, int Time);

/// <summary>The friends circle and the barrage square.</summary>
sealed class PostModule : Module
{
    const int MaxPosts = 60, MaxPerReply = 50, BarragesPerReply = 20, MaxPlayerBarrages = 12, BarrageLife = 3 * 86400, MaxDiamonds = 5;

    public int PostsLeft(Player player) => Math.Max(0, Table<ChatCfg>().DailyCircleTimes - player.Get<PlayerChat>().PostsToday);

    public int ShotsLeft(Player player) => Math.Max(0, Table<ChatCfg>().DailyBarrageTimes - player.Get<PlayerChat>().ShotsToday);

    /// <summary>What was written while the clock was ahead would stay on top until that day.</summary>
    public override void LimitWaits(Player player)
    {
        var posts = player.Get<PlayerPosts>().Posts;
        for (int i = 0; i < posts.Count; i++) posts[i] = posts[i].Correct(World.Now);
    }

    public override void OnNewDay(Player player) => (player.Get<PlayerChat>().PostsToday, player.Get<PlayerChat>().ShotsToday) = (0, 0);

    /// <summary>The request's time is ignored: a clock that lags or was set back would hide the newest posts.</summary>
    public GetFriendCircleP GetPosts(Player player, GetFriendCircleQ request)
    {
        var posts =
            from authorId in player.Get<PlayerPhone>().Friends.Prepend(player.Id)
            from post in PostsOf(authorId)
            orderby post.Time descending
            select new FriendCircleInfo(authorId, post.Text, post.Time);
        return new([.. posts.Skip(request.Offset).Take(Math.Min(request.Number, MaxPerReply))]);
    }

    /// <summary>Newest first.</summary>
    IEnumerable<DatedText> PostsOf(long authorId) => Bots.Find(authorId) is { } bot
        ? BotTexts.PostsOf(bot, World.Clock.GetLocalNow())
        : Enumerable.Reverse(World.State.Get<PlayerPosts>(authorId).Posts);

    public void Post(Player player, SendFriendCircleQ request)
    {
        string text = PlayerText.Sanitize(request.Content, ChatLimits.Post);
        if (text == "" || PostsLeft(player) == 0) return;
        player.Get<PlayerChat>().PostsToday++;
        var posts = player.Get<PlayerPosts>().Posts;
        posts.Add(new(text, World.Now));
        if (posts.Count > MaxPosts) posts.RemoveAt(0);
        World.Grant(player, new(RewardType.Stamina, [], World.Module<ChatModule>().LimitsOf(player).BatteryRwdNum));
    }

    /// <summary>The players' barrages, newest first, alternating with those of bots.</summary>
    public GetBarrageP GetBarrages(Player _, GetBarrageQ __)
    {
        var written = new Stack<Barrage>(World.State.Get<Barrages>(0).Latest
            .Where(barrage => Math.Abs(World.Now - barrage.Time) < BarrageLife));
        var decks = World.State.Get<TextDecks>(0);
        var barrages = new List<BarrageInfo>();
        while (barrages.Count < BarragesPerReply)
        {
            if (written.TryPop(out var barrage)) barrages.Add(new(barrage.ShapeId, barrage.Text));
            barrages.Add(new(World.Random.Next((int)BubbleType.End), decks.Draw(World.Random, "barrages", BotTexts.Barrages)));
        }
        return new(barrages);
    }

    public void Launch(Player player, LaunchBarrageQ request)
    {
        string text = PlayerText.Sanitize(request.Info.Barrage, ChatLimits.Barrage);
        if (!TakeShot(player) || text == "" || request.Info.ShapeId is < 0 or >= (int)BubbleType.End) return;
        var latest = World.State.Get<Barrages>(0).Latest;
        latest.Add(new(request.Info.ShapeId, text, World.Now));
        if (latest.Count > MaxPlayerBarrages) latest.RemoveAt(0);
    }

    public void Miss(Player player, HitNoneQ _) => TakeShot(player);

    public HitRewardP HitDiamond(Player player, HitRewardQ _)
    {
        if (!TakeShot(player)) return new(0);
        int diamonds = World.Random.Next(1, MaxDiamonds + 1);
        World.Grant(player, new(RewardType.Diamond, [], diamonds));
        return new(diamonds);
    }

    bool TakeShot(Player player)
    {
        if (ShotsLeft(player) == 0) return false;
        player.Get<PlayerChat>().ShotsToday++;
        return true;
    }
}
