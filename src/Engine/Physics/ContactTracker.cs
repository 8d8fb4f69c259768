using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// Collects what touches during a step and reports it afterwards: first the ends, then the stays, then the begins in the order in which
/// they happened. Handlers never run inside a solver or inside each other, so they may change or destroy anything.
/// </summary>
sealed class ContactTracker(PhysicsPart physics)
{
    readonly Dictionary<(int, int, bool), ContactPair> _byColliders = [];
    readonly List<ContactPair> _pairs = [];
    readonly Queue<ContactPair> _ending = [];
    readonly Stack<ContactPair> _pool = [];
    [ThreadStatic] static long _lastId;
    long _step;
    bool _isSending;

    public bool Contains(Collider a, Collider b) => _byColliders.ContainsKey(KeyOf(a, b, a.IsTrigger || b.IsTrigger));

    /// <summary>Notes that two colliders touch in this step. The normal points from <paramref name="a"/> to <paramref name="b"/>.</summary>
    public void Touch(Collider a, Collider b, float time, Vector3 point = default, Vector3 normal = default)
    {
        bool isTrigger = a.IsTrigger || b.IsTrigger;
        if (!_byColliders.TryGetValue(KeyOf(a, b, isTrigger), out var pair)) pair = Add(a, b, isTrigger, time);
        pair.Step = _step;
        pair.Point = point;
        pair.Normal = pair.First == a ? -normal : normal;
    }

    /// <summary>Ends every contact of a collider: at once, or, when called from a contact handler, right after that contact.</summary>
    public void EndAll(Collider collider)
    {
        while (collider.Pairs.Count > 0) End(collider.Pairs[^1]);
        if (_isSending) return;
        _isSending = true;
        SendEnds();
        _isSending = false;
    }

    public void FinishStep()
    {
        foreach (var pair in _pairs)
            if (!pair.IsOver && pair.Step != _step && !pair.IsSuspended && !IsResting(pair)) End(pair);
        _step++;

        _isSending = true;
        SendEnds();
        foreach (var pair in _pairs)
        {
            if (pair.IsOver) continue;
            if (!pair.IsSuspended)
            {
                if (pair.HasBegun) pair.SendStay();
                else pair.SendBegin();
            }
            // Switched off by an earlier handler of this step: the contact never happened.
            else if (!pair.HasBegun) End(pair);
            SendEnds();
        }
        _isSending = false;
        Recycle();
    }

    /// <summary>Solvers say nothing of sleeping bodies, and let resting ones part by a hair now and then.</summary>
    bool IsResting(ContactPair pair) =>
        pair is { IsTrigger: false, First.IsTrigger: false, Second.IsTrigger: false }
        && physics.CanTouch(pair.First, pair.Second)
        && physics.AreClose(pair.First, pair.Second);

    ContactPair Add(Collider a, Collider b, bool isTrigger, float time)
    {
        var pair = _pool.TryPop(out var pooled) ? pooled : new ContactPair();
        (pair.First, pair.Second) = a.Id < b.Id ? (a, b) : (b, a);
        pair.Id = ++_lastId;
        pair.IsTrigger = isTrigger;
        pair.Time = time;
        pair.RelativeVelocity = VelocityOf(pair.Second) - VelocityOf(pair.First);
        _byColliders.Add(KeyOf(a, b, isTrigger), pair);
        a.Pairs.Add(pair);
        b.Pairs.Add(pair);

        int index = _pairs.Count;
        while (index > 0 && !_pairs[index - 1].HasBegun && _pairs[index - 1].Time > time) index--;
        _pairs.Insert(index, pair);
        return pair;
    }

    void End(ContactPair pair)
    {
        pair.IsOver = true;
        _byColliders.Remove(KeyOf(pair.First, pair.Second, pair.IsTrigger));
        pair.First.Pairs.Remove(pair);
        pair.Second.Pairs.Remove(pair);
        if (pair.HasBegun) _ending.Enqueue(pair);
    }

    void SendEnds()
    {
        while (_ending.TryDequeue(out var pair)) pair.SendEnd();
    }

    void Recycle()
    {
        int kept = 0;
        for (int i = 0; i < _pairs.Count; i++)
        {
            var pair = _pairs[i];
            if (!pair.IsOver)
            {
                _pairs[kept++] = pair;
                continue;
            }
            pair.Clear();
            _pool.Push(pair);
        }
        _pairs.RemoveRange(kept, _pairs.Count - kept);
    }

    static Vector3 VelocityOf(Collider collider) => collider.AttachedBody?.StepVelocity ?? default;

    static (int, int, bool) KeyOf(Collider a, Collider b, bool isTrigger) => (Math.Min(a.Id, b.Id), Math.Max(a.Id, b.Id), isTrigger);
}
