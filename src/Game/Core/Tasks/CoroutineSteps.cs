using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>Runs the state machine of one method; shared by the builders with and without a result.</summary>
sealed class CoroutineSteps
{
    StateMachineBox? _box;

    public void Start<TStateMachine>(TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine
    {
        var box = _box = StateMachineBox<TStateMachine>.Rent(stateMachine);
        if (FrameDispatcher.IsNewFrame) FrameDispatcher.Post(box.MoveNext);
        else box.MoveNext();
    }

    public void Await<TAwaiter>(TAwaiter awaiter) where TAwaiter : INotifyCompletion => awaiter.OnCompleted(_box!.MoveNext);

    /// <summary>Logs the exception and leaves the task incomplete, so that its waiter doesn't continue after half-done work.</summary>
    public static void Fail(Exception exception) => Log.Error(string.Format("协程Task执行错误:{0}", exception));

    /// <summary>Returns the method's state machine box to its pool.</summary>
    public void End()
    {
        _box!.Return();
        _box = null;
    }
}

/// <summary>Holds a method's state machine between steps, with a cached delegate for the next step.</summary>
abstract class StateMachineBox
{
    public Action MoveNext { get; protected init; } = null!;
    public abstract void Return();
}

sealed class StateMachineBox<TStateMachine> : StateMachineBox where TStateMachine : IAsyncStateMachine
{
    static readonly WorldLocal<CachePool<StateMachineBox<TStateMachine>>> _pool = new(() => new(12));

    TStateMachine _stateMachine = default!;

    public StateMachineBox() => MoveNext = () => _stateMachine.MoveNext();

    public static StateMachineBox Rent(TStateMachine stateMachine)
    {
        var box = _pool.Value.Alloc();
        box._stateMachine = stateMachine;
        return box;
    }

    public override void Return()
    {
        // Clear it, because it references the screen that ran the method.
        _stateMachine = default!;
        _pool.Value.Free(this);
    }
}
