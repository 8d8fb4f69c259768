/*
 * Hosts the services in this process until a signal comes or they end by themselves. The main
 * thread opens the log, starts the services and then only waits, while a background thread passes
 * console lines to them. The exit code is 0 after a signal, 1 when the services end and 2 when
 * their address can't be had.
 */
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Desktop;

/// <summary>Runs the services without a game, for games to join. Lines on standard input go to their console.</summary>
static class StandaloneServices
{
    /// <summary>Runs until Ctrl+C or SIGTERM, also without any input. Returns the exit code.</summary>
    public static int Run(Options options)
    {
        var log = new GameLogger(options.DataFolder);
        Log.MessageLogged += _ => log.Flush(force: true);
        try
        {
            return Serve(options);
        }
        finally
        {
            log.Close();
        }
    }

    static int Serve(Options options)
    {
        // Disposal runs in reverse: the services go first, while the signal handlers still hold
        // off a second Ctrl+C, and the event outlives the handlers that set it.
        using var stop = new ManualResetEventSlim();
        using var onInterrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var onTerminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        using var services = new LocalServices(options.DataFolder, port: options.Port, join: "");

        string address;
        try
        {
            address = services.Address();
        }
        catch (HttpRequestException e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        Console.WriteLine($"The services are running at {address}. Type \"help\" for their commands; Ctrl+C stops them.");
        Console.WriteLine($"To join them, start a game with: --join {new Uri(address).Port} --data DIR");

        // A blocked ReadLine can't be cancelled, so only a background thread lets the process
        // exit.
        new Thread(() => ForwardCommands(services)) { IsBackground = true }.Start();
        // Wait gives false after each 500 ms without a signal, which is when the services are
        // checked.
        while (!stop.Wait(500))
        {
            if (services.IsRunning) continue;
            Console.Error.WriteLine("The services have ended.");
            return 1;
        }
        return 0;

        void Stop(PosixSignalContext signal)
        {
            // Without this the runtime would end the process before the services are disposed.
            signal.Cancel = true;
            stop.Set();
        }
    }

    static void ForwardCommands(LocalServices services)
    {
        // Null means end of input, which ends this thread but not the services.
        while (Console.ReadLine() is { } line)
        {
            try
            {
                Console.WriteLine(services.Command(line));
            }
            catch (Exception e) when (e is InvalidOperationException or IOException)
            {
                Console.WriteLine(e.Message);
            }
        }
    }
}
