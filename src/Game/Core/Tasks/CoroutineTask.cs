using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// The result of a main-thread method that respects the frame's time: it starts at once while there is some left, otherwise in the next
/// frame. Await it at once and once: it is used again as soon as it is done. A method that fails is logged, and whoever awaits it never
/// goes on. Inside, only the game's own awaitables can be awaited; with another one it doesn't compile.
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
    public T GetResult() => _result;

    internal void SetResult(T value)
    {
        (IsCompleted, _result) = (true, value);
        (var next, _next) = (_next, null);
        next?.Invoke();
    }

    internal void Clear() => (IsCompleted, _next, _result) = (false, null, default!);
}
