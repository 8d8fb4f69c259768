using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>A delay bound to an object. If the object is destroyed or the handle is stopped first, the await never returns.</summary>
public readonly struct DelayAwaiter(SceneObject? obj, float second, TimerValueRef? valueRef = null) : INotifyCompletion
{
    public bool IsCompleted => false;
    public DelayAwaiter GetAwaiter() => this;
    public void OnCompleted(Action continuation) => TimerManager.AddTimer(obj, second, continuation, cycle: false, valueRef);
    public void GetResult() { }
}
