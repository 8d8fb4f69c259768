using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Battles;

/// <summary>
/// One side of a battle that the game server referees, without a screen: it applies the server's operations and makes random moves, with
/// any skill and now and then nonsense.
/// </summary>
public sealed class NetworkPlayer : Agent
{
    /// <summary>Moves in one turn.</summary>
    const int MostMoves = 5;

    readonly Action<Operation> _send;
    readonly BattleRandom _random;
    bool _hasPicked, _mustWatch;
    int _moves;

    NetworkPlayer(long playerId, BattleInitData setup, int seed, Action<Operation> send)
        : base(playerId, setup, new BattleHost(Tables.Battle, new SimulatedClock()))
    {
        (_send, _random) = (send, new BattleRandom(seed));
    }

    /// <param name="send">Sends an operation to the server. The rules call it too, when they find that somebody has lost.</param>
    public static NetworkPlayer Enter(EnterBattleFieldP announcement, MatchType type, long playerId, int seed, Action<Operation> send)
    {
        var battle = new AnnouncedBattle(Tables.Load<CardBattleInitCfgs>()[type]!, announcement);
        foreach (var fighter in (FighterInfo[])[announcement.Offensive, announcement.Defensive]) battle.Introduce(fighter.PlayerId, "", 0);
        return new NetworkPlayer(playerId, battle.Setup, seed, send);
    }

    public void Apply(Operation echo)
    {
        Server.Handle(echo);
        if (echo is TurnBegin) _moves = 0;
        if (echo is EndTurn) _mustWatch = true;
    }

    /// <summary>Does the next thing that the battle waits for from this side, if there is any. Returns what it sent.</summary>
    public Operation? Act()
    {
        if (Server.IsOver || NextOperation() is not { } operation) return null;
        _send(operation);
        return operation;
    }

    Operation? NextOperation()
    {
        var own = Server.Fighters[ViewTargetId];
        if (Server.State == Server.StateType.PickCard)
        {
            if (_hasPicked) return null;
            _hasPicked = true;
            return new ChoseCard(ViewTargetId, own.Decks[..4], own.Decks[4..]);
        }
        if (_mustWatch)
        {
            _mustWatch = false;
            return new FightFinished();
        }
        if (Server.Round == 0 || Server.TurnFighter != own) return null;
        return _moves++ < MostMoves ? RandomMove(Server, _random) : new EndTurn(ViewTargetId);
    }

    /// <summary>A skill with any legal targets, a card anywhere, or now and then nonsense.</summary>
    public static Operation RandomMove(Server server, BattleRandom random)
    {
        var fighter = server.TurnFighter;
        int position = fighter.FieldOffset + random.Range(0, 6);
        if (random.Range(0, 2) == 0 && server.Board[position].Card?.Skill is ActiveSkill { CanUse: true } skill
            && RandomTargets.Draw(skill, random) is { } targets) return new UseSkill(fighter.PlayerId, position, targets);
        if (random.Range(0, 10) == 0) return Nonsense(fighter, position, random);
        int card = fighter.Hands.Count > 0 ? fighter.Hands[random.Range(0, fighter.Hands.Count)] : random.Range(0, 99);
        return new PlayCard(fighter.PlayerId, card, position);
    }

    /// <summary>What an honest client never sends.</summary>
    static Operation Nonsense(Fighter fighter, int own, BattleRandom random)
    {
        long id = fighter.PlayerId;
        int anywhere = random.Range(-2, 15);
        return random.Range(0, 7) switch
        {
            0 => new UseSkill(random.Range(0, 4), anywhere, [new SkillCardParameter(1, [random.Range(0, 13)])]),
            1 => new UseSkill(id, own, [new SkillCardParameter(id, [])]),
            2 => new UseSkill(id, own, [new SkillRowParameter(id, [anywhere])]),
            3 => new UseSkill(id, own, [new SkillCardParameter(id, [anywhere]), new SkillCardParameter(id, [anywhere])]),
            4 => new UseSkill(id, own, []),
            5 => new PlayCard(id, fighter.Hands.Count > 0 ? fighter.Hands[0] : 0, anywhere),
            _ => new ChoseCard(id, [], [anywhere]),
        };
    }

    protected override void Dispatch(Operation operation) => _send(operation);
}
