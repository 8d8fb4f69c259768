using System.Collections;
using System.Runtime.InteropServices;

namespace Kelvarin.Desktop.Drive;

/// <summary>The console of the game's services, and their failures.</summary>
sealed partial class ServerSteps(Driver driver) : IDisposable
{
    static readonly int StopSignal = OperatingSystem.IsLinux() ? 19 : 17, ContinueSignal = OperatingSystem.IsLinux() ? 18 : 19;

    bool _isPaused;

    LocalServices Services =>
        driver.Visit.Options.Join is null ? driver.Visit.Services : throw new StepException("only the first game controls the services");

    [Step("server COMMAND...", "runs a line in the services' console; \"server help\" lists the commands")]
    public void Run(string line)
    {
        string answer = Command(line);
        if (answer != "ok") Console.WriteLine(answer);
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
    public void Pause()
    {
        WaitUntilReady();
        Signal(StopSignal);
        _isPaused = true;
    }

    [Step("server resume", "lets them answer everything that has arrived meanwhile")]
    public void Resume()
    {
        Signal(ContinueSignal);
        _isPaused = false;
    }

    /// <summary>Blocks until the services answer on their console.</summary>
    public void WaitUntilReady() => Command("help");

    /// <summary>A frozen process would not notice the end of the game.</summary>
    public void Dispose()
    {
        if (_isPaused && Services.IsRunning) Resume();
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
