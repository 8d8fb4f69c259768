using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

/// <summary>The client's core without a window, on a time that the test moves.</summary>
public abstract class CoreWorld : IDisposable
{
    protected readonly ManualTime Time = new();
    protected readonly World World;
    protected readonly List<LogEntry> Log = [];
    readonly int _thread = Environment.CurrentManagedThreadId;

    protected CoreWorld()
    {
        World = new World(Time);
        // A frame has time left until the test lets it pass.
        FrameDispatcher.Time = Time;
        TimerManager.Initialize();
        Data.Log.MessageLogged += Note;
    }

    void Note(LogEntry entry)
    {
        if (Environment.CurrentManagedThreadId == _thread) Log.Add(entry);
    }

    /// <summary>A longer time takes several frames, since one of them would count as sleep.</summary>
    protected virtual void Frame(double seconds = 1 / 60.0)
    {
        const double Longest = 5;
        for (; seconds > Longest; seconds -= Longest) Frame(Longest);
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
