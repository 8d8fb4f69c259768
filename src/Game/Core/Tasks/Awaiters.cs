using System.Runtime.CompilerServices;

namespace Auxiliary.Awaiters;

/// <summary>
/// Something to wait for that its owner completes with a plain call, again and again. It holds one continuation: a second await before
/// completion replaces the first. The continuation is taken out before it runs, so that it can await the same awaiter again.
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

    /// <summary>Whoever waits never goes on.</summary>
    internal void Forget() => _continuation = null;
}

/// <summary>Completed by a call: the end of an animation, a click.</summary>
public sealed class ActionAwaiter : Awaiter
{
    bool _isCompleted;

    public override bool IsCompleted => _isCompleted;

    /// <summary>From now on nobody waits, until the next <see cref="Invoke"/>.</summary>
    public void Completed() => _isCompleted = true;

    public void Invoke()
    {
        _isCompleted = false;
        Continue();
    }
}

/// <summary>Completed after a number of signals, one from each of several jobs.</summary>
public sealed class AsyncCompletedWaiter(int participantCount) : Awaiter
{
    public int ParticipantCount = participantCount;

    public int ParticipantsRemaining { get; private set; } = participantCount;
    public override bool IsCompleted => ParticipantsRemaining <= 0;

    public void Signal()
    {
        if (--ParticipantsRemaining == 0) Continue();
    }

    /// <summary>Starts a new count; whoever waited never goes on.</summary>
    public void ReSet()
    {
        Forget();
        ParticipantsRemaining = ParticipantCount;
    }
}

/// <summary>
/// Work that runs as a standard task, in the form that a coroutine task can await. How the work ended is asked of the task.
/// </summary>
public sealed class AsyncOperationAwaiter(Task asyncOp) : Awaiter
{
    public override bool IsCompleted => asyncOp.IsCompleted;
    public override void OnCompleted(Action continuation) => asyncOp.GetAwaiter().OnCompleted(continuation);
}

/// <summary>Holds those who await it until all have come, lets them go in the order of their coming, and is ready again.</summary>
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

/// <summary>Completed by a call that brings the result, such as the answer to a message box.</summary>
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
        // Read by now; but the continuation may have brought another result, which its own reader has had as well.
        _result = default!;
    }
}
