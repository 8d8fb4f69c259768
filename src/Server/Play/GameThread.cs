using System.Collections.Concurrent;

namespace Kelvarin.Server;

/// <summary>
/// The single thread that runs all game logic. It executes the queued work items, commits their changes in one batch, and only then
/// releases their messages.
/// </summary>
sealed class GameThread : IDisposable
{
    const int MaxBatch = 256;

    readonly BlockingCollection<(Action Work, TaskCompletionSource Done)> _waiting = [];
    readonly Action _commit;
    readonly Thread _thread;

    /// <param name="commit">Writes the changes of a batch and releases its messages.</param>
    public GameThread(Action commit)
    {
        _commit = commit;
        _thread = new Thread(Run) { IsBackground = true, Name = "game" };
        _thread.Start();
    }

    /// <summary>Queues a work item. The task completes when its changes are committed, or faults with its exception.</summary>
    public Task Run(Action work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        try
        {
            _waiting.Add((work, done));
        }
        catch (InvalidOperationException)
        {
            done.SetException(new OperationCanceledException("the server is closing"));
        }
        return done.Task;
    }

    void Run()
    {
        var batch = new List<(TaskCompletionSource Done, Exception? Error)>();
        foreach (var first in _waiting.GetConsumingEnumerable())
        {
            batch.Add((first.Done, Try(first.Work)));
            while (batch.Count < MaxBatch && _waiting.TryTake(out var next)) batch.Add((next.Done, Try(next.Work)));
            var failure = Try(_commit);
            foreach (var (done, error) in batch)
            {
                if ((error ?? failure) is { } wrong) done.SetException(wrong);
                else done.SetResult();
            }
            batch.Clear();
        }
    }

    static Exception? Try(Action action)
    {
        try
        {
            action();
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }

    /// <summary>Finishes the queued work, then stops the thread.</summary>
    public void Dispose()
    {
        _waiting.CompleteAdding();
        _thread.Join();
    }
}
