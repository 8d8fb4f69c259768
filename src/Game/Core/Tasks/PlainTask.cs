using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Kelvarin.Game;

/// <summary>
/// Base of resource tasks and reader tasks. Unlike a <see cref="CoroutineTask"/>, it starts immediately, isn't pooled, and rethrows its
/// exception in the awaiter.
/// </summary>
public abstract class PlainTask : INotifyCompletion
{
    ExceptionDispatchInfo? _exception;
    IAsyncStateMachine _method = null!;
    Action? _continuation;

    public bool IsCompleted { get; private set; }

    /// <summary>Throws if the task already has a waiter.</summary>
    public void OnCompleted(Action continuation)
    {
        if (IsCompleted) continuation();
        else _continuation = _continuation is null ? continuation : throw new InvalidOperationException("The task is awaited already");
    }

    public void SetException(Exception e)
    {
        _exception = ExceptionDispatchInfo.Capture(e);
        Complete();
    }

    internal void Start(IAsyncStateMachine method) => (_method = method).MoveNext();

    internal void Await(INotifyCompletion awaiter)
    {
        Awaits(awaiter);
        awaiter.OnCompleted(_method.MoveNext);
    }

    /// <summary>Called when the task's method starts awaiting something.</summary>
    private protected virtual void Awaits(object awaiter) { }

    private protected void Complete()
    {
        IsCompleted = true;
        (var continuation, _continuation) = (_continuation, null);
        continuation?.Invoke();
    }

    private protected void Rethrow() => _exception?.Throw();
}
