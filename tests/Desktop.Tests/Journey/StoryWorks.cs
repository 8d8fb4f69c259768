/*
 * Keeps up the player's contacts: the story's characters, the wish machine's missions, and
 * friendships with other players. Talk prefers a step of the story to a mission, and MakeFriends
 * first accepts requests, then asks, then calls. The people to ask come from the journey's queue
 * of strangers, which SendBottles fills.
 */
using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using Kelvarin.Rules;
using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Desktop.Tests;

/// <summary>Chats with the story's characters, gives them their gifts, and does the wish machine's missions.</summary>
sealed class Talk(Journey journey) : DayWork(journey)
{
    /// <summary>The one that is done on the home page, by tapping the shop's door until she comes.</summary>
    const int WalkMission = 1;

    protected override int TimesPerDay => 4;

    protected override bool DoNext()
    {
        // Takes the first character with something to do. StepWith gives null for the others, and
        // OfType drops those.
        if (Table<NpcCfgs>().Npcs.Values.Select(Journey.Story.StepWith).OfType<Action>().FirstOrDefault() is { } step) step();
        else if (!DoMission()) return false;
        return true;
    }

    bool DoMission()
    {
        var missions = Wait(Player.WishMission.GetTasksAsync);
        if (missions.Contains(WalkMission))
        {
            Spend(60);
            Wait(() => Player.WishMission.CompleteWishMission(WalkMission, Table<WishMissionCfgs>()[WalkMission]!));
            return true;
        }
        if (missions.Count == 0) return false;
        Journey.Story.Wish();
        // Counts as progress only if the list has become shorter, so a wish that completes nothing
        // ends this work instead of repeating it.
        return Wait(Player.WishMission.GetTasksAsync).Count < missions.Count;
    }
}

/// <summary>Accepts friend requests, asks the senders of bottles to be friends, and calls a friend.</summary>
sealed class MakeFriends(Journey journey) : DayWork(journey)
{
    const int WantedFriends = 12;

    protected override int TimesPerDay => 3;

    protected override bool DoNext() => Accept() || Ask() || Call();

    bool Accept()
    {
        var invites = Wait(() => Player.Chat.GetInviteInfoAsync(isRefresh: true));
        // Only requests from others are accepted, not the player's own invitations or those with a
        // room.
        if (invites?.Find(invite => invite is { IsInviter: false, RoomId: 0 }) is not { } invite) return false;
        Wait(() => Player.Phone.RepAddContactRepAsync(invite, accept: true));
        Spend(15);
        return true;
    }

    bool Ask()
    {
        // An empty queue ends this before the server is asked for contacts. An id that has been
        // taken out doesn't come back, whatever the answer is.
        if (!Journey.Strangers.TryDequeue(out long id) || Wait(Player.Phone.GetContactInfosAsync).Count >= WantedFriends) return false;
        Spend(20);
        return Wait(() => Player.Phone.RequestAddContactAsync(id)).Result == AddContactR.Success;
    }

    bool Call()
    {
        foreach (long friend in Wait(Player.Phone.GetContactInfosAsync))
        {
            var call = Wait(() => Player.Phone.CallPlayerAsync(friend));
            // A friend who can't be reached costs no time, and the next one is tried.
            if (call.Result != CallPlayerR.Success) continue;
            Spend(8);
            // The call is recorded while it is running, and hung up after a minute of talk.
            Player.Phone.AddCallRecord(call.CallId, isCall: true, Kelvarin.Game.Phone.Connected, friend);
            Spend(60);
            Player.Phone.HangUpPhoneReq();
            return true;
        }
        return false;
    }
}
