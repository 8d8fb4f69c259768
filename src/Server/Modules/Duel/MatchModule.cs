using NetMsg.Card;
using NetMsg.Equip;
using NetMsg.Setting;

namespace Kelvarin.Server;

enum MatchState { None, SignedUp, AgainstComputer }

/// <summary>Where a player is between signing up for a normal match and its end.</summary>
sealed partial class PlayerMatch
{
    [Stored] public MatchState State;

    /// <summary>The slot of the deck that was signed up.</summary>
    [Stored] public int Deck;
    [Stored] public bool IsPaid;

    /// <summary>Set when a paid battle begins, until its material has been claimed.</summary>
    [Stored] public bool IsMaterialDue;
}

/// <summary>Normal matches. A battle against the computer runs on the client, and each paid sign-up earns one reward.</summary>
sealed class MatchModule : Module
{
    /// <summary>A sign-up is still open here if the services were stopped during the wait.</summary>
    public override void OnBeforeLogin(Player player) => Withdraw(player);

    public override void OnLogout(Player player) => Withdraw(player);

    public SignMatchP SignUp(Player player, SignMatchQ request)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State == MatchState.SignedUp) return new(SignMatchResult.InMatch);
        if (!player.Get<PlayerCards>().Decks.ContainsKey(request.Index)) return new(SignMatchResult.NoGroup);
        if (request.UseStamina && !World.Module<PlayerModule>().TakeStamina(player, Table<DuelCfg>().PowerCost))
            return new(SignMatchResult.NoStamina);
        (match.State, match.Deck, match.IsPaid) = (MatchState.SignedUp, request.Index, request.UseStamina);
        return new(SignMatchResult.Success);
    }

    /// <summary>Also succeeds without a sign-up, so that a client whose sign-up was refused can stop waiting.</summary>
    public CancelMatchSignP Cancel(Player player, CancelMatchSignQ request)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State != MatchState.SignedUp) return new(true);
        if (request.ByAi) (match.State, match.IsMaterialDue) = (MatchState.AgainstComputer, match.IsPaid);
        else Withdraw(player);
        return new(true);
    }

    public void EndComputerBattle(Player player, BattleEndQ request)
    {
        var match = player.Get<PlayerMatch>();
        if (match.State != MatchState.AgainstComputer || !Enum.IsDefined(request.Result)) return;
        match.State = MatchState.None;
        if (!match.IsPaid) return;
        int coins = Table<CardBattleCfg>().GetSystemLvlReward(CardModule.AppLevel(player))[(int)request.Result];
        World.Grant(player, new(RewardType.DuelGold, [], coins));
        if (request.Result == BattleResult.Win) World.Module<SettingModule>().CountAchievement(player, AchievementType.CardFightWinTimes);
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

    /// <summary>Forgets the match, and returns its stamina unless the battle has begun.</summary>
    void Withdraw(Player player)
    {
        var match = player.Get<PlayerMatch>();
        if (match is { State: MatchState.SignedUp, IsPaid: true })
            World.Grant(player, new(RewardType.Stamina, [], Table<DuelCfg>().PowerCost));
        match.State = MatchState.None;
    }
}
