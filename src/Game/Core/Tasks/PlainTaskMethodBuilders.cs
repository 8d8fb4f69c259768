using System.ComponentModel;
using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

// The async method builders of the PlainTask types. The compiler ignores inherited members, so each builder repeats them.

[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class ResourceTaskMethodBuilder
{
    public ResourceTask Task { get; } = new();
    public static ResourceTaskMethodBuilder Create() => new();
    public void SetResult() => Task.SetResult();
    public void SetException(Exception exception) => Task.SetException(exception);
    public void SetStateMachine(IAsyncStateMachine method) { }
    public void Start<TMethod>(ref TMethod method) where TMethod : IAsyncStateMachine => Task.Start(method);
    public void AwaitOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : INotifyCompletion => Task.Await(awaiter);
    public void AwaitUnsafeOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : ICriticalNotifyCompletion => Task.Await(awaiter);
}

[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class ResourceTaskMethodBuilder<T>
{
    public ResourceTask<T> Task { get; } = new();
    public static ResourceTaskMethodBuilder<T> Create() => new();
    public void SetResult(T result) => Task.SetResult(result);
    public void SetException(Exception exception) => Task.SetException(exception);
    public void SetStateMachine(IAsyncStateMachine method) { }
    public void Start<TMethod>(ref TMethod method) where TMethod : IAsyncStateMachine => Task.Start(method);
    public void AwaitOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : INotifyCompletion => Task.Await(awaiter);
    public void AwaitUnsafeOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : ICriticalNotifyCompletion => Task.Await(awaiter);
}

[EditorBrowsable(EditorBrowsableState.Never)]
public sealed class ReaderTaskMethodBuilder<T>
{
    public ReaderTask<T> Task { get; } = new();
    public static ReaderTaskMethodBuilder<T> Create() => new();
    public void SetResult(T result) => Task.SetResult(result);
    public void SetException(Exception exception) => Task.SetException(exception);
    public void SetStateMachine(IAsyncStateMachine method) { }
    public void Start<TMethod>(ref TMethod method) where TMethod : IAsyncStateMachine => Task.Start(method);
    public void AwaitOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : INotifyCompletion => Task.Await(awaiter);
    public void AwaitUnsafeOnCompleted<TAwaiter, TMethod>(ref TAwaiter awaiter, ref TMethod method)
        where TAwaiter : ICriticalNotifyCompletion => Task.Await(awaiter);
}
