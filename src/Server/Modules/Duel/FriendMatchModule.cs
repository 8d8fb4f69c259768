using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>Invitations to friend matches, between players and with bots.</summary>
sealed class FriendMatchModule : Module
{
    /// <summary>Seconds that a bot takes to answer, from the first to below the second.</summary>
    const int MinAnswer = 2, MaxAnswer = 5;

    /// <summary>Open invitations. <c>AnswerTime</c> counts only for bots.</summary>
    readonly List<(long InviterId, long TargetId, int AnswerTime)> _open = [];

    BattleModule Battles => World.Module<BattleModule>();

    public InviteFriendP Invite(Player player, InviteFriendQ request)
    {
        long targetId = request.FriendId;
        if (!player.Get<PlayerPhone>().Friends.Contains(targetId) || World.FindProfile(targetId) is not { } target)
            return new(InviteResult.NotFriend);
        if (!target.IsOnline) return new(InviteResult.NotOnline);
        if (target.Progress == TutorialProgress.Base) return new(InviteResult.InTutorial);
        bool isBusy = !target.IsIdle || Battles.IsInBattle(targetId) || Battles.IsInBattle(player.Id)
            || _open.Exists(open => open.TargetId == targetId || open.InviterId == targetId);
        if (isBusy) return new(InviteResult.Busy);
        _open.RemoveAll(open => open.InviterId == player.Id);
        Open(player.Id, targetId);
        return new(InviteResult.Success);
    }

    void Open(long inviterId, long targetId)
    {
        _open.Add((inviterId, targetId, World.Now + World.Random.Next(MinAnswer, MaxAnswer)));
        World.FindOnline(targetId)?.Push(new NoticeInviteP(inviterId));
    }

    public void Answer(Player player, ReplyInviteQ request)
    {
        int index = _open.FindIndex(open => open.TargetId == player.Id);
        if (index >= 0) Answer(index, request.Accept);
        // The inviter has cancelled meanwhile, and this client is already waiting for the battle.
        else if (request.Accept) player.Push(new NoticeCancelInviteP());
    }

    public void CancelInvitation(Player player, CancelInviteQ _)
    {
        int index = _open.FindIndex(open => open.InviterId == player.Id);
        if (index >= 0)
        {
            World.FindOnline(_open[index].TargetId)?.Push(new NoticeCancelInviteP());
            _open.RemoveAt(index);
        }
        else if (Battles.CallOff(player))
        {
            // The acceptance has crossed the cancel, so this client is already waiting for the battle.
            player.Push(new NoticeCancelInviteP());
        }
    }

    void Answer(int index, bool isAccepted)
    {
        var (inviterId, targetId, _) = _open[index];
        _open.RemoveAt(index);
        // While waiting, the inviter may have picked up a call.
        bool isBusy = World.FindOnline(inviterId) is { Role.Idle: false };
        bool canPlay = isAccepted && !isBusy && DeckOf(inviterId).Count > 0 && DeckOf(targetId).Count > 0
            && !Battles.IsInBattle(inviterId) && !Battles.IsInBattle(targetId);
        World.FindOnline(inviterId)?.Push(new NoticeReplyInviteP(canPlay));
        if (canPlay) Battles.Open(Rules.MatchType.Friend, new(inviterId, DeckOf(inviterId)), new(targetId, DeckOf(targetId)));
        else if (isAccepted) World.FindOnline(targetId)?.Push(new NoticeCancelInviteP());
    }

    List<int> DeckOf(long id) =>
        Bots.Find(id) is { } bot ? World.Module<RankedModule>().BotDeckAt(bot.Score)
            : World.FindOnline(id) is { } player ? World.Module<CardModule>().DressedDeck(player, 0) : [];

    public override void OnWorldTick()
    {
        for (int i = _open.Count - 1; i >= 0; i--)
            if (_open[i].AnswerTime <= World.Now && Bots.Find(_open[i].TargetId) is { } bot) Answer(i, World.IsOnline(bot));
    }

    /// <summary>An unanswered invitation ends with its inviter, and a player who leaves refuses.</summary>
    public override void OnLogout(Player player)
    {
        CancelInvitation(player, new());
        int index = _open.FindIndex(open => open.TargetId == player.Id);
        if (index >= 0) Answer(index, isAccepted: false);
    }

    [Command("a bot, by its number from 1, invites the player to a friend match")]
    public void Challenge(Player player, int bot) => Open(Bots.All[bot - 1].Id, player.Id);
}
