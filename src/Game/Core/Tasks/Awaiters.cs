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
    public void OnCompleted(Action continuation) => _continuation = continuation;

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
