using System.ComponentModel;
using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// Standard tasks don't have it, so a <see cref="CoroutineTask"/> method that awaits one doesn't compile: it would go on at the wrong time.
/// Let such a method return a <see cref="Task"/>.
/// </summary>
public interface IAwaitableInCoroutineTask;

/// <summary>What the compiler asks for to run a <see cref="CoroutineTask"/> method. It is kept, with its task, for the next call.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class CoroutineTaskMethodBuilder
{
    static readonly CachePool<CoroutineTaskMethodBuilder> _pool = new(12);

    readonly CoroutineSteps _steps = new();

    public CoroutineTask Task { get; } = new();

    public static CoroutineTaskMethodBuilder Create()
    {
        var builder = _pool.Alloc();
        builder.Task.Clear();
        return builder;
    }

    public void SetResult()
    {
        Task.SetResult();
        _steps.End();
        _pool.Free(this);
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
    static readonly CachePool<CoroutineTaskMethodBuilder<T>> _pool = new(12);

    readonly CoroutineSteps _steps = new();

    public CoroutineTask<T> Task { get; } = new();

    public static CoroutineTaskMethodBuilder<T> Create()
    {
        var builder = _pool.Alloc();
        builder.Task.Clear();
        return builder;
    }

    public void SetResult(T result)
    {
        Task.SetResult(result);
        _steps.End();
        _pool.Free(this);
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
