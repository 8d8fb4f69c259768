using NetMsg.Card;

namespace Logics.Players;

// The lessons, and signing up for a normal match.
partial class Card
{
    /// <summary>True while the stamina of a sign-up can still be given back.</summary>
    bool _isSignUpRefundable;

    /// <summary>As of the last <see cref="GetTutoAsync"/>.</summary>
    public TutorialProgress TutorialProgress { get; private set; }

    /// <summary>Whether the current normal match was paid with stamina; only then does it give rewards.</summary>
    public bool MatchUsePower { get; private set; }

    /// <summary>Always asks the server.</summary>
    public async CoroutineTask<TutorialProgress> GetTutoAsync()
    {
        var reply = await Gate.SendAsync(new GetTutorialProgressQ());
        return TutorialProgress = reply.Progress;
    }

    /// <summary>Completes the current lesson and takes its reward.</summary>
    /// <param name="cardId">The chosen card; 0 for the first lesson, which gives a whole deck.</param>
    public CoroutineTask UpgradeCardTutoAsync(int cardId)
    {
        if (TutorialProgress < TutorialProgress.End) TutorialProgress++;
        // Outside the coroutine, which may start a frame later: the player may close the game right after the lesson.
        return Complete(Gate.SendAsync(new UpgradeCardProgressQ(cardId)));

        static async CoroutineTask Complete(UnPackableAwaiter<UpgradeCardProgressP> reply) => await reply;
    }

    void OnLessonReward(List<int> cardIds)
    {
        cardIds.ForEach(GainCard);
        // The server puts the first lesson's cards into the first slot.
        if (_cardGroup is [[], ..]) _cardGroup[0] = null;
    }

    /// <summary>Signs up with the deck of a slot. The caller has deducted the stamina; a refusal returns it.</summary>
    public void SignMatch(int selectIndex, bool useStamina)
    {
        MatchUsePower = _isSignUpRefundable = useStamina;
        Gate.Send(new SignMatchQ(selectIndex, useStamina));
    }

    /// <summary>Withdraws from a normal or friend match. Returns false if an opponent has been found meanwhile.</summary>
    /// <param name="byAi">True if the computer takes the other seat: the stamina then stays spent.</param>
    public async CoroutineTask<bool> CancelMatch(bool byAi)
    {
        var reply = await Gate.SendAsync(new CancelMatchSignQ(byAi));
        if (reply.Success && byAi) OnBattleStarted();
        else if (reply.Success) RefundSignUp();
        return reply.Success;
    }

    /// <summary>An opponent was found, so the stamina of the sign-up is spent for good.</summary>
    public void OnBattleStarted() => _isSignUpRefundable = false;

    void RefundSignUp()
    {
        if (!_isSignUpRefundable) return;
        MatchUsePower = _isSignUpRefundable = false;
        Player.Current.ModifyStamina(DuelCfg.PowerCost);
    }
}
