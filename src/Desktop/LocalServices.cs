using System.Diagnostics;
using System.Globalization;
using System.Text;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Server;
using Script.AssetManagers;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Desktop;

/// <summary>
/// The servers that the game talks to, as a second process of this program. It starts beside the game and ends with it; the game survives
/// its death. What it logs is logged here too.
/// </summary>
sealed class LocalServices : IDisposable
{
    readonly string _dataFolder;
    readonly double _speed;
    readonly DateTimeOffset _started = DateTimeOffset.UtcNow;
    readonly DateTimeOffset? _start;
    readonly string _program;
    readonly int _port;
    readonly string _others;
    readonly Lock _starting = new();
    Process? _process;
    Task<string> _address = Task.FromResult("");
    Task _log = Task.CompletedTask;
    SemaphoreSlim _marks = new(0);
    LogEntry? _lastError;

    /// <param name="speed">How fast the game's clock runs.</param>
    /// <param name="program">This program, unless a test starts them.</param>
    /// <param name="port">0 takes a free one.</param>
    /// <param name="join">The address of running services to use instead; empty for none. Null leaves it to settings.json.</param>
    /// <param name="waits">They start with <see cref="StartOwn"/>, or when somebody asks where they are.</param>
    /// <param name="start">The game's time at this moment; the machine's by default.</param>
    public LocalServices(string dataFolder, double speed = 1, string? program = null, int port = 0, string? join = null,
        bool waits = false, DateTimeOffset? start = null)
    {
        (_dataFolder, _speed, _program, _port, _start) = (dataFolder, speed, program ?? Environment.ProcessPath!, port, start);
        _others = join ?? MachineSettings.Load(dataFolder).Services;
        if (!waits) StartOwn();
    }

    public TimeSpan StartTimeout { get; init; } = TimeSpan.FromSeconds(20);

    public bool IsRunning => _process is { HasExited: false };

    public int? ProcessId => IsRunning ? _process!.Id : null;

    /// <summary>Where the game finds them. Services that have died come back when somebody asks for it.</summary>
    /// <exception cref="HttpRequestException">
    /// They hung or ended before they printed it; then the inner exception is the reason. The next call starts them again.
    /// </exception>
    public string Address()
    {
        if (_others != "") return _others;
        Start();
        var (address, process) = (_address, _process!);
        if (!address.Wait(StartTimeout))
        {
            Kill();
            throw new HttpRequestException(HttpRequestError.ConnectionError, "the local services did not start in time");
        }
        if (address.Result != "") return address.Result;
        process.WaitForExit();
        _log.Wait(StartTimeout);
        var reason = new StoreException(_lastError?.Message ?? "they gave no reason", problem: ServicesProgram.ErrorOf(process.ExitCode));
        throw new HttpRequestException(HttpRequestError.ConnectionError, $"the local services did not start: {reason.Message}", reason);
    }

    /// <summary>This process is the second one.</summary>
    public static int Serve(string[] arguments)
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        return ServicesProgram.Run(arguments, AssetsDescription.BuiltInPath).GetAwaiter().GetResult();
    }

    /// <summary>Does nothing if the game uses others.</summary>
    public void StartOwn()
    {
        if (_others == "") Start();
    }

    /// <summary>Starts the services unless they are running. After a crash they get the same port, which the game knows.</summary>
    public void Start()
    {
        using var turn = _starting.EnterScope();
        if (_process is { HasExited: false }) return;
        int port = _address.Result == "" ? _port : new Uri(_address.Result).Port;
        string[] arguments = ServicesProgram.ArgumentsFor(_dataFolder, port, _speed, _started, _start);
        var process = _process = Process.Start(new ProcessStartInfo(_program, arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        _lastError = null;
        var marks = _marks = new(0);
        _log = Task.Factory.StartNew(() => ReadLog(process.StandardError, marks), TaskCreationOptions.LongRunning);
        _address = Task.Run(() => process.StandardOutput.ReadLine() ?? "");
    }

    void ReadLog(StreamReader stream, SemaphoreSlim marks)
    {
        var crash = new StringBuilder();
        LogPipe.Read(stream, Write, onText: line =>
        {
            if (line == "") marks.Release();
            else crash.AppendLine(line);
        });
        if (crash.Length > 0) Write(new(LogType.Error, crash.ToString().Split('\n')[0].TrimEnd(), crash.ToString()));
        // Nobody needs to wait for an answer any more.
        marks.Release();
    }

    void Write(LogEntry entry)
    {
        if (entry.Type is LogType.Error or LogType.Exception) _lastError = entry;
        Log.Write(entry with { Message = $"Services: {entry.Message}" });
        StateComparison.Compare(entry);
    }

    /// <summary>Kills the services' process, as a crash would.</summary>
    public void Kill()
    {
        if (_process is not { HasExited: false }) return;
        _process.Kill();
        _process.WaitForExit();
    }

    /// <summary>
    /// Runs a command in the services' console and returns its output. Throws if the command fails. Whatever the services logged before is
    /// in the log by then.
    /// </summary>
    public string Command(string line)
    {
        if (_address.Result == "" || _process is not { HasExited: false })
            throw new InvalidOperationException("the services are not running");
        _process.StandardInput.WriteLine(line);
        var answer = new List<string>();
        while (_process.StandardOutput.ReadLine() is { Length: > 0 } said) answer.Add(said);
        _marks.Wait();
        string all = string.Join('\n', answer);
        return all.StartsWith("error", StringComparison.Ordinal) ? throw new InvalidOperationException(all) : all;
    }

    /// <summary>Closes the services' input, after which they save and end.</summary>
    public void Dispose()
    {
        if (_process is null) return;
        if (!_process.HasExited)
        {
            _process.StandardInput.Close();
            if (!_process.WaitForExit(5000)) Kill();
        }
        _log.Wait(1000);
        _process.Dispose();
    }
}
