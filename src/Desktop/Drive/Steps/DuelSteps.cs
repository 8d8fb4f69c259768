/*
 * Changes the configuration of the running duel app and plays the server's part in an invitation
 * to a friend. The settings act on DuelManager.Current, so the app must be open first, while an
 * invitation is answered by dispatching a reply as if it had arrived from outside.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.Card;

namespace Kelvarin.Desktop.Drive;

sealed class DuelSteps
{
    [Step("computer joins after SECONDS", "in the open duel app, sets how long a normal match waits before the computer takes the seat")]
    public void SetMatchingTime(int seconds) => DuelManager.Current.DuelCfg.StartAITime = seconds;

    [Step("ranked matches open in SECONDS", "in the open duel app, moves the opening hours; the match tab reads them when it is shown")]
    public void SetRankedHours(int seconds)
    {
        // Only the time of day is kept, and the segment ends at 00:00:00. At 23:59:50, 20 seconds
        // give a start of 00:00:10.
        var start = World.Current.Clock.LocalNow.AddSeconds(seconds);
        DuelManager.Current.DuelCfg.RankOpenSegment = [new(new(start.Hour, start.Minute, start.Second), new(0, 0, 0))];
    }

    [Step("friend accepts a duel", "shows the inviter's wait, and answers it as the server would")]
    public void AcceptInvitation() => AnswerInvitation(accept: true);

    [Step("friend refuses a duel", "the same with a refusal")]
    public void RefuseInvitation() => AnswerInvitation(accept: false);

    static void AnswerInvitation(bool accept)
    {
        // The box is shown before the reply is dispatched, so that there is a wait to answer. Its
        // completion is logged as an error.
        SimpleMsgBox.Instance.DisplayInviteMatch("…").OnCompleted(() => Log.Error("The answered invitation was cancelled"));
        Player.Current.Card.Dispatch(new NoticeReplyInviteP(accept), null);
    }
}
