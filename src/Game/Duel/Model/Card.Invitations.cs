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
                // Once both have agreed, they wait for the battle in place of the box.
                bool isMatching = CanvasHelper.Existing<MatchingPanel>() is { IsVisible: true };
                if (SimpleMsgBox.Withdraw(SimpleMsgBox.MsgboxType.BeInvitedMatch) || isMatching) Tell(FriendTexts.HasCancelInvite);
                break;
        }
    }

    /// <summary>Asks the invited player; one who is busy, if only with another question, refuses without being asked.</summary>
    async void NoticeInvite(long friendId)
    {
        string? friend = (await DynamicCaches.GetPlayerCacheSync(friendId))?.Name;
        string question = friend + FriendTexts.HasInvite;
        bool isFree = Player.Current.LastIdle && FrameStack.AllowsQuestion;
        bool isWanted = isFree && await SimpleMsgBox.Instance.DisplayBeInviteMatch(question) == MessageBoxButton.Ok;
        bool hasDeck = isWanted && (await GetCardGroupInfo(0)).Count == DuelCfg.DecksCardLimt[0].Size;
        Gate.Send(new ReplyInviteQ(hasDeck));
        if (hasDeck) MatchingPanel.Instance.FriendShow();
        else if (isWanted) Tell(FriendTexts.NoGroup);
    }

    static void NoticeReplyInvite(bool accept)
    {
        bool wasWaiting = SimpleMsgBox.Withdraw(SimpleMsgBox.MsgboxType.InviteMatch);
        if (accept) MatchingPanel.Instance.FriendShow();
        else if (wasWaiting) Tell(FriendTexts.FriendRefuse);
    }

    static void Tell(string answer) => SimpleMsgBox.Instance.DisplayCaution(answer, isAutoHide: false);
}
