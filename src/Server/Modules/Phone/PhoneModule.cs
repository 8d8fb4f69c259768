using NetMsg.Phone;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>Contacts, friend requests and the black list.</summary>
sealed class PhoneModule : Module
{
    const int MaxBlackList = 200;

    InviteModule Invites => World.Module<InviteModule>();

    public GetPhoneP GetPhone(Player player, GetPhoneQ _) => new(player.Get<PlayerPhone>().Friends, player.Get<PlayerPhone>().CallerSetup);

    public void SetCallerSetup(Player player, SetCallerSetupQ request)
    {
        if (Enum.IsDefined(request.CallerSetup)) player.Get<PlayerPhone>().CallerSetup = request.CallerSetup;
    }

    public AddContactP AddContact(Player player, AddContactQ request)
    {
        long targetId = request.PlayerId;
        if (targetId == player.Id || World.FindProfile(targetId) is null) return new(AddContactR.NotExists, 0);
        if (player.Get<PlayerPhone>().Friends.Contains(targetId)) return new(AddContactR.Already, 0);
        if (player.Get<PlayerInvites>().AwaitsAnswer(targetId, roomId: 0)) return new(AddContactR.Again, 0);
        if (Blocks(player.Id, targetId)) return new(AddContactR.TargetInBlackList, 0);
        if (Blocks(targetId, player.Id)) return new(AddContactR.InBlackList, 0);
        if (IsFull(player) || !player.Get<PlayerInvites>().CanSend) return new(AddContactR.Limit, 0);
        return new(AddContactR.Success, Invites.Send(player.Id, targetId, roomId: 0));
    }

    /// <summary>A request that can't be accepted is used up as refused, because the client removes it either way.</summary>
    public RepAddContactRepP AnswerRequest(Player player, RepAddContactRepQ request)
    {
        if (!Invites.TakeReceived(player, request.InvitedId, request.PlayerId, roomId: 0)) return new(AddContactReqResult.Invalid);
        var result = request.Accept ? Link(player.Id, request.PlayerId) : AddContactReqResult.Success;
        bool areFriends = request.Accept && result is AddContactReqResult.Success or AddContactReqResult.Already;
        Invites.TellInviter(request.PlayerId, request.InvitedId, areFriends);
        return new(result);
    }

    public DeleteContactP DeleteContact(Player player, DeleteContactQ request)
    {
        var phone = player.Get<PlayerPhone>();
        if (request.ContactType == ContactType.Blacklist)
            return new(phone.BlackList.Remove(request.PlayerId) ? DeleteContactR.Success : DeleteContactR.NotExists);
        if (!phone.Friends.Contains(request.PlayerId)) return new(DeleteContactR.NotExists);
        Unlink(player, request.PlayerId);
        if (World.FindPlayer(request.PlayerId) is { } other)
        {
            Unlink(other, player.Id);
            other.Push(new NoticeBeDeleteP(player.Id));
        }
        return new(DeleteContactR.Success);
    }

    public AddBlackListP AddToBlackList(Player player, AddBlackListQ request)
    {
        var phone = player.Get<PlayerPhone>();
        if (phone.Friends.Contains(request.PlayerId)) return new(AddBlackListResult.IsFriended);
        bool canAdd = phone.BlackList.Count < MaxBlackList && request.PlayerId != player.Id
            && World.FindProfile(request.PlayerId) is not null;
        if (!canAdd || phone.BlackList.Contains(request.PlayerId)) return new(AddBlackListResult.Again);
        phone.BlackList.Add(request.PlayerId);
        return new(AddBlackListResult.Success);
    }

    /// <summary>Makes two players, or a player and a bot, friends. The result is worded from the first one's side.</summary>
    public AddContactReqResult Link(long firstId, long secondId)
    {
        var (first, second) = (World.FindPlayer(firstId), World.FindPlayer(secondId));
        if (IsFriend(first, secondId) || IsFriend(second, firstId)) return AddContactReqResult.Already;
        if (Blocks(firstId, secondId)) return AddContactReqResult.TargetInBlackList;
        if (Blocks(secondId, firstId)) return AddContactReqResult.InBlackList;
        if (first is not null && IsFull(first)) return AddContactReqResult.Limit;
        if (second is not null && IsFull(second)) return AddContactReqResult.TargetFull;
        AddFriend(first, secondId);
        AddFriend(second, firstId);
        if (first is not null && Bots.Find(secondId) is { } bot) World.Module<ChatBotModule>().OnBefriended(first, bot);
        return AddContactReqResult.Success;
    }

    public bool Blocks(long playerId, long otherId) => World.FindPlayer(playerId)?.Get<PlayerPhone>().BlackList.Contains(otherId) ?? false;

    public bool IsFull(Player player) => player.Get<PlayerPhone>().Friends.Count >= World.Module<ChatModule>().LimitsOf(player).ContactsNum;

    static bool IsFriend(Player? player, long otherId) => player?.Get<PlayerPhone>().Friends.Contains(otherId) ?? false;

    /// <summary>Bots keep no list of their friends.</summary>
    void AddFriend(Player? player, long friendId)
    {
        if (player is null) return;
        player.Get<PlayerPhone>().Friends.Add(friendId);
        Invites.OnBefriended(player, friendId);
        World.Module<SettingModule>().CountAchievement(player, AchievementType.FriendNumbers);
    }

    void Unlink(Player player, long friendId)
    {
        player.Get<PlayerPhone>().Friends.Remove(friendId);
        player.Get<PlayerChat>().LastLines.Remove(friendId);
        World.Module<FriendLineModule>().Forget(player, friendId);
    }

    [Command("puts a player or a bot on the player's black list, even a friend")]
    public void Block(Player player, long otherId) => player.Get<PlayerPhone>().BlackList.Add(otherId);

    [Command("fills the player's free places for friends with bots; the player sees it after the next login")]
    public void FillFriends(Player player)
    {
        foreach (var bot in Bots.All) Link(player.Id, bot.Id);
    }

    [Command("makes two players friends; they see it after their next login")]
    public void Befriend(Player player, Player other)
    {
        if (player.Id != other.Id) Link(player.Id, other.Id);
    }
}
