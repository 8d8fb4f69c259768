using System.Collections;
using System.Runtime.InteropServices;
using Kelvarin.Game;
using Logics.Auxiliary;
using Logics.Gates;
using NetMsg.Gate;

namespace Kelvarin.Desktop.Drive;

/// <summary>The console of the game's services, and their failures.</summary>
sealed partial class ServerSteps(Driver driver) : IDisposable
{
    static readonly int StopSignal = OperatingSystem.IsLinux() ? 19 : 17, ContinueSignal = OperatingSystem.IsLinux() ? 18 : 19;

    bool _isPaused;

    /// <summary>The player whose requests the server ignores until the next login.</summary>
    Player? _ignored;

    LocalServices Services =>
        driver.Visit.Options.Join is null ? driver.Visit.Services : throw new StepException("only the first game controls the services");

    [Step("server COMMAND...", "runs a line in the services' console; \"server help\" lists the commands")]
    public IEnumerable Run(string line)
    {
        yield return AwaitMessages();
        string answer = Command(line);
        if (answer != "ok") Console.WriteLine(answer);
        if (line.Split(' ')[0] == "ignore") _ignored = Player.Instance;
        yield return AwaitMessages();
    }

    /// <summary>
    /// Until the server has handled what the game has sent, and the game what the server has pushed: both directions keep their order, so
    /// the reply to a heartbeat comes last. Ends at once when there is no connection or nobody would answer.
    /// </summary>
    public IEnumerable AwaitMessages()
    {
        if (_isPaused || _ignored is not null && _ignored == Player.Instance) yield break;
        // The connection's own heartbeat may be on its way, and its reply would count for the first of these.
        HeartQ first = new(), second = new();
        Gate.Send(first);
        Gate.Send(second);
        yield return driver.Until(() => UIRouter.Unanswered(second.UnPackableId).Contains(second) ? "the server doesn't answer" : null);
    }

    [Step("server kill", "ends the services as a crash would")]
    public void Kill()
    {
        Services.Kill();
        _isPaused = false;
    }

    [Step("server start", "starts them again and waits until they answer")]
    public void Start()
    {
        Services.Start();
        WaitUntilReady();
    }

    [Step("server back", "until the game itself has restarted them")]
    public IEnumerable WaitForRestart()
    {
        yield return driver.Until(() => Services.IsRunning ? null : "the game doesn't restart its services");
        WaitUntilReady();
    }

    [Step("server pause", "freezes them: connections stay open and nothing is answered (not on Windows)")]
    public IEnumerable Pause()
    {
        yield return AwaitMessages();
        WaitUntilReady();
        Signal(StopSignal);
        _isPaused = true;
    }

    [Step("server resume", "lets them answer everything that has arrived meanwhile")]
    public IEnumerable Resume()
    {
        Unfreeze();
        yield return AwaitMessages();
    }

    /// <summary>Blocks until the services answer on their console.</summary>
    public void WaitUntilReady() => Command("help");

    /// <summary>A frozen process would not notice the end of the game.</summary>
    public void Dispose()
    {
        if (_isPaused && Services.IsRunning) Unfreeze();
    }

    void Unfreeze()
    {
        Signal(ContinueSignal);
        _isPaused = false;
    }

    string Command(string line)
    {
        if (_isPaused) throw new StepException("the services are paused");
        try
        {
            return Services.Command(line);
        }
        catch (InvalidOperationException e)
        {
            throw new StepException(e.Message);
        }
    }

    void Signal(int signal)
    {
        if (OperatingSystem.IsWindows()) throw new StepException("Windows can't pause a process");
        if (Services.ProcessId is not { } id || SendSignal(id, signal) != 0) throw new StepException("the services are not running");
    }

    [LibraryImport("libc", EntryPoint = "kill")]
    private static partial int SendSignal(int process, int signal);
}
