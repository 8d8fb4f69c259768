using System.Runtime.CompilerServices;

namespace Auxiliary.Awaiters;

/// <summary>
/// A reusable awaitable that its owner completes with a method call. It holds one continuation, so a second await replaces the first. The
/// continuation is cleared before it runs, so that it can await the same awaiter again.
/// </summary>
public abstract class Awaiter : INotifyCompletion
{
    Action? _continuation;

    public abstract bool IsCompleted { get; }
    public Awaiter GetAwaiter() => this;
    public void GetResult() { }
    public virtual void OnCompleted(Action continuation) => _continuation = continuation;

    private protected void Continue()
    {
        (var continuation, _continuation) = (_continuation, null);
        continuation?.Invoke();
    }

    /// <summary>Drops the continuation, so that the waiter never resumes.</summary>
    internal void Forget() => _continuation = null;
}

/// <summary>An awaiter completed by a call, such as a click or the end of an animation.</summary>
public sealed class ActionAwaiter : Awaiter
{
    bool _isCompleted;

    public override bool IsCompleted => _isCompleted;

    /// <summary>Makes awaits return immediately, until the next <see cref="Invoke"/>.</summary>
    public void Completed() => _isCompleted = true;

    public void Invoke()
    {
        _isCompleted = false;
        Continue();
    }
}

/// <summary>An awaiter that completes after a number of signals, one from each of several jobs.</summary>
public sealed class AsyncCompletedWaiter(int participantCount) : Awaiter
{
    public int ParticipantCount = participantCount;

    public int ParticipantsRemaining { get; private set; } = participantCount;
    public override bool IsCompleted => ParticipantsRemaining <= 0;

    public void Signal()
    {
        if (--ParticipantsRemaining == 0) Continue();
    }

    /// <summary>Restarts the count and drops the current waiter.</summary>
    public void ReSet()
    {
        Forget();
        ParticipantsRemaining = ParticipantCount;
    }
}

/// <summary>Adapts a standard task so that a coroutine task can await it. Ask the task itself for its outcome.</summary>
public sealed class AsyncOperationAwaiter(Task asyncOp) : Awaiter
{
    public override bool IsCompleted => asyncOp.IsCompleted;
    public override void OnCompleted(Action continuation) => asyncOp.GetAwaiter().OnCompleted(continuation);
}

/// <summary>A reusable barrier: holds its waiters until all have arrived, then resumes them in order of arrival.</summary>
public sealed class AsyncVoidBarrier(int participantCount) : Awaiter
{
    readonly List<Action> _continuations = new(participantCount);

    public int ParticipantCount => participantCount;
    public int ParticipantsRemaining => participantCount - _continuations.Count;
    public override bool IsCompleted => ParticipantsRemaining == 0;

    public override void OnCompleted(Action continuation)
    {
        _continuations.Add(continuation);
        if (ParticipantsRemaining > 0) return;
        Action[] all = [.. _continuations];
        _continuations.Clear();
        foreach (var next in all) next();
    }
}

/// <summary>An awaiter completed by a call that supplies a result, such as the answer to a message box.</summary>
public sealed class ActionAwaiter<T> : INotifyCompletion
{
    Action? _continuation;
    T _result = default!;

    public bool IsCompleted => false;
    public ActionAwaiter<T> GetAwaiter() => this;
    public void OnCompleted(Action continuation) => _continuation = continuation;
    public T GetResult() => _result;

    public void Invoke(T result)
    {
        (var continuation, _continuation) = (_continuation, null);
        _result = result;
        continuation?.Invoke();
        // The result has been read by now, as has any further one that the continuation supplied.
        _result = default!;
    }
}
