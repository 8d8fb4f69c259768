namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>
/// The cards on some positions, in order. Positions are read lazily, so a card that dies during the iteration is skipped.
/// </summary>
public readonly ref struct CardSequence
{
    readonly Field[] _fields;
    readonly ReadOnlySpan<int> _positions;

    internal CardSequence(Field[] fields, ReadOnlySpan<int> positions)
    {
        _fields = fields;
        _positions = positions;
    }

    public Enumerator GetEnumerator() => new(_fields, _positions);

    /// <summary>The cards that stand there now.</summary>
    public CardGroup ToGroup()
    {
        var group = new CardGroup();
        foreach (var card in this) group.Add(card);
        return group;
    }

    public bool IsEmpty => !GetEnumerator().MoveNext();

    public ref struct Enumerator
    {
        readonly Field[] _fields;
        readonly ReadOnlySpan<int> _positions;
        int _next;
        Card? _current;

        internal Enumerator(Field[] fields, ReadOnlySpan<int> positions)
        {
            _fields = fields;
            _positions = positions;
        }

        public readonly Card Current => _current!;

        public bool MoveNext()
        {
            while (_next < _positions.Length)
            {
                if (_fields[_positions[_next++]].Card is not { } card) continue;
                _current = card;
                return true;
            }
            return false;
        }
    }
}
