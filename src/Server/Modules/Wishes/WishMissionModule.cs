/*
 * Tracks a player's open wish missions, the missions already rewarded and the gifts received. Add
 * opens a mission, and Complete closes it and grants its rewards through the world. Grant stores
 * rewards of type Gift in the set that GetAll reports.
 */
using NetMsg.WishMission;

namespace Kelvarin.Server;

[StoredName("PlayerWishMissions", Aliases = ["Wishes"])]
sealed partial class PlayerWishMissions
{
    [Stored] public HashSet<int> Missions = [];

    /// <summary>Missions already rewarded. Replaying a story repeats its mission, but not the reward.</summary>
    [Stored] public HashSet<int> Rewarded = [];
    [Stored] public HashSet<int> Gifts = [];
}

/// <summary>Missions from story characters, and the gifts that the player can give them.</summary>
sealed class WishMissionModule : Module
{
    public GetWishMissionsP GetAll(Player player, GetWishMissionsQ _)
    {
        var wishes = player.Get<PlayerWishMissions>();
        return new([.. wishes.Missions], [.. wishes.Gifts]);
    }

    public void Add(Player player, AddWishMissionQ request)
    {
        // Unknown ids are dropped here, which lets Complete look up the row without a null check.
        if (Table<WishMissionCfgs>()[request.MissionId] is not null) player.Get<PlayerWishMissions>().Missions.Add(request.MissionId);
    }

    public CompleteWishMissionP Complete(Player player, CompleteWishMissionQ request)
    {
        var wishes = player.Get<PlayerWishMissions>();
        // The order matters: a replayed mission is still removed from the open ones, and one that
        // was never open isn't marked as rewarded.
        if (!wishes.Missions.Remove(request.MissionId) || !wishes.Rewarded.Add(request.MissionId)) return new(false);
        foreach (var reward in Table<WishMissionCfgs>()[request.MissionId]!.Rewards)
            if (reward.ToCompound() is { } given) World.Grant(player, given);
        return new(true);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Gift) return false;
        // Only the first argument is taken as the gift; a gift already owned changes nothing.
        player.Get<PlayerWishMissions>().Gifts.UnionWith(reward.Args.Take(1));
        return true;
    }
}
