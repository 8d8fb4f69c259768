namespace Kelvarin.Game;

/// <summary>A fighter's action points: one item for each, and the numbers "left / unlocked".</summary>
public sealed partial class ActionPointRenderer : Component
{
    const float _fillInterval = 0.15f, _emptyInterval = 0.1f;
    const float PulseScale = 3, PulseDuration = 0.15f;

    [Stored] Transform _apItemsAnchor;
    [Stored] Label _valueText, _unLockedText;

    readonly Queue<int> _modifyQue = [];
    ApItemRenderer[] _apItemsRenderer = [];
    int _value, _unLocked;

    /// <summary>The sum of the changes that have not reached <see cref="Value"/> yet.</summary>
    int _pending;

    /// <summary>The points shown as left. Negative when the cards on the board cost more than is unlocked.</summary>
    public int Value
    {
        get => _value;
        set
        {
            _value = value;
            _valueText.Text = $"{value}";
            for (int i = 0; i < _apItemsRenderer.Length; i++) _apItemsRenderer[i].ItemStatus = StatusOf(i);
        }
    }

    public int UnLocked
    {
        get => _unLocked;
        set
        {
            int before = _unLocked;
            _unLocked = value;
            _unLockedText.Text = $"{value}";
            for (int i = Math.Max(0, Math.Min(before, value)); i < _apItemsRenderer.Length; i++)
                _apItemsRenderer[i].ItemStatus = StatusOf(i);
            ShowGain(value - 1);
        }
    }

    /// <summary>True while <see cref="Value"/> lags behind the changes that were asked for.</summary>
    public bool IsModifying { get; private set; }

    protected override void OnCreate() => _apItemsRenderer = [.. _apItemsAnchor.Object.GetAllInChildren<ApItemRenderer>()];

    public void Initialize(FighterInitData data)
    {
        if (data.PlayerId == CardBattleManager.Agent.ViewTargetId) Array.Reverse(_apItemsRenderer);
        UnLocked = data.StaminaUnLocked;
        Value = data.InitStamina;
    }

    public void ModifyUnLocked(int diff) => UnLocked += diff;

    /// <summary>Ends at these numbers, whatever changes are still playing.</summary>
    public void Resync(int value, int unLocked)
    {
        if (UnLocked != unLocked) UnLocked = unLocked;
        if (Value + _pending != value) Modify(value - Value - _pending);
    }

    /// <summary>Fills or empties the items one by one, after the changes that are still playing.</summary>
    public async void Modify(int diff)
    {
        _modifyQue.Enqueue(diff);
        _pending += diff;
        if (IsModifying) return;
        IsModifying = true;
        while (_modifyQue.TryDequeue(out int next))
        {
            await AnimateItems(next);
            Value += next;
            _pending -= next;
            await _valueText.Transform.ScaleTo(PulseScale, PulseDuration).BackAndForth(2).WaitForCompletion();
        }
        IsModifying = false;
    }

    async CoroutineTask AnimateItems(int diff)
    {
        // Points below zero or beyond the bar have no item.
        int from = Math.Clamp(_value, 0, _apItemsRenderer.Length);
        int to = Math.Clamp(_value + diff, 0, _apItemsRenderer.Length);
        var waiter = new AsyncCompletedWaiter(Math.Abs(to - from));
        for (int i = from; i < to; i++)
        {
            if (i > from) await this.Delay(_fillInterval);
            _apItemsRenderer[i].BeFill(waiter);
        }
        for (int i = from - 1; i >= to; i--)
        {
            if (i < from - 1) await this.Delay(_emptyInterval);
            _apItemsRenderer[i].BeEmpty(waiter);
        }
        await waiter;
    }

    async void ShowGain(int index)
    {
        if (_apItemsRenderer.ElementAtOrDefault(index) is { } item) await item.Active();
    }

    ApItemStatus StatusOf(int index) =>
        index >= _unLocked ? ApItemStatus.Locked : index < _value ? ApItemStatus.Filled : ApItemStatus.Empty;
}
