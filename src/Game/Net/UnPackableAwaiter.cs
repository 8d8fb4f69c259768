using System.Runtime.CompilerServices;

namespace Auxiliary.Awaiters;

/// <summary>
/// An awaited message. The continuation runs inside the delivering call, on the main thread; the result is kept afterwards.
/// </summary>
public sealed class UnPackableAwaiter : INotifyCompletion
{
    IUnPackable? _result;
    Action? _continuation;

    public bool IsCompleted => _result is not null;

    public UnPackableAwaiter GetAwaiter() => this;

    public void OnCompleted(Action continuation) => _continuation += continuation;

    public void SetResult(IUnPackable msg)
    {
        _result = msg;
        (var continuation, _continuation) = (_continuation, null);
        continuation?.Invoke();
    }

    public IUnPackable GetResult() => _result ?? throw new InvalidOperationException("The reply has not come yet");
}

/// <summary>An awaiter that returns the reply as its own type.</summary>
public readonly struct UnPackableAwaiter<TReply>(UnPackableAwaiter awaiter) : INotifyCompletion where TReply : IIdUnPackable
{
    public bool IsCompleted => awaiter.IsCompleted;
    public UnPackableAwaiter<TReply> GetAwaiter() => this;
    public void OnCompleted(Action continuation) => awaiter.OnCompleted(continuation);
    public TReply GetResult() => (TReply)awaiter.GetResult();
}

public static class GetAwaiterExtend
{
    /// <summary>Awaits the reply to a request that was sent; awaiting sends nothing.</summary>
    public static UnPackableAwaiter GetAwaiter(this IServerCallbackable msg) => UIRouter.Awaite(msg);

    /// <inheritdoc cref="GetAwaiter(IServerCallbackable)"/>
    public static UnPackableAwaiter<TReply> GetAwaiter<TReply>(this IServerCallbackable<TReply> msg) where TReply : IIdUnPackable =>
        new(UIRouter.Awaite(msg));
}
