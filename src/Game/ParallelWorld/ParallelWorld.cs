using NetMsg.App;
using NetMsg.ParallelWorld;

namespace Kelvarin.Game;

partial class Player
{
    public ParallelWorld ParallelWorld { get; } = new();
}

/// <summary>
/// The cycle of the parallel world: eggs, a bottle, a wait, other players' bottles. The server decides each step. When it refuses one, the
/// next <see cref="GetParallelWorldAsync"/> asks for the true state.
/// </summary>
public sealed partial class ParallelWorld() : ServerModule(ModuleEnum.ParallelWorld, AppType.ParallelWorld)
{
    bool _isInitialize;
    PopStar? _popStar;

    public ParallelWorldState State { get; set; }

    /// <summary>The server time, in seconds, at which the current wait ends.</summary>
    public int CoolTime { get; set; }

    /// <summary>Redraws of the theme that are left.</summary>
    public int ThemeTimes { get; set; }

    /// <summary>Bottles that can still be drawn.</summary>
    public int MatchTimes { get; set; }

    static ParallelWorldCfg Cfg => Player.Current.Cfg<ParallelWorldCfg>();

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is not GetParallelWorldP world) return;
        (State, CoolTime, ThemeTimes, MatchTimes) = (world.State, world.CoolTime, world.ThemeTimes, world.MatchTimes);
        _isInitialize = true;
    }

    /// <summary>A new level adds the growth of its limits.</summary>
    public override void OnUpgrade(int newLevel)
    {
        if (!_isInitialize) return;
        ThemeTimes += Cfg.GetChangeThemeTimes(newLevel) - Cfg.GetChangeThemeTimes(newLevel - 1);
        MatchTimes += Cfg.GetCheckTimes(newLevel) - Cfg.GetCheckTimes(newLevel - 1);
    }

    /// <summary>Returns this model, loaded and with a wait that is over ended.</summary>
    public async CoroutineTask<ParallelWorld> GetParallelWorldAsync()
    {
        if (!_isInitialize) await Gate.SendAsync(new GetParallelWorldQ());
        bool isOver = Gate.ServerTime > CoolTime;
        if (State == ParallelWorldState.WaitToMake && isOver) State = ParallelWorldState.Reward;
        else if (State == ParallelWorldState.WaitToMatch && isOver) State = ParallelWorldState.Match;
        else if (State == ParallelWorldState.ConfirmReward)
        {
            await GetSignRewardAsync();
            State = ParallelWorldState.Make;
        }
        return this;
    }

    /// <summary>Collects the eggs, which the server pushes. If only the second step fails, the next load repeats it.</summary>
    public async CoroutineTask<ChangeStateResult> SignInAsync()
    {
        var result = await ChangeToConfirmAsync();
        if (result == ChangeStateResult.StateError) return result;
        State = ParallelWorldState.ConfirmReward;
        result = await GetSignRewardAsync();
        if (result != ChangeStateResult.StateError) State = ParallelWorldState.Make;
        return result;
    }

    public async CoroutineTask<ChangeStateResult> ChangeToConfirmAsync() => Check((await Gate.SendAsync(new ChangeToConfirmQ())).Result);

    ChangeStateResult Check(ChangeStateResult result)
    {
        if (result != ChangeStateResult.Success) _isInitialize = false;
        return result;
    }

    public async CoroutineTask<ChangeStateResult> GetSignRewardAsync()
    {
        var result = Check((await Gate.SendAsync(new GetMatchRewardQ())).Result);
        if (result != ChangeStateResult.Success) return result;
        int level = Math.Max(App.DefaultLevel, Player.Current.AppSets.GetAppLevelByCfgId((int)AppType.ParallelWorld));
        (ThemeTimes, MatchTimes) = (Cfg.GetChangeThemeTimes(level), Cfg.GetCheckTimes(level));
        return result;
    }

    public async CoroutineTask<ChangeStateResult> ChangeToRewardAsync()
    {
        var result = Check((await Gate.SendAsync(new ChangeToRewardQ())).Result);
        if (result == ChangeStateResult.Success) State = ParallelWorldState.Reward;
        return result;
    }

    public async CoroutineTask<ChangeStateResult> SendDriftBottleAsync(int theme, string info)
    {
        var result = Check((await Gate.SendAsync(new SendDriftBottleQ(theme, info))).Result);
        if (result == ChangeStateResult.Success) BeginWait(ParallelWorldState.WaitToMatch);
        return result;
    }

    public async CoroutineTask<ChangeStateResult> CancelDriftBottleAsync()
    {
        var result = Check((await Gate.SendAsync(new CancelMakeBottleQ())).Result);
        if (result == ChangeStateResult.Success) BeginWait(ParallelWorldState.WaitToMake);
        return result;
    }

    void BeginWait(ParallelWorldState state) => (State, CoolTime) = (state, Cfg.BottleWait.Begin(Gate.ServerTime));

    /// <summary>Draws a bottle, which costs one of <see cref="MatchTimes"/>.</summary>
    public async CoroutineTask<GetDriftBottleP> GetDriftBottleAsync()
    {
        MatchTimes--;
        var reply = await Gate.SendAsync(new GetDriftBottleQ());
        if (reply.Result != GetDriftBottleResult.Success) _isInitialize = false;
        return reply;
    }

    /// <summary>The caller checks <see cref="ThemeTimes"/> and draws the new theme.</summary>
    public void ChangeThemeReq()
    {
        ThemeTimes--;
        Gate.Send(new ChangeThemeQ());
    }

    /// <summary>Returns the record of the star game, loading it first if needed.</summary>
    public async CoroutineTask<PopStar> GetPopStarAsync()
    {
        if (_popStar is not null) return _popStar;
        var reply = await Gate.SendAsync(new GetPopStarQ());
        return _popStar ??= new(reply, Player.Current.Cfg<PopStarCfg>());
    }
}
