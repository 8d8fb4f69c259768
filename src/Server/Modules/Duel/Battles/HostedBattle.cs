using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Server;

/// <summary>
/// A battle between players, with the server's own copy of the rules. It checks each operation, applies it, and echoes it to both clients,
/// which apply only echoes. Sides without a real player are played by the computer.
/// </summary>
sealed class HostedBattle : AIAgent
{
    readonly SimulatedClock _clock;
    readonly int _emojis;
    readonly Action<HostedBattle, Operation> _echo;

    /// <summary>Operations that the computer answered while another one was being applied. On every machine they come after it.</summary>
    readonly Queue<(long Sender, Operation Operation)> _waiting = [];
    GameOver? _loss;
    bool _isApplying;

    /// <param name="setup">The battle's own copy, with both decks.</param>
    /// <param name="emojis">The number of emojis that the battle offers.</param>
    public HostedBattle(Rules.MatchType type, BattleInitData setup, BattleTables tables, SimulatedClock clock, int emojis,
        Action<HostedBattle, Operation> echo)
        : base(viewTargetId: 0, setup, new BattleHost(tables, clock) { Log = new RefusalLog(setup.BattleId) })
    {
        (Type, _clock, _emojis, _echo) = (type, clock, emojis, echo);
    }

    /// <summary>Logs the operations that the referee or the rules have refused.</summary>
    sealed class RefusalLog(int battleId) : IBattleLog
    {
        public void Info(string text) { }

        /// <summary>Honest clients cause some too, such as a card that is dropped just after the deadline.</summary>
        public void Error(string text) => Log.Write(new(LogType.Warning, $"Battle {battleId}: {text}", ""));
    }

    public Rules.MatchType Type { get; }

    /// <summary>Whether the clients have been told of the battle; before that it can be called off.</summary>
    public bool IsAnnounced { get; set; }

    public IEnumerable<long> PlayerIds => InitData.Fighters.Select(fighter => fighter.PlayerId);

    /// <summary>A fight takes seven seconds, but a slow machine may still be showing the turn's cards and skills when it begins.</summary>
    protected override int FightLimit => 90;

    public void RunTo(int time) => _clock.RunTo(time);

    /// <summary>Follows a clock that has jumped. Everybody still has as much time as before: the players' games have slept, too.</summary>
    public void SetClock(int time) => _clock.Set(time);

    public void After(int seconds, Action action) => _clock.NewTimer().Start(seconds, action);

    /// <summary>Handles what a client sent. Anything but a player's own move is ignored, and so is a move that breaks a rule.</summary>
    public void Request(long playerId, Operation operation)
    {
        if (Server.IsOver || !IsOwnMove(playerId, operation)) return;
        Sender = playerId;
        Dispatch(operation);
        Sender = 0;
    }

    /// <summary>Ends the battle as lost for a player who has left it.</summary>
    public void Leave(long playerId) => Apply(new GameOver(playerId));

    /// <summary>Only the referee opens and closes phases and ends the battle, and clicks concern the sender's screen alone.</summary>
    bool IsOwnMove(long playerId, Operation operation) => operation switch
    {
        ChoseCard pick => pick.PlayerId == playerId && HasSwappedInLimit(pick),
        PlayCard play => play.PlayerId == playerId,
        UseSkill use => use.PlayerId == playerId,
        EndTurn end => end.PlayerId == playerId,
        Surrender surrender => surrender.PlayerId == playerId,
        SendEmoji emoji => emoji.PlayerId == playerId && emoji.EmojiId >= 0 && emoji.EmojiId < _emojis,
        FightFinished => true,
        _ => false,
    };

    /// <summary>Each swap moves two cards. A client that moves more chooses its hand, or the order of its deck.</summary>
    bool HasSwappedInLimit(ChoseCard pick)
    {
        var dealt = Server.Fighters[pick.PlayerId].Decks;
        int moved = pick.Picks.Concat(pick.Decks).Zip(dealt).Count(card => card.First != card.Second);
        return moved <= 2 * Fighter.SwapLimit;
    }

    /// <summary>It draws from a source of its own: the battle's generator must stay in step with the clients'.</summary>
    protected override AI NewComputer(Fighter fighter) => new(this, fighter, new BattleRandom(~InitData.Seed));

    protected override void Dispatch(Operation operation)
    {
        if (!_isApplying) base.Dispatch(operation);
        else if (operation is GameOver loss) _loss ??= loss;
        else _waiting.Enqueue((Sender, operation));
    }

    protected override void Apply(Operation operation)
    {
        _isApplying = true;
        bool isAccepted = Server.Handle(operation);
        _isApplying = false;
        if (isAccepted) _echo(this, operation);
        if (_loss is { } loss)
        {
            _loss = null;
            Apply(loss);
        }
        while (!Server.IsOver && _waiting.TryDequeue(out var next))
        {
            long sender = Sender;
            Sender = next.Sender;
            base.Dispatch(next.Operation);
            Sender = sender;
        }
    }
}
