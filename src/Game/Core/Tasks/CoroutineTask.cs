using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// The return type of a time-sliced main-thread method: it starts immediately if the frame has time left, otherwise in the next frame.
/// Tasks are pooled, so await one immediately and only once. An exception is logged, and the caller never resumes. The method can await
/// only the game's own awaitables.
/// </summary>
[AsyncMethodBuilder(typeof(CoroutineTaskMethodBuilder))]
public sealed class CoroutineTask : INotifyCompletion
{
    Action? _next;

    public bool IsCompleted { get; private set; }
    public CoroutineTask GetAwaiter() => this;
    public void OnCompleted(Action continuation) => _next = continuation;
    public void GetResult() { }

    internal void SetResult()
    {
        IsCompleted = true;
        (var next, _next) = (_next, null);
        next?.Invoke();
    }

    internal void Clear() => (IsCompleted, _next) = (false, null);
}

/// <inheritdoc cref="CoroutineTask"/>
[AsyncMethodBuilder(typeof(CoroutineTaskMethodBuilder<>))]
public sealed class CoroutineTask<T> : INotifyCompletion
{
    Action? _next;
    T _result = default!;

    public bool IsCompleted { get; private set; }
    public CoroutineTask<T> GetAwaiter() => this;
    public void OnCompleted(Action continuation) => _next = continuation;

    /// <summary>Hands the result over, so that the pooled task doesn't keep a closed screen in memory.</summary>
    public T GetResult()
    {
        (var result, _result) = (_result, default!);
        return result;
    }

    internal void SetResult(T value)
    {
        (IsCompleted, _result) = (true, value);
        (var next, _next) = (_next, null);
        next?.Invoke();
    }

    internal void Clear() => (IsCompleted, _next, _result) = (false, null, default!);
}
