using Kelvarin.Rules;
using Script.UI.CardBattle.Renderers;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>
/// Twelve positions, 0 to 5 of the side that moves first and 6 to 11 of the other, each side as columns of front and back:
/// <code>
/// back      7   9  11
/// front     6   8  10
/// front     0   2   4
/// back      1   3   5
/// </code>
/// A row is counted from its own side (0 front, 1 back) or over the whole board (0 and 1 of the first side, 2 and 3 of the other).
/// </summary>
public sealed class Board : IEnumerable<Field>
{
    public const int FighterFieldNum = 6;
    public const int ColumnNum = 3;
    public const int FighterRowNum = 2;

    static readonly int[] _all = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
    static readonly int[][] _layout = [[0, 2, 4], [1, 3, 5], [6, 8, 10], [7, 9, 11]];
    static readonly int[][] _bothSides = [[0, 1, 6, 7], [2, 3, 8, 9], [4, 5, 10, 11]];

    readonly Field[] _fields = new Field[2 * FighterFieldNum];

    internal Board(Server server, Fighter offensive, Fighter defensive, List<FieldInitData> cards)
    {
        Server = server;
        for (int i = 0; i < _fields.Length; i++) _fields[i] = new Field(this, i < FighterFieldNum ? offensive : defensive, i);
        foreach (var card in cards)
        {
            if (card.SkinId != 0) _fields[card.FieldId].Initialize(card);
        }
    }

    public Server Server { get; }

    public Field this[int position] => _fields[position];

    public static bool IsPosition(int position) => (uint)position < 2 * FighterFieldNum;

    public bool IsFighterField(Fighter fighter, int position) =>
        position >= fighter.FieldOffset && position < fighter.FieldOffset + FighterFieldNum;

    public bool IsFighterHasEnterCard(Fighter fighter) => !GetFighterCards(fighter).IsEmpty;

    public bool IsCanPutCardTo(int position, int skinId) => _fields[position].IsCanPutOnCard(skinId);

    /// <summary>The position across the middle, in the same column and row.</summary>
    public Field GetEnemyField(int position) => _fields[(position + FighterFieldNum) % _fields.Length];

    public ReadOnlySpan<int> GetRowPositions(int row) => _layout[row];

    public ReadOnlySpan<int> GetFighterRowPositions(Fighter fighter, Camp camp, int row) =>
        _layout[RelativelyRow2Absolute(fighter, camp, row)];

    public int RelativelyRow2Absolute(Fighter fighter, Camp camp, int row) => camp switch
    {
        Camp.Self => fighter.RelativelyRow2Absolute(row),
        Camp.Enemy => fighter.Enemy.RelativelyRow2Absolute(row),
        _ => throw new ArgumentException($"行不支持{camp}方式"),
    };

    /// <summary>Front before back; for both sides the one that moves first comes first.</summary>
    public ReadOnlySpan<int> GetFighterColumPositions(Fighter fighter, Camp camp, int column) => camp switch
    {
        Camp.Self => _all.AsSpan(fighter.FieldOffset + 2 * column, 2),
        Camp.Enemy => _all.AsSpan(fighter.Enemy.FieldOffset + 2 * column, 2),
        _ => _bothSides[column],
    };

    public ReadOnlySpan<int> GetFighterPositions(Fighter fighter) => _all.AsSpan(fighter.FieldOffset, FighterFieldNum);

    public Field[] GetRowFields(int row) => FieldsAt(GetRowPositions(row));

    public Field[] GetRowFields(Fighter fighter, Camp camp, int row) => FieldsAt(GetFighterRowPositions(fighter, camp, row));

    public Field[] GetColumnFields(Fighter fighter, Camp camp, int column) => FieldsAt(GetFighterColumPositions(fighter, camp, column));

    Field[] FieldsAt(ReadOnlySpan<int> positions) => Array.ConvertAll(positions.ToArray(), position => _fields[position]);

    public CardSequence GetAllCards() => new(_fields, _all);

    public CardSequence GetRowCards(int row) => new(_fields, GetRowPositions(row));

    public CardSequence GetRowCards(Fighter fighter, Camp camp, int row) => new(_fields, GetFighterRowPositions(fighter, camp, row));

    public CardSequence GetColumnCards(Fighter fighter, Camp camp, int column) =>
        new(_fields, GetFighterColumPositions(fighter, camp, column));

    public CardSequence GetFighterCards(Fighter fighter) => new(_fields, GetFighterPositions(fighter));

    /// <summary>For both sides the crystal of the player whose turn it is comes first.</summary>
    public Crystal[] GetFighterCrystals(Fighter fighter, Camp camp, int column) => camp switch
    {
        Camp.Self => [fighter.Crystals[column]],
        Camp.Enemy => [fighter.Enemy.Crystals[column]],
        _ => [Server.TurnFighter.Crystals[column], Server.NextTurnFighter.Crystals[column]],
    };

    /// <summary>Puts a card on one of the fighter's own positions; the guard it replaces goes back to the hand.</summary>
    internal void PlayCard(int position, int skinId)
    {
        _fields[position].ReCallCard();
        _fields[position].PlayCard(skinId);
    }

    /// <summary>A card on the new position is overwritten without its leave handling.</summary>
    public void MoveCard(int oldPosition, int newPosition)
    {
        var card = _fields[oldPosition].Card;
        _fields[newPosition].MoveCard(card);
        _fields[oldPosition].MoveCard(null);
        if (Server.IsWatched) Server.Render(new RenderMoveCard(oldPosition, newPosition));
    }

    /// <summary>The cards of two positions change places; the viewer sees one move, which it plays as an exchange.</summary>
    public void ExchangeCards(int position, int other)
    {
        var card = _fields[position].Card;
        var otherCard = _fields[other].Card;
        if (card is null && otherCard is null) return;
        _fields[position].MoveCard(otherCard);
        _fields[other].MoveCard(card);
        if (Server.IsWatched) Server.Render(new RenderMoveCard(position, other));
    }

    internal void WhenTurnBegin(long playerId)
    {
        foreach (var field in _fields)
        {
            field.CalcDuration(playerId);
            field.Card?.Skill.WhenTurnBegin(playerId);
        }
    }

    /// <summary>Every card of the fighter that still stands when its turn comes attacks, in the order of positions.</summary>
    internal void AutoFighter(Fighter fighter)
    {
        foreach (var card in GetFighterCards(fighter)) card.DoAttack();
    }

    internal void AddTo(ref StateHash hash)
    {
        foreach (var field in _fields) field.AddTo(ref hash);
    }

    public IEnumerator<Field> GetEnumerator() => ((IEnumerable<Field>)_fields).GetEnumerator();

    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => GetEnumerator();
}
