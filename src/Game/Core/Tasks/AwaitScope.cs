using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// How long a screen still wants the results it awaits: until the component is destroyed or, for a scope from
/// <see cref="AwaitScopeExtension.BeginRefresh"/>, until its next refresh begins.
/// </summary>
public readonly struct AwaitScope
{
    static readonly ConditionalWeakTable<Component, StrongBox<int>> _refreshCounts = [];

    readonly Component _owner;
    readonly StrongBox<int>? _refreshCount;
    readonly int _refresh;

    AwaitScope(Component owner, StrongBox<int>? refreshCount) =>
        (_owner, _refreshCount, _refresh) = (owner, refreshCount, refreshCount?.Value ?? 0);

    public bool IsCurrent => !_owner.IsDestroyed && (_refreshCount is null || _refreshCount.Value == _refresh);

    public static implicit operator AwaitScope(Component owner) => new(owner, null);

    internal static AwaitScope NextRefresh(Component owner)
    {
        var count = _refreshCounts.GetOrCreateValue(owner);
        count.Value++;
        return new(owner, count);
    }
}

/// <summary>
/// <c>await x.While(scope)</c> resumes only if the scope is still current. Use it for what a screen displays. Never put a change of the
/// player's data behind it: that belongs to the model, which gets every reply.
/// </summary>
public static class AwaitScopeExtension
{
    /// <summary>Starts a new refresh of this component and drops whatever its previous refresh still awaits.</summary>
    public static AwaitScope BeginRefresh(this Component owner) => AwaitScope.NextRefresh(owner);

    public static ScopedAwaiter<T> While<T>(this UnPackableAwaiter<T> reply, AwaitScope scope) where T : IIdUnPackable =>
        new(scope, reply.IsCompleted, reply, reply.GetResult);

    public static ScopedAwaiter<T> While<T>(this CoroutineTask<T> task, AwaitScope scope) =>
        new(scope, task.IsCompleted, task, task.GetResult);

    public static ScopedAwaiter<T> While<T>(this ActionAwaiter<T> answer, AwaitScope scope) =>
        new(scope, answer.IsCompleted, answer, answer.GetResult);

    public static ScopedAwaiter<T> While<T>(this Task<T> task, AwaitScope scope) =>
        new(scope, task.IsCompleted, task.GetAwaiter(), task.GetAwaiter().GetResult);

    public static ScopedAwaiter While(this CoroutineTask task, AwaitScope scope) => new(scope, task.IsCompleted, task, task.GetResult);

    public static ScopedAwaiter While(this Awaiter awaiter, AwaitScope scope) =>
        new(scope, awaiter.IsCompleted, awaiter, awaiter.GetResult);

    public static ScopedAwaiter While(this YieldCheckAwaiter pause, AwaitScope scope) =>
        new(scope, pause.IsCompleted, pause, static () => { });

    public static ScopedAwaiter While(this Task task, AwaitScope scope) =>
        new(scope, task.IsCompleted, task.GetAwaiter(), task.GetAwaiter().GetResult);
}

/// <summary>Wraps an awaiter and discards the continuation once the scope has ended.</summary>
public readonly struct ScopedAwaiter(AwaitScope scope, bool isCompleted, INotifyCompletion inner, Action getResult) : INotifyCompletion
{
    public bool IsCompleted => isCompleted && scope.IsCurrent;
    public ScopedAwaiter GetAwaiter() => this;
    public void GetResult() => getResult();
    public void OnCompleted(Action continuation) => Resume(inner, scope, continuation);

    internal static void Resume(INotifyCompletion inner, AwaitScope scope, Action continuation)
    {
        if (!scope.IsCurrent) return;
        inner.OnCompleted(() =>
        {
            if (scope.IsCurrent) continuation();
        });
    }
}

/// <inheritdoc cref="ScopedAwaiter"/>
public readonly struct ScopedAwaiter<T>(AwaitScope scope, bool isCompleted, INotifyCompletion inner, Func<T> getResult) : INotifyCompletion
{
    public bool IsCompleted => isCompleted && scope.IsCurrent;
    public ScopedAwaiter<T> GetAwaiter() => this;
    public T GetResult() => getResult();
    public void OnCompleted(Action continuation) => ScopedAwaiter.Resume(inner, scope, continuation);
}
