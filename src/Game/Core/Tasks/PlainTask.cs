using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Kelvarin.Game;

/// <summary>
/// What resource tasks and reader tasks are made of. Unlike a <see cref="CoroutineTask"/> it starts at once, isn't used again, and hands
/// its failure to whoever awaits it.
/// </summary>
public abstract class PlainTask : INotifyCompletion
{
    ExceptionDispatchInfo? _exception;
    IAsyncStateMachine _method = null!;
    Action? _continuation;

    public bool IsCompleted { get; private set; }

    /// <summary>Throws when somebody waits already.</summary>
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

    /// <summary>Its method has begun to wait for this.</summary>
    private protected virtual void Awaits(object awaiter) { }

    private protected void Complete()
    {
        IsCompleted = true;
        (var continuation, _continuation) = (_continuation, null);
        continuation?.Invoke();
    }

    private protected void Rethrow() => _exception?.Throw();
}
