using NetMsg.WishMission;

namespace Kelvarin.Game;

partial class Player
{
    public WishMission WishMission { get; } = new();
}

/// <summary>Missions of the story's characters, and gifts to pass on to them.</summary>
public sealed class WishMission() : ServerModule(ModuleEnum.WishMission)
{
    HashSet<int>? _tasks, _gifts;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        // Later on this side knows better than a copy that was under way.
        if (msg is GetWishMissionsP all && _tasks is null) (_tasks, _gifts) = ([.. all.Missions], [.. all.Gifts]);
    }

    public async CoroutineTask<HashSet<int>> GetTasksAsync()
    {
        if (_tasks is null) await Gate.SendAsync(new GetWishMissionsQ());
        return _tasks!;
    }

    public async CoroutineTask<HashSet<int>> GetGiftsAsync()
    {
        if (_gifts is null) await Gate.SendAsync(new GetWishMissionsQ());
        return _gifts!;
    }

    /// <summary>The server has given it.</summary>
    public async CoroutineTask AddGift(int giftId) => (await GetGiftsAsync()).Add(giftId);

    public void RemoveGift(int giftId) => _gifts?.Remove(giftId);

    public async CoroutineTask AddWishMissionP(int missionId)
    {
        (await GetTasksAsync()).Add(missionId);
        Gate.Send(new AddWishMissionQ(missionId));
    }

    /// <summary>Books the rewards. Returns false for a mission that isn't there, such as one that has been completed before.</summary>
    public async CoroutineTask<bool> CompleteWishMission(int missionId, WishMissionCfg cfg)
    {
        if (!(await GetTasksAsync()).Remove(missionId)) return false;
        if (!(await Gate.SendAsync(new CompleteWishMissionQ(missionId))).Success) return false;
        foreach (var reward in cfg.Rewards)
            if (reward.ToCompound() is { } given) Player.Current.AddReward(given);
        return true;
    }
}
