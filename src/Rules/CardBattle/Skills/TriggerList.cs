using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>
/// Skills and buffs registered with one owner, in registration order. It may change during iteration: removed entries are not called, added
/// ones wait for the next iteration, and no entry is called twice.
/// </summary>
sealed class TriggerList
{
    ITriggerable?[] _entries = new ITriggerable?[4];
    int _count;
    int _walks;
    bool _hasGaps;

    public void Add(ITriggerable entry)
    {
        if (_count == _entries.Length) Array.Resize(ref _entries, _count * 2);
        _entries[_count++] = entry;
    }

    public void Remove(ITriggerable entry)
    {
        int at = Array.IndexOf(_entries, entry, 0, _count);
        if (at < 0) return;
        _entries[at] = null;
        _hasGaps = true;
        Close();
    }

    public void Clear()
    {
        Array.Clear(_entries, 0, _count);
        _hasGaps = true;
        Close();
    }

    public void FireNewestFirst(TriggerTimeType time)
    {
        _walks++;
        for (int i = _count - 1; i >= 0; i--)
        {
            if (_entries[i] is { } entry && entry.TriggerTime == time) entry.Trigger();
        }
        _walks--;
        Close();
    }

    public void FireOldestFirst(TriggerTimeType time)
    {
        _walks++;
        for (int i = 0, end = _count; i < end; i++)
        {
            if (_entries[i] is { } entry && entry.TriggerTime == time) entry.Trigger();
        }
        _walks--;
        Close();
    }

    public void CountDownNewestFirst(long playerId)
    {
        _walks++;
        for (int i = _count - 1; i >= 0; i--) (_entries[i] as Buff)?.CalcDuration(playerId);
        _walks--;
        Close();
    }

    public void CountDownOldestFirst(long playerId)
    {
        _walks++;
        for (int i = 0, end = _count; i < end; i++) (_entries[i] as Buff)?.CalcDuration(playerId);
        _walks--;
        Close();
    }

    public void DetachBuffs()
    {
        _walks++;
        for (int i = 0, end = _count; i < end; i++) (_entries[i] as Buff)?.Detach();
        _walks--;
        Close();
    }

    /// <summary>Whether a buff lies here that shows on its holder; the link that a card releases does not.</summary>
    public bool HasMark()
    {
        for (int i = 0; i < _count; i++)
        {
            if (_entries[i] is Buff and not DeadthLink) return true;
        }
        return false;
    }

    /// <summary>Whether a buff held here is attached to this card, and so shows on it.</summary>
    public bool HasBuffOn(ITriggerAttachable card)
    {
        for (int i = 0; i < _count; i++)
        {
            if (_entries[i] is Buff buff && buff.Attachers.Contains(card)) return true;
        }
        return false;
    }

    public void AddTo(ref StateHash hash)
    {
        for (int i = 0; i < _count; i++)
        {
            if (_entries[i] is Buff buff) buff.AddTo(ref hash);
            else if (_entries[i] is Skill skill) hash.Add(skill.Owner.Field.Position);
        }
        hash.Add(-1);
    }

    void Close()
    {
        if (_walks > 0 || !_hasGaps) return;
        int kept = 0;
        for (int i = 0; i < _count; i++)
        {
            if (_entries[i] is { } entry) _entries[kept++] = entry;
        }
        Array.Clear(_entries, kept, _count - kept);
        _count = kept;
        _hasGaps = false;
    }
}
