using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>The steps of one running method, shared by the builders with and without a result.</summary>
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

    /// <summary>The task stays open: what waits for it would go on with half of the work missing.</summary>
    public static void Fail(Exception exception) => Log.Error(string.Format("协程Task执行错误:{0}", exception));

    /// <summary>The method is over: its box may serve the next call.</summary>
    public void End()
    {
        _box!.Return();
        _box = null;
    }
}

/// <summary>A method's state between its steps, with the step as a ready action.</summary>
abstract class StateMachineBox
{
    public Action MoveNext { get; protected init; } = null!;
    public abstract void Return();
}

sealed class StateMachineBox<TStateMachine> : StateMachineBox where TStateMachine : IAsyncStateMachine
{
    static readonly CachePool<StateMachineBox<TStateMachine>> _pool = new(12);

    TStateMachine _stateMachine = default!;

    public StateMachineBox() => MoveNext = () => _stateMachine.MoveNext();

    public static StateMachineBox Rent(TStateMachine stateMachine)
    {
        var box = _pool.Alloc();
        box._stateMachine = stateMachine;
        return box;
    }

    public override void Return()
    {
        // It holds the screen whose method it was.
        _stateMachine = default!;
        _pool.Free(this);
    }
}
