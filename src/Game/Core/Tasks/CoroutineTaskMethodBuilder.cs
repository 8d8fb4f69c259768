using System.ComponentModel;
using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// Marks what a <see cref="CoroutineTask"/> method may await. Awaiting a standard task doesn't compile, because it would resume at the
/// wrong time; let such a method return a <see cref="Task"/>.
/// </summary>
public interface IAwaitableInCoroutineTask;

/// <summary>The async method builder of <see cref="CoroutineTask"/>. It is pooled together with its task.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class CoroutineTaskMethodBuilder
{
    static readonly WorldLocal<CachePool<CoroutineTaskMethodBuilder>> _pool = new(() => new(12));

    readonly CoroutineSteps _steps = new();

    public CoroutineTask Task { get; } = new();

    public static CoroutineTaskMethodBuilder Create()
    {
        var builder = _pool.Value.Alloc();
        builder.Task.Clear();
        return builder;
    }

    public void SetResult()
    {
        Task.SetResult();
        _steps.End();
        _pool.Value.Free(this);
    }

    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine => _steps.Start(stateMachine);

    public void AwaitOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine => _steps.Await(awaiter);

    public void AwaitUnsafeOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : ICriticalNotifyCompletion, IAwaitableInCoroutineTask where TStateMachine : IAsyncStateMachine =>
        _steps.Await(awaiter);

    public void SetStateMachine(IAsyncStateMachine stateMachine) { }

    public void SetException(Exception exception) => CoroutineSteps.Fail(exception);
}

/// <inheritdoc cref="CoroutineTaskMethodBuilder"/>
[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class CoroutineTaskMethodBuilder<T>
{
    static readonly WorldLocal<CachePool<CoroutineTaskMethodBuilder<T>>> _pool = new(() => new(12));

    readonly CoroutineSteps _steps = new();

    public CoroutineTask<T> Task { get; } = new();

    public static CoroutineTaskMethodBuilder<T> Create()
    {
        var builder = _pool.Value.Alloc();
        builder.Task.Clear();
        return builder;
    }

    public void SetResult(T result)
    {
        Task.SetResult(result);
        _steps.End();
        _pool.Value.Free(this);
    }

    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine => _steps.Start(stateMachine);

    public void AwaitOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine => _steps.Await(awaiter);

    public void AwaitUnsafeOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : ICriticalNotifyCompletion, IAwaitableInCoroutineTask where TStateMachine : IAsyncStateMachine =>
        _steps.Await(awaiter);

    public void SetStateMachine(IAsyncStateMachine stateMachine) { }

    public void SetException(Exception exception) => CoroutineSteps.Fail(exception);
}
