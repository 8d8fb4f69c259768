using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Agents;

/// <summary>
/// The computer opponent. After a short delay it takes the first possible step from a fixed list, and the result starts the next delay. Its
/// turn ends when no step is possible.
/// </summary>
public class AI : IRenderer
{
    readonly Agent _agent;
    readonly Board _board;
    readonly Fighter _player;
    readonly Fighter _ai;
    readonly BattleRandom? _random;
    readonly Func<bool>[] _thinkLink;
    readonly IBattleTimer _timer;
    readonly Action _think;
    bool _inTurn;
    bool _hasAnswer;
    int _round;

    /// <summary>
    /// Without its own random source the opponent uses the battle's, which is only safe in a battle that no other machine simulates.
    /// </summary>
    public AI(Agent agent, Fighter fighter, BattleRandom? random = null)
    {
        _agent = agent;
        _board = agent.Server.Board;
        _ai = fighter;
        _player = fighter.Enemy;
        _random = random;
        _timer = agent.Host.Clock.NewTimer();
        _think = DoThinking;
        _thinkLink = [UseSkill, CheckEndTurn, DefenseCrystals, FastBreak, DefenseEmpty, Replace];
    }

    public long PlayerId => _ai.PlayerId;

    protected Fighter Fighter => _ai;

    protected BattleTables Tables => _agent.Host.Tables;

    protected BattleRandom Choices => _agent.Choices;

    public void Stop() => _timer.Stop();

    /// <summary>Keeps the top of the deck.</summary>
    public void HandleRendering(RenderBeginChose begin)
    {
        int hand = Math.Min(Fighter.HandLimit, _ai.Decks.Count);
        _agent.Handle(new ChoseCard(PlayerId, _ai.Decks[..hand], _ai.Decks[hand..]));
    }

    public void HandleRendering(RenderTurnStart start)
    {
        _round = start.Round;
        _inTurn = start.PlayerId == PlayerId;
        Thinking();
    }

    public void HandleRendering(RenderPlayCard play) => Thinking();

    public void HandleRendering(RenderUseSkill use) => Thinking();

    public void HandleRendering(RenderAutoFight fight)
    {
        _agent.Host.Log?.Info("AI开始自动战斗");
        _inTurn = false;
        _hasAnswer = true;
        _timer.Stop();
        _agent.Handle(new FightFinished());
    }

    public void HandleRendering(RenderGameOver over)
    {
        _inTurn = false;
        _hasAnswer = true;
        _timer.Stop();
    }

    void Thinking()
    {
        if (!_inTurn) return;
        _hasAnswer = true;
        var times = Tables.Computers.ThinkingTimes;
        var (min, max) = times[Math.Min(_round, times.Count - 1)];
        _timer.Start(RandomRange(min, max), _think);
    }

    void DoThinking()
    {
        _hasAnswer = false;
        foreach (var step in _thinkLink)
        {
            if (!step()) continue;
            // A rejected step doesn't schedule another one.
            if (!_hasAnswer) EndTurn();
            return;
        }
        EndTurn();
    }

    int RandomRange(int min, int max) => _random?.Range(min, max) ?? _agent.Server.RandomRange(min, max);

    protected void EndTurn() => _agent.Handle(new EndTurn(PlayerId));

    protected void PlayCard(int skinId, int position)
    {
        if (_inTurn) _agent.Dispatch(new PlayCard(PlayerId, skinId, position));
    }

    /// <summary>One of the board's skills that are worth it now.</summary>
    bool UseSkill()
    {
        List<(Card Card, List<SkillParameter> Parameters)>? candidates = null;
        foreach (var card in _board.GetFighterCards(_ai))
        {
            if (card.Skill is ActiveSkill { CanUse: true } skill && ChoseTargets(skill) is { Count: > 0 } parameters)
                (candidates ??= []).Add((card, parameters));
        }
        if (candidates is null) return false;
        var chosen = candidates[Choices.Range(0, candidates.Count)];
        _agent.Dispatch(new UseSkill(PlayerId, chosen.Card.Field.Position, chosen.Parameters));
        return true;
    }

    /// <summary>Null leaves the skill unused.</summary>
    protected virtual List<SkillParameter>? ChoseTargets(ActiveSkill skill) => skill.GetAIParameters();

    /// <summary>Without an affordable card the turn is over, so the later steps always have one.</summary>
    bool CheckEndTurn()
    {
        foreach (int skinId in _ai.Hands)
        {
            if (IsAffordable(Tables.CardOfSkin(skinId))) return false;
        }
        EndTurn();
        return true;
    }

    bool IsAffordable(CardCfg card) => _ai.Stamina > 0 && card.Price <= _ai.Stamina;

    /// <summary>Plays a card in front of a broken crystal.</summary>
    protected virtual bool DefenseCrystals()
    {
        for (int column = 0; column < _ai.Crystals.Length; column++)
        {
            if (!_ai.Crystals[column].IsEmpty || !CheckColHasEmpty(column)) continue;
            PlayAt(ChoseHandCard(), column);
            return true;
        }
        return false;
    }

    /// <summary>Plays a vanguard where the other side is weakest.</summary>
    protected virtual bool FastBreak()
    {
        int skinId = ChoseHandVanGuardCard();
        if (skinId == 0 || GetAttackPosition(skinId) is not { } position) return false;
        PlayCard(skinId, position);
        return true;
    }

    /// <summary>Plays a card into an empty column.</summary>
    bool DefenseEmpty()
    {
        for (int column = 0; column < Board.ColumnNum; column++)
        {
            if (!_board.GetColumnCards(_ai, Camp.Self, column).IsEmpty || !CheckColHasEmpty(column)) continue;
            PlayAt(ChoseHandCard(), column);
            return true;
        }
        return false;
    }

    /// <summary>Replaces a marked or damaged guard, or else the cheapest one.</summary>
    bool Replace()
    {
        int skinId = ChoseHandGuardCard();
        if (skinId == 0) return false;
        Card? marked = null, hurt = null, cheapest = null;
        foreach (var card in _board.GetFighterCards(_ai))
        {
            if (!card.IsGuard || !card.CanReplace) continue;
            if (cheapest is null || card.Cfg.Price < cheapest.Cfg.Price) cheapest = card;
            if (card.HasMark && (marked is null || card.Cfg.Price < marked.Cfg.Price)) marked = card;
            if (hurt is null || (Damage(card), card.Cfg.Price).CompareTo((Damage(hurt), hurt.Cfg.Price)) >= 0) hurt = card;
        }
        if (cheapest is null) return false;
        var target = marked ?? (Damage(hurt!) > 0 ? hurt! : cheapest);
        PlayCard(skinId, target.Field.Position);
        return true;

        static int Damage(Card card) => card.Cfg.Hp - card.Health;
    }

    /// <summary>The affordable card of the highest property, the latest of equals.</summary>
    int ChoseHandCard()
    {
        int best = 0;
        var property = CardProperty.Ice;
        foreach (int skinId in _ai.Hands)
        {
            var card = Tables.CardOfSkin(skinId);
            if (!IsAffordable(card) || card.Property < property) continue;
            property = card.Property;
            best = skinId;
        }
        return best;
    }

    int ChoseHandVanGuardCard() => ChoseHandCard(CardType.Vanguard);

    int ChoseHandGuardCard() => ChoseHandCard(CardType.Guard);

    /// <summary>The affordable card of that type which is most urgent to play, the latest of equals; 0 without one.</summary>
    int ChoseHandCard(CardType type)
    {
        int best = 0;
        float priority = float.NegativeInfinity;
        foreach (int skinId in _ai.Hands)
        {
            var card = Tables.CardOfSkin(skinId);
            if (card.Type != type || !IsAffordable(card) || card.PlayPriority < priority) continue;
            priority = card.PlayPriority;
            best = skinId;
        }
        return best;
    }

    bool CheckColHasEmpty(int column) => FreePositions(column).Count > 0;

    (int Front, int Count) FreePositions(int column)
    {
        var positions = _board.GetFighterColumPositions(_ai, Camp.Self, column);
        bool front = IsFree(positions[0]), back = IsFree(positions[1]);
        return (front ? positions[0] : positions[1], (front ? 1 : 0) + (back ? 1 : 0));
    }

    bool IsFree(int position) => _board[position] is { Card: null, CanPlayCard: true };

    void PlayAt(int skinId, int column) => PlayCard(skinId, ChosePlayPosition(skinId, column));

    int ChosePlayPosition(int skinId, int column)
    {
        // Drawn even when there is no choice.
        int draw = RandomRange(0, 100);
        var (position, count) = FreePositions(column);
        bool inFront = Tables.CardOfSkin(skinId).FrontProbability >= draw;
        return count == 2 && !inFront ? position + 1 : position;
    }

    /// <summary>
    /// First an undefended column, the one with the weakest crystal; then that of the weakest card that stands in the open.
    /// Null when there is no way.
    /// </summary>
    int? GetAttackPosition(int skinId)
    {
        int best = -1;
        for (int column = 0; column < Board.ColumnNum; column++)
        {
            if (!CheckColHasEmpty(column) || !_board.GetColumnCards(_player, Camp.Self, column).IsEmpty) continue;
            if (best < 0 || _player.Crystals[column].Health < _player.Crystals[best].Health) best = column;
        }
        if (best >= 0) return ChosePlayPosition(skinId, best);
        int lowest = int.MaxValue;
        foreach (var card in _board.GetFighterCards(_player))
        {
            int front = card.Field.GetFrontPosition(), column = card.Field.PositionToColumn();
            if (card.Health >= lowest || !CheckColHasEmpty(column) || front >= 0 && _board[front].Card is not null) continue;
            lowest = card.Health;
            best = column;
        }
        return best >= 0 ? ChosePlayPosition(skinId, best) : null;
    }
}
