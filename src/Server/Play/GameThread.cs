using System.Collections.Concurrent;

namespace Kelvarin.Server;

/// <summary>
/// The one thread that everything in the world happens on. Whatever waits is done piece by piece and then written to the disk together;
/// only after that does anybody hear of it.
/// </summary>
sealed class GameThread : IDisposable
{
    const int MostTogether = 256;

    readonly BlockingCollection<(Action Work, TaskCompletionSource Done)> _waiting = [];
    readonly Action _commit;
    readonly Thread _thread;

    /// <param name="commit">Writes what the pieces of work have changed and lets their messages go.</param>
    public GameThread(Action commit)
    {
        _commit = commit;
        _thread = new Thread(Run) { IsBackground = true, Name = "game" };
        _thread.Start();
    }

    /// <summary>Ends when the work is done and on the disk, or with what went wrong.</summary>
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
        var together = new List<(TaskCompletionSource Done, Exception? Error)>();
        foreach (var first in _waiting.GetConsumingEnumerable())
        {
            together.Add((first.Done, Try(first.Work)));
            while (together.Count < MostTogether && _waiting.TryTake(out var next)) together.Add((next.Done, Try(next.Work)));
            var failure = Try(_commit);
            foreach (var (done, error) in together)
            {
                if ((error ?? failure) is { } wrong) done.SetException(wrong);
                else done.SetResult();
            }
            together.Clear();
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

    /// <summary>Does what still waits.</summary>
    public void Dispose()
    {
        _waiting.CompleteAdding();
        _thread.Join();
    }
}
