using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

/// <summary>
/// The client's core without a window, on a time that the test moves. The core's services are static, so tests that use them follow one
/// another.
/// </summary>
[Collection("core")]
public abstract class CoreWorld : IDisposable
{
    protected readonly ManualTime Time = new();
    protected readonly World World;
    protected readonly List<LogEntry> Log = [];
    readonly int _thread = Environment.CurrentManagedThreadId;

    protected CoreWorld()
    {
        World = new World(Time);
        TimerManager.Initialize();
        Data.Log.MessageLogged += Note;
        // The time of the last test's frame is over.
        FrameDispatcher.Update();
    }

    void Note(LogEntry entry)
    {
        if (Environment.CurrentManagedThreadId == _thread) Log.Add(entry);
    }

    protected virtual void Frame(double seconds = 1 / 60.0)
    {
        Time.Advance(seconds);
        FrameDispatcher.Update();
        TimerManager.Update();
        Notifier.Update();
        World.NextFrame();
    }

    public virtual void Dispose()
    {
        Data.Log.MessageLogged -= Note;
        FrameDispatcher.Close();
        Notifier.Clear();
        Notifier.OnClose();
        World.Dispose();
        GC.SuppressFinalize(this);
    }
}

[CollectionDefinition("core", DisableParallelization = true)]
public sealed class CoreCollection;
