using System.Collections;
using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Server;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// A further game in a process of its own, as when two play on one machine. It gets steps on its standard input, one a line, confirms
/// each on its standard output, keeps running between them, and ends with its input. What it logs is logged here too.
/// </summary>
sealed class Client : IDisposable
{
    const string Done = "\u0006";

    readonly Process _process;
    readonly Task _log;

    public Client(string name, VisitOptions options)
    {
        var start = options.ToStartInfo();
        start.RedirectStandardInput = true;
        start.RedirectStandardOutput = true;
        start.RedirectStandardError = true;
        var process = _process = Process.Start(start)!;
        _log = Task.Factory.StartNew(() => LogPipe.Read(process.StandardError, Write, Console.Error.WriteLine),
            TaskCreationOptions.LongRunning);

        void Write(LogEntry entry)
        {
            Log.Write(entry with { Message = $"Client {name}: {entry.Message}" });
            StateComparison.Compare(entry);
        }
    }

    /// <summary>Lets frames pass until the client has run the step. What it prints goes to this process's output.</summary>
    public IEnumerable Run(Step step)
    {
        if (_process.HasExited) throw new StepException("the client has ended");
        _process.StandardInput.WriteLine($"{step.Line} {step.Source}");
        while (true)
        {
            var line = Task.Run(_process.StandardOutput.ReadLine);
            while (!line.IsCompleted) yield return null;
            if (line.Result == Done) yield break;
            Console.WriteLine(line.Result ?? throw new StepException("it failed in the client"));
        }
    }

    /// <summary>The script of the client's own process.</summary>
    public static IEnumerable ReceiveSteps()
    {
        while (true)
        {
            var line = Task.Run(Console.ReadLine);
            while (!line.IsCompleted) yield return null;
            if (line.Result?.Split(' ', 2) is not [var number, var source]) yield break;
            yield return new Step(StepDefinition.WholeNumber(number), source);
            Console.WriteLine(Done);
        }
    }

    public void Dispose()
    {
        if (!_process.HasExited) _process.StandardInput.Close();
        if (!_process.WaitForExit(TimeSpan.FromSeconds(10 * MachineLoad.Slowdown))) _process.Kill();
        _log.Wait(1000);
        _process.Dispose();
    }
}
