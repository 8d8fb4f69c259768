using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>
/// A delay bound to an object. Whoever awaits it never goes on when the object is destroyed, or the handle stopped, before it ends.
/// </summary>
public readonly struct DelayAwaiter(SceneObject? obj, float second, TimerValueRef? valueRef = null) : INotifyCompletion
{
    public bool IsCompleted => false;
    public DelayAwaiter GetAwaiter() => this;
    public void OnCompleted(Action continuation) => TimerManager.AddTimer(obj, second, continuation, cycle: false, valueRef);
    public void GetResult() { }
}
