using NetMsg.App;
using NetMsg.ParallelWorld;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>
/// The parallel world's cycle: eggs, writing a bottle, waiting, reading others' bottles. A request that doesn't fit the player's state is
/// refused, after which the client asks for the true one.
/// </summary>
sealed class ParallelWorldModule : Module
{
    ParallelWorldCfg Cfg => Table<ParallelWorldCfg>();

    static int AppLevel(Player player) => player.Get<PlayerApps>().LimitLevelOf(AppType.ParallelWorld);

    public override void LimitWaits(Player player)
    {
        var world = player.Get<PlayerParallelWorld>();
        if (Cfg.BottleWait.Limit(ref world.CoolTime, World.Now)) player.Push(ToMessage(world));
        world.LastScoreAt = Math.Min(world.LastScoreAt, World.Now);
    }

    /// <summary>Returns the player's state after ending a wait that is over and adding what the app's new levels bring.</summary>
    PlayerParallelWorld Current(Player player)
    {
        var world = player.Get<PlayerParallelWorld>();
        if (Cooldown.IsOver(world.CoolTime, World.Now))
        {
            world.State = world.State switch
            {
                ParallelWorldState.WaitToMake => ParallelWorldState.Reward,
                ParallelWorldState.WaitToMatch => ParallelWorldState.Match,
                var state => state,
            };
        }

        int level = AppLevel(player);
        if (world.Level < level)
        {
            bool isFirst = world.Level == 0;
            world.ThemeTimes += Cfg.GetChangeThemeTimes(level) - (isFirst ? 0 : Cfg.GetChangeThemeTimes(world.Level));
            world.MatchTimes += Cfg.GetCheckTimes(level) - (isFirst ? 0 : Cfg.GetCheckTimes(world.Level));
            world.Level = level;
        }
        return world;
    }

    static GetParallelWorldP ToMessage(PlayerParallelWorld world) => new(world.State, world.CoolTime, world.ThemeTimes, world.MatchTimes);

    public GetParallelWorldP GetState(Player player, GetParallelWorldQ _) => ToMessage(Current(player));

    /// <summary>Moves from one state to the next, or changes nothing.</summary>
    ChangeStateResult Move(Player player, ParallelWorldState from, ParallelWorldState to)
    {
        var world = Current(player);
        if (world.State != from) return ChangeStateResult.StateError;
        world.State = to;
        if (to is ParallelWorldState.WaitToMake or ParallelWorldState.WaitToMatch) world.CoolTime = Cfg.BottleWait.Begin(World.Now);
        return ChangeStateResult.Success;
    }

    /// <summary>Refused without room for the eggs, which the client checks first.</summary>
    public ChangeToConfirmP SignIn(Player player, ChangeToConfirmQ _) =>
        World.Module<HatchModule>().HasRoomFor(player, Cfg.GetEggRewardNum(AppLevel(player)))
            ? new(Move(player, ParallelWorldState.Reward, ParallelWorldState.ConfirmReward))
            : new(ChangeStateResult.StateError);

    /// <summary>Grants the eggs and resets the counters.</summary>
    public GetMatchRewardP GetEggs(Player player, GetMatchRewardQ _)
    {
        var result = Move(player, ParallelWorldState.ConfirmReward, ParallelWorldState.Make);
        if (result != ChangeStateResult.Success) return new(result);
        int level = AppLevel(player);
        var world = player.Get<PlayerParallelWorld>();
        (world.ThemeTimes, world.MatchTimes) = (Cfg.GetChangeThemeTimes(level), Cfg.GetCheckTimes(level));
        World.Grant(player, new(NetMsg.Player.RewardType.Egg, [EggCfgs.UndefinedCfgId], Cfg.GetEggRewardNum(level)));
        return new(result);
    }

    public SendDriftBottleP Throw(Player player, SendDriftBottleQ request)
    {
        string text = PlayerText.Sanitize(request.Info, ParallelWorldCfg.MaxBottleLength);
        if (text == "" || request.Theme < 0 || request.Theme >= Cfg.Themes.Length) return new(ChangeStateResult.StateError);
        var result = Move(player, ParallelWorldState.Make, ParallelWorldState.WaitToMatch);
        if (result == ChangeStateResult.Success)
        {
            World.State.Get<BottleSea>(0).Throw(player.Id, request.Theme, text);
            World.Module<SettingModule>().CountAchievement(player, AchievementType.DriftBottleTimes);
        }
        return new(result);
    }

    public CancelMakeBottleP Cancel(Player player, CancelMakeBottleQ _) =>
        new(Move(player, ParallelWorldState.Make, ParallelWorldState.WaitToMake));

    /// <summary>Has no reply, so a refusal pushes the true state.</summary>
    public void ChangeTheme(Player player, ChangeThemeQ _)
    {
        var world = Current(player);
        if (world.State == ParallelWorldState.Make && world.ThemeTimes > 0) world.ThemeTimes--;
        else player.Push(ToMessage(world));
    }

    public GetDriftBottleP Draw(Player player, GetDriftBottleQ _)
    {
        var world = Current(player);
        if (world.State != ParallelWorldState.Match) return new(GetDriftBottleResult.StateError, null);
        if (world.MatchTimes <= 0) return new(GetDriftBottleResult.NoTimes, null);
        world.MatchTimes--;
        return new(GetDriftBottleResult.Success, DrawBottle(player, world));
    }

    /// <summary>Half of the draws bring a real player's bottle, as long as there is one that the player hasn't read.</summary>
    DriftBottleInfo DrawBottle(Player player, PlayerParallelWorld world)
    {
        var unread = World.State.Get<BottleSea>(0).Bottles
            .FindAll(bottle => bottle.PlayerId != player.Id && !world.ReadBottles.Contains(bottle.Id));
        if (unread.Count > 0 && World.Random.Next(2) == 0)
        {
            var bottle = unread[World.Random.Next(unread.Count)];
            world.Remember(bottle.Id);
            return new(bottle.PlayerId, World.FindProfile(bottle.PlayerId)?.Name ?? "", bottle.Theme, bottle.Text);
        }

        // Whoever reads a bottle may call its sender. Late at night, those who pick up have too few bottles.
        bool enoughPickUp = BotBottles.Count(PicksUp) >= BotBottles.Length / 4;
        var (sender, theme, text) = World.State.Get<TextDecks>(0).Draw(World.Random, "bottles", BotBottles, enoughPickUp ? PicksUp : null);
        return new(sender.Id, sender.Name, theme, text);
    }

    bool PicksUp((Bot Sender, int Theme, string Text) bottle) => World.FindProfile(bottle.Sender.Id) is { IsOnline: true, IsIdle: true };

    /// <summary>Each bottle always has the same sender.</summary>
    (Bot Sender, int Theme, string Text)[] BotBottles => field ??=
    [
        .. Cfg.Themes.Index()
            .SelectMany(theme => BotTexts.Bottles[theme.Item].Select(text => (Theme: theme.Index, Text: text)))
            .Select((bottle, i) => (Bots.All[i * 7 % Bots.All.Count], bottle.Theme, bottle.Text)),
    ];

    public ChangeToRewardP Finish(Player player, ChangeToRewardQ _) =>
        new(Move(player, ParallelWorldState.Match, ParallelWorldState.Reward));

    [Command("ends the parallel world's current wait after a number of seconds")]
    public void BottleIn(Player player, int seconds)
    {
        var world = player.Get<PlayerParallelWorld>();
        world.CoolTime = World.Now + seconds;
        player.Push(ToMessage(world));
    }

    [Command("puts the player into a state of the parallel world without telling the client")]
    public void BottleState(Player player, ParallelWorldState state) => Current(player).State = state;
}
