using NetMsg.Card;

namespace Logics.Players;

// Invitations to a friend match, on both sides.
partial class Card
{
    static FriendMatchCfg FriendTexts => Player.Current.Cfg<FriendMatchCfg>();

    void DispatchInvitation(IUnPackable msg)
    {
        switch (msg)
        {
            case NoticeInviteP invitation:
                NoticeInvite(invitation.FriendId);
                break;
            case NoticeReplyInviteP reply:
                NoticeReplyInvite(reply.Accept);
                break;
            case NoticeCancelInviteP:
                Tell(FriendTexts.HasCancelInvite);
                break;
        }
    }

    /// <summary>Asks the invited player; one who is busy refuses without being asked.</summary>
    async void NoticeInvite(long friendId)
    {
        string? friend = (await DynamicCaches.GetPlayerCacheSync(friendId))?.Name;
        string question = friend + FriendTexts.HasInvite;
        bool isWanted = Player.Current.LastIdle && await SimpleMsgBox.Instance.DisplayBeInviteMatch(question) == MessageBoxButton.Ok;
        bool hasDeck = isWanted && (await GetCardGroupInfo(0)).Count == DuelCfg.DecksCardLimt[0].Size;
        Gate.Send(new ReplyInviteQ(hasDeck));
        if (hasDeck) MatchingPanel.Instance.FriendShow();
        else if (isWanted) Tell(FriendTexts.NoGroup);
    }

    static void NoticeReplyInvite(bool accept)
    {
        // The box still shows the wait for this answer, and a cancel from it would take the invitation back.
        SimpleMsgBox.Instance.Withdraw();
        if (accept) MatchingPanel.Instance.FriendShow();
        else Tell(FriendTexts.FriendRefuse);
    }

    static void Tell(string answer) => SimpleMsgBox.Instance.DisplayCaution(answer, isAutoHide: false);
}
