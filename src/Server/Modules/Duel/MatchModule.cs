using NetMsg.Card;
using NetMsg.Equip;
using NetMsg.Setting;

namespace Kelvarin.Server;

enum MatchState { None, SignedUp, AgainstComputer, AgainstPlayer }

/// <summary>Where a player is between signing up for a normal match and its end.</summary>
sealed partial class PlayerMatch
{
    [Stored] public MatchState State;

    /// <summary>The slot of the deck that was signed up.</summary>
    [Stored] public int Deck;
    [Stored] public bool IsPaid;

    /// <summary>
    /// A paid battle's material hasn't been claimed yet. It is due from the beginning against the computer, and from the end against a
    /// player: until then, the stamina may still be returned.
    /// </summary>
    [Stored] public bool IsMaterialDue;
}

/// <summary>
/// Normal matches. Two players who wait at the same time are paired; otherwise the client goes on against the computer, in a battle that
/// runs there. Each paid sign-up earns one reward.
/// </summary>
sealed class MatchModule : Module
{
    long _lastSignedUp;

    BattleModule Battles => World.Module<BattleModule>();

    /// <summary>A sign-up or a battle between players is still open here if the services were stopped meanwhile.</summary>
    public override void OnBeforeLogin(Player player) => Withdraw(player);

    public override void OnLogout(Player player) => Withdraw(player);

    public SignMatchP SignUp(Player player, SignMatchQ request)
    {
        var result = TrySignUp(player, request.Index, request.UseStamina);
        // The client takes its payment back. A push that crossed the request may already have returned it.
        if (result != SignMatchResult.Success) World.Module<PlayerModule>().PushStamina(player);
        return new(result);
    }

    SignMatchResult TrySignUp(Player player, int deck, bool isPaid)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State == MatchState.SignedUp || Battles.IsInBattle(player.Id)) return SignMatchResult.InMatch;
        if (!player.Get<PlayerCards>().Decks.ContainsKey(deck)) return SignMatchResult.NoGroup;
        if (isPaid && !World.Module<PlayerModule>().TakeStamina(player, Table<DuelCfg>().PowerCost)) return SignMatchResult.NoStamina;
        (match.Deck, match.IsPaid) = (deck, isPaid);
        Wait(player);
        return SignMatchResult.Success;
    }

    /// <summary>Pairs a player who has signed up with whoever waits, so there is never more than one.</summary>
    public void Wait(Player player)
    {
        // Before the state changes, or a player could be their own opponent.
        var opponent = FindOpponent();
        player.Get<PlayerMatch>().State = MatchState.SignedUp;
        if (opponent is not null) Pair(player, opponent);
        else _lastSignedUp = player.Id;
    }

    Player? FindOpponent() =>
        World.FindOnline(_lastSignedUp) is { } player && player.Get<PlayerMatch>().State == MatchState.SignedUp
            && !Battles.IsInBattle(player.Id) ? player : null;

    void Pair(Player one, Player other)
    {
        foreach (var player in (Player[])[one, other]) player.Get<PlayerMatch>().State = MatchState.AgainstPlayer;
        Battles.Open(Rules.MatchType.Sport, Contestant(one), Contestant(other));

        Contestant Contestant(Player player) =>
            new(player.Id, World.Module<CardModule>().DressedDeck(player, player.Get<PlayerMatch>().Deck));
    }

    /// <summary>
    /// Cancels a normal or friend match until its battle is announced; once there is an opponent, the computer can't take over. Also
    /// succeeds without a sign-up, so that a client whose sign-up was refused can stop waiting.
    /// </summary>
    public CancelMatchSignP Cancel(Player player, CancelMatchSignQ request)
    {
        if (Battles.IsInBattle(player.Id) && (request.ByAi || !Battles.CallOff(player))) return new(false);
        var match = player.Get<PlayerMatch>();
        if (match.State is MatchState.None or MatchState.AgainstComputer) return new(true);
        if (request.ByAi) (match.State, match.IsMaterialDue) = (MatchState.AgainstComputer, match.IsPaid);
        else Withdraw(player);
        return new(true);
    }

    public void EndComputerBattle(Player player, BattleEndQ request)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State != MatchState.AgainstComputer || !Enum.IsDefined(request.Result)) return;
        Settle(player, request.Result);
    }

    /// <summary>Pays the reward that the client has already shown and booked.</summary>
    public void Settle(Player player, BattleResult result)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State == MatchState.AgainstPlayer) match.IsMaterialDue = match.IsPaid;
        match.State = MatchState.None;
        if (!match.IsPaid) return;
        int coins = Table<CardBattleCfg>().GetSystemLvlReward(CardModule.AppLevel(player))[(int)result];
        World.Grant(player, new(RewardType.DuelGold, [], coins));
        if (result == BattleResult.Win) World.Module<SettingModule>().CountAchievement(player, AchievementType.CardFightWinTimes);
    }

    /// <summary>The client draws a battle's material itself, so a gain counts once per paid battle and only within the table.</summary>
    public void ChangeMaterial(Player player, ModifyMaterialQ request)
    {
        if (request.Inc > 0)
        {
            var match = player.Get<PlayerMatch>();
            if (!match.IsMaterialDue || request.Inc > Table<CardBattleCfg>().MaxMaterialReward) return;
            match.IsMaterialDue = false;
        }
        World.Grant(player, new(RewardType.Material, [], request.Inc));
    }

    /// <summary>Forgets the match, and returns its stamina unless a battle against the computer has begun.</summary>
    void Withdraw(Player player)
    {
        var match = player.Get<PlayerMatch>();
        if (match is { State: MatchState.SignedUp or MatchState.AgainstPlayer, IsPaid: true })
            World.Grant(player, new(RewardType.Stamina, [], Table<DuelCfg>().PowerCost));
        match.State = MatchState.None;
    }
}
