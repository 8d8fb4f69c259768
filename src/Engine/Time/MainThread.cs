/*
 * Queues callbacks under a lock and executes them in posting order when Run is called. Enter comes
 * first: it records the thread that Send checks and installs the context that awaits capture.
 */
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Runs await continuations on the world's thread, once per frame. Work posted meanwhile waits for the next frame.</summary>
sealed class MainThread : SynchronizationContext
{
    readonly Lock _lock = new();
    List<(SendOrPostCallback Call, object? State)> _posted = [], _running = [];
    Thread? _thread;

    public bool IsCurrent => _thread == Thread.CurrentThread;

    /// <summary>From now on the world runs on the calling thread.</summary>
    public void Enter()
    {
        _thread = Thread.CurrentThread;
        SetSynchronizationContext(this);
    }

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (_lock) _posted.Add((d, state));
    }

    public override void Send(SendOrPostCallback d, object? state)
    {
        // Queuing here would deadlock, because this thread would wait for a Run that only it can
        // make.
        if (IsCurrent)
        {
            d(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Exception? thrown = null;
        Post(_ =>
        {
            try
            {
                d(state);
            }
            catch (Exception e)
            {
                // Caught here so that the waiting sender is still released and gets the exception,
                // wrapped.
                thrown = e;
            }
            done.Set();
        }, null);
        done.Wait();
        if (thrown is not null) throw new InvalidOperationException("Work on the main thread failed", thrown);
    }

    public override SynchronizationContext CreateCopy() => this;

    public void Run()
    {
        // After the swap, a Post from a callback goes to the other list, not the one being
        // enumerated.
        lock (_lock) (_posted, _running) = (_running, _posted);
        foreach (var (call, state) in _running)
        {
            try
            {
                call(state);
            }
            catch (Exception e)
            {
                Log.Exception(e, "Work brought back to the main thread");
            }
        }
        // The next swap makes this the posting list, so leftovers would run again.
        _running.Clear();
    }
}
