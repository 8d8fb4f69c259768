namespace Kelvarin.Engine;

/// <summary>
/// Updates all tweens of a world. A tween applies its start value in the frame it was created and advances from the next frame on; one with
/// zero duration reaches its end value before that frame is drawn.
/// </summary>
sealed class Tweens : WorldPart
{
    /// <summary>Limit per frame for chains of zero-duration tweens that start each other.</summary>
    const int MaxChain = 8;

    readonly List<TweenState> _runs = [], _dead = [];
    readonly Stack<TweenState> _free = [];
    List<TweenState> _new = [], _starting = [];

    /// <summary>While above 0, tweens apply their values without invoking callbacks.</summary>
    public int SuppressCallbacks;

    public bool HasDead;

    public static bool IsDestroyed(object target) => target switch
    {
        Destroyable living => living.IsDestroyed,
        Material material => material.IsDestroyed,
        _ => false,
    };

    public static TweenState Start(object target, TweenValue? value, double duration)
    {
        ArgumentNullException.ThrowIfNull(target);
        var tweens = World.Current.Part<Tweens>();
        if (!tweens._free.TryPop(out var run)) run = new TweenState();
        run.Rent(tweens, target, value, duration);
        tweens._runs.Add(run);
        return run;
    }

    public void AddNew(TweenState run)
    {
        if (run.IsNew) return;
        run.IsNew = true;
        _new.Add(run);
    }

    protected internal override PartOrder Order => PartOrder.Tweens;

    protected internal override void OnAnimate()
    {
        float real = World.Clock.UnscaledDelta, game = World.Clock.Delta;
        for (int i = 0, count = _runs.Count; i < count; i++)
        {
            var run = _runs[i];
            if (run.IsDead || run.Parent is not null) continue;
            if (IsDestroyed(run.Target)) run.Kill();
            else if (run.IsPlaying && !run.IsNew) run.Advance(run.IsOnGameTime ? game : real);
        }
        StartNew();
        if (HasDead) Sweep();
    }

    /// <summary>Applies the start values of tweens created in late hooks, which may need another layout pass.</summary>
    protected internal override void OnBeforeDraw()
    {
        if (_new.Count == 0) return;
        StartNew();
        World.Part<Layouts>().Flush();
    }

    void StartNew()
    {
        for (int i = 0; i < MaxChain && _new.Count > 0; i++)
        {
            (_new, _starting) = (_starting, _new);
            foreach (var run in _starting)
            {
                if (!run.IsNew) continue;
                run.IsNew = false;
                if (run.IsPlaying && run.Parent is null && !IsDestroyed(run.Target)) run.Advance(0);
            }
            _starting.Clear();
        }
    }

    /// <summary>Returns killed tweens to the pool. Sequence steps leave the list and are returned with their sequence.</summary>
    void Sweep()
    {
        HasDead = false;
        int end = 0;
        for (int i = 0; i < _runs.Count; i++)
        {
            var run = _runs[i];
            if (run.Parent is not null) continue;
            if (!run.IsDead) _runs[end++] = run;
            else _dead.Add(run);
        }
        _runs.RemoveRange(end, _runs.Count - end);
        // Release last: a step still in the list would be pooled twice.
        foreach (var run in _dead) Release(run, _free);
        _dead.Clear();
    }

    public static void Release(TweenState run, Stack<TweenState> free)
    {
        run.Steps?.Release(free);
        run.Clear();
        free.Push(run);
    }

    /// <summary>Invokes a function for each tween of a component, or of an object and its components.</summary>
    public static bool Any(Destroyable target, Func<TweenState, bool> call)
    {
        var runs = World.Current.Part<Tweens>()._runs;
        for (int i = 0, count = runs.Count; i < count; i++)
        {
            var run = runs[i];
            if (run.IsDead || run.Parent is not null) continue;
            if (run.Target != target && (target is not SceneObject || (run.Target as Component)?.Object != target)) continue;
            if (call(run)) return true;
        }
        return false;
    }
}
