using System.Collections;
using System.Runtime.CompilerServices;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.Card;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Card = Logics.Players.Card;

namespace Kelvarin.Desktop.Drive;

/// <summary>Starts card battles from a given situation, and shows their end panels.</summary>
sealed class BattleSteps(Driver driver)
{
    public enum Panel { Sport, Friend, Tutorial }

    static readonly int[] StarterDeck = [4, 6, 13, 35, 56, 58, 1, 25, 28, 54];

    static BoardRenderer Board => CardBattleManager.Current.BattleRenderer.BoardRenderer;

    /// <summary>
    /// The options are words like <c>hand=4,6</c>: <c>hand</c> (skips the pick), <c>deck</c>, <c>points</c>, <c>crystals</c>, and
    /// <c>own0</c> to <c>own5</c> for a card on that position; the same for the computer with <c>enemy-</c> before the name; <c>pick</c>
    /// and <c>turn</c> in seconds; <c>round</c>; <c>lesson</c> for the id, rewards and hint of a tutorial; <c>watch</c> gives the
    /// player's side to a computer with that id. Decks aren't shuffled.
    /// </summary>
    [Step("battle ORDER OPTIONS...",
        "starts a card battle against the computer as Offensive or Defensive; options like hand=4,6 enemy0=13")]
    public IEnumerable Start(FighterType order, string options)
    {
        var row = Helper.getCfg<CardAIInitCfgs>(null).Table[0].Copy();
        row.RandomOffensive = false;
        row.Offensive = order == FighterType.Offensive ? 0 : row.Fighters[1].PlayerId;
        (row.Fighters[0].UseOwner, row.Fighters[0].Decks) = (false, [.. StarterDeck]);
        BattleSeat? seat = null;
        var start = ComputerSeat.Start(row, 0, shuffle: false, setup =>
        {
            setup.Seed = driver.World.Random.Next(int.MaxValue);
            foreach (string option in options.Split(' ', StringSplitOptions.RemoveEmptyEntries)) Apply(option, setup);
            return seat = new Seat(setup);
        });
        yield return driver.Until(() => start.IsCompleted ? null : "the server doesn't answer");
        if (!start.Result) throw new StepException("the battle could not be prepared; the log says why");
        yield return driver.Until(() => seat!.Agent.Renderer is BattleRenderer { RenderAction: not null } ? null : "it is loading", 30);
    }

    [Step("battle ORDER", "the same from the start, with the starter deck")]
    public IEnumerable Start(FighterType order) => Start(order, "");

    [Step("end panel KIND RESULT [REASON]", "shows the Sport, Friend or Tutorial panel of the running battle, for a Win, a Tie or Lost")]
    public void ShowPanel(Panel kind, BattleResult result, EndReason reason = EndReason.Surrender) => Show(result, reason, kind switch
    {
        Panel.Sport => Board.SportOverAnim,
        Panel.Friend => Board.FriendOverAnim,
        _ => Board.TutorialOverAnim,
    });

    [Step("rank panel RESULT SCORE", "shows the ranked panel for a player who had this score before the battle")]
    public void ShowRankPanel(BattleResult result, int score)
    {
        RankedInfoOf(Player.Current.Card) = new(new GetWinProbabilityP { Score = score });
        Show(result, EndReason.Surrender, Board.RankOverAnim);
    }

    [Step("skip panel", "shows the button that skips a tutorial battle")]
    public void ShowSkipPanel()
    {
        CardBattleManager.Current.ReturnButton.Object.IsActive = false;
        TutorialSkipPanel.Instance.Show();
    }

    [Step("paid match", "signs up for a match that costs stamina and falls back to the computer, so that the next battle is rewarded")]
    public IEnumerable PayForMatch()
    {
        bool isAnswered = false;
        SignUp();
        yield return driver.Until(() => isAnswered ? null : "the server doesn't answer");

        async void SignUp()
        {
            Player.Current.Card.SignMatch(0, useStamina: true);
            await Player.Current.Card.CancelMatch(byAi: true);
            isAnswered = true;
        }
    }

    [Step("expect materials SUM...", "until the player has this much equipment material, such as 30 + $won")]
    public Condition HasMaterials(string sum)
    {
        var equip = Player.Current.Equip;
        _ = equip.GetEquip();
        double expected = driver.Steps<ValueSteps>().Evaluate(sum);
        return () => equip.Equips is not null && equip.Materials == expected ? null : $"it is {equip.Materials}, not {expected}";
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_rankedGameInfo")]
    static extern ref Card.RankedGameInfo? RankedInfoOf(Card cards);

    /// <summary>In place of the panel that an earlier step has shown.</summary>
    static void Show(BattleResult result, EndReason reason, BattleOverPanel panel)
    {
        foreach (var shown in panel.Object.Parent!.GetAllInChildren<BattleOverPanel>(onlyActive: true)) shown.Hide();
        var agent = CardBattleManager.Agent;
        long loser = result switch
        {
            BattleResult.Lost => agent.ViewTargetId,
            BattleResult.Win => agent.GetEnemy(agent.ViewTargetId).PlayerId,
            _ => 0,
        };
        panel.Display(new RenderGameOver(loser, result == BattleResult.Tie ? EndReason.Rounds : reason));
    }

    static void Apply(string option, BattleInitData setup)
    {
        if (option.Split('=') is not [var name, var text]) throw new StepException($"write {option} as name=value");
        List<int> values = [.. text.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
        var fighter = setup.Fighters[name.StartsWith("enemy", StringComparison.Ordinal) ? 1 : 0];
        switch (name.Replace("enemy-", ""))
        {
            case "hand": (fighter.Hands, setup.NoPickState) = (values, true); break;
            case "deck": fighter.Decks = values; break;
            case "points": fighter.InitStamina = fighter.StaminaUnLocked = values[0]; break;
            case "crystals":
                fighter.Crystals = values;
                fighter.CrytalsMaxHp = [.. fighter.CrytalsMaxHp.Zip(values, Math.Max)];
                break;
            case "watch":
                if (setup.Offensive == fighter.PlayerId) setup.Offensive = values[0];
                (fighter.PlayerId, fighter.RealPlayer) = (values[0], false);
                break;
            case "pick": setup.PickDuration = values[0]; break;
            case "turn": setup.TurnDuration = values[0]; break;
            case "round": setup.Round = values[0]; break;
            case "lesson":
                var lesson = Helper.getCfg<CardTutorialInitCfgs>(null).Table[values[0] - 1];
                (setup.Id, setup.Rewards, setup.LostHint) = (lesson.Id, lesson.Rewards, lesson.LostHint);
                break;
            case [.. "own" or "enemy", >= '0' and <= '5' and var place]:
                int side = (int)fighter.Type * Script.UI.CardBattle.Servers.Battlefields.Board.FighterFieldNum;
                setup.Fields.Add(new() { FieldId = side + place - '0', SkinId = values[0] });
                break;
            default: throw new StepException($"a battle has no option {name}");
        }
    }

    /// <summary>Shows the first fighter's side, whoever plays it.</summary>
    sealed class Seat(BattleInitData setup) : ComputerSeat(host => new AIAgent(setup.Fighters[0].PlayerId, setup, host));
}
