using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>A stack-allocated snapshot of up to a full board of cards, unaffected by later board changes.</summary>
public struct CardGroup
{
    Slots _slots;

    public int Count { get; private set; }

    public readonly Card this[int index] => _slots[index];

    public void Add(Card card) => _slots[Count++] = card;

    public void Clear() => Count = 0;

    [UnscopedRef]
    public readonly ReadOnlySpan<Card>.Enumerator GetEnumerator() => ((ReadOnlySpan<Card>)_slots)[..Count].GetEnumerator();

    public readonly List<Card> ToList() => Fill<Card>([]);

    /// <summary>As the attachers of one buff.</summary>
    public readonly List<ITriggerAttachable> ToAttachers() => Fill<ITriggerAttachable>([]);

    readonly List<T> Fill<T>(List<T> list) where T : class
    {
        for (int i = 0; i < Count; i++) list.Add((T)(object)_slots[i]);
        return list;
    }

    [InlineArray(12)]
    struct Slots
    {
        Card _first;
    }
}
