using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>The standard waits: <c>await AwaiterHelper.Yield;</c></summary>
public static class AwaiterHelper
{
    /// <summary>Resumes in the next frame on the main thread, whichever thread awaits it.</summary>
    public static YieldAwaiter Yield => default;

    /// <summary>
    /// Continues immediately if this frame has time left, otherwise in the next frame. Await it after each item of a long job.
    /// </summary>
    public static YieldCheckAwaiter YieldCheck => default;

    /// <summary>Continues immediately.</summary>
    public static IdleAwaiter Idle => default;
}

public readonly struct YieldAwaiter : INotifyCompletion
{
    public bool IsCompleted => false;
    public YieldAwaiter GetAwaiter() => this;
    public void OnCompleted(Action continuation) => FrameDispatcher.Post(continuation);
    public void GetResult() { }
}

public readonly struct YieldCheckAwaiter : INotifyCompletion
{
    public bool IsCompleted => !FrameDispatcher.IsNewFrame;
    public YieldCheckAwaiter GetAwaiter() => this;
    public void OnCompleted(Action continuation) => FrameDispatcher.Post(continuation);
    public void GetResult() { }
}

public readonly struct IdleAwaiter : INotifyCompletion
{
    public bool IsCompleted => true;
    public IdleAwaiter GetAwaiter() => this;
    public void OnCompleted(Action continuation) => throw new NotSupportedException();
    public void GetResult() { }
}
