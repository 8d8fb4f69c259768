/*
 * Handles what a room's owner can change (texts, numbers, paid life time) and the stamina that
 * owner and members claim for activity. The owner's changes look the room up with FindOwned and
 * pass their checks before they touch it. Rewards compare counters that Append raises with the
 * player's claims, which OnNewDay clears.
 */
using System.Numerics;
using NetMsg.Chat;

namespace Kelvarin.Server;

// The owner's options, and the activity rewards.
partial class RoomModule
{
    public ChangeRoomStrOptionP ChangeText(Player player, ChangeRoomStrOptionQ request)
    {
        if (FindOwned(player, request.RoomId) is not { } room) return new(ChgStrOptionResult.NoPower);
        var limit = request.Option == RoomStrOption.Name ? Table<ChatCfg>().RoomNameLimt : Table<ChatCfg>().RoomDescLimt;
        string text = PlayerText.Sanitize(request.Value, limit.Max);
        // The raw length is held against the maximum, the cleaned text against the minimum. An
        // undefined option got the description's limits above and stops here.
        if (!Enum.IsDefined(request.Option) || request.Value.Length > limit.Max || text.Length < limit.Min)
            return new(ChgStrOptionResult.InvalidValue);
        if (request.Option == RoomStrOption.Name) room.Name = text;
        else room.Describe = text;
        Broadcast(room, new NoticeChgRoomStrOpP(room.Id, request.Option, text));
        return new(ChgStrOptionResult.Success);
    }

    public ChangeRoomNumOptionP ChangeNumber(Player player, ChangeRoomNumOptionQ request)
    {
        if (FindOwned(player, request.RoomId) is not { } room) return new(ChgRoomNumOptionR.NoPower);
        var cfg = Table<ChatCfg>();
        int value = request.Value;
        switch (request.Option)
        {
            case RoomNumOption.Head when Table<GroupHeadCfgs>()[value] is not null:
                room.Head = value;
                break;
            case RoomNumOption.Type when value != 0 && Enum.IsDefined((RoomType)value):
                room.Type = (RoomType)value;
                // Search picks rooms by the type in their directory entries, so a new type has to
                // reach the entry too.
                UpdateEntry(room);
                break;
            // Tags are a bit set. With 5 tags, 19 (binary 10011) shifts to 0 and counts as 3 tags,
            // while 32 leaves 1 and is refused; the unsigned shift keeps a negative value's high
            // bits, so that is refused too.
            case RoomNumOption.Tags when value >>> cfg.Tags.Length == 0 && BitOperations.PopCount((uint)value) <= cfg.TagMaxLimit:
                room.Tags = value;
                break;
            default:
                return new(ChgRoomNumOptionR.NoPower);
        }
        Broadcast(room, new NoticeChgRoomNumOpP(room.Id, request.Option, value));
        return new(ChgRoomNumOptionR.Success);
    }

    public BuyTimeP BuyTime(Player player, BuyTimeQ request)
    {
        var cfg = Table<ChatCfg>();
        if (FindOwned(player, request.RoomId) is not { } room) return new(BuyTimeResult.NoPower);
        if (room.LifeTime - World.Now > cfg.BuyTimeOpenLimit + Cooldown.ClockTolerance) return new(BuyTimeResult.NotInByTime);
        if (player.Role.Diamond < cfg.BuyTimePrice) return new(BuyTimeResult.MoneyLess);
        player.Role.Diamond -= cfg.BuyTimePrice;
        // The time is added to the old end, not to now, so paying early loses nothing.
        SetLifeTime(room, room.LifeTime + cfg.BuyTimeValue);
        return new(BuyTimeResult.Success);
    }

    /// <summary>The owner has one reward, level 1, for the day's lines; members have a level for each step of the total.</summary>
    public GetActivityRewardP ClaimReward(Player player, GetActivityRewardQ request)
    {
        if (FindJoined(player, request.RoomId) is not { } room) return new(GetActivityRewardR.NotMember);
        var cfg = Table<ChatCfg>();
        // Each line in the room, whoever says it, raises both counters, but OnNewDay resets only
        // the owner's.
        var (rewards, activity) = room.Owner == player.Id
            ? ([cfg.HostActivityReward], room.OwnerActivity)
            : (cfg.ActivityReward, room.LineCount);
        if (rewards.ElementAtOrDefault(request.Level - 1) is not { } reward) return new(GetActivityRewardR.NoReward);
        var claims = player.Get<PlayerChat>().Claims;
        // Level n is bit n: with level 1 claimed the record is 2, and claiming level 3 adds 8 to
        // make 10.
        int claimed = claims.GetValueOrDefault(room.Id), bit = 1 << request.Level;
        if ((claimed & bit) != 0) return new(GetActivityRewardR.Again);
        var stamina = new CompoundReward(RewardType.Stamina, [], reward.Stamina);
        // Without room for the stamina the claim isn't recorded, so it can be made again later.
        if (activity < reward.ActivityNum || !World.Module<PlayerModule>().HasRoomFor(player, stamina))
            return new(GetActivityRewardR.NoReward);
        claims[room.Id] = claimed | bit;
        World.Grant(player, stamina);
        return new(GetActivityRewardR.Success);
    }

    public override void OnNewDay(Player player)
    {
        player.Get<PlayerChat>().Claims.Clear();
        foreach (var room in JoinedBy(player))
        {
            if (room.Owner == player.Id) room.OwnerActivity = 0;
            player.Push(new OnDayRefreshP(room.Id));
        }
    }

    ChatRoom? FindOwned(Player player, int roomId) => Find(roomId) is { } room && room.Owner == player.Id ? room : null;
}
