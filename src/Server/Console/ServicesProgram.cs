using System.Globalization;
using System.Runtime.InteropServices;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Server;

/// <summary>
/// Runs the services as a separate process. It prints its address on the first line, answers each input line with text that ends in an
/// empty line, and exits when its input closes, so it never outlives the game that started it. Its log goes through a
/// <see cref="LogPipe"/>.
/// </summary>
public static class ServicesProgram
{
    /// <summary>The first command-line argument that selects this mode.</summary>
    public const string Argument = "--services";

    /// <summary>The exit code of a failure without a known cause; the codes of the others follow.</summary>
    const int FirstFailure = 10;

    /// <summary>Returns the folder of the services' database.</summary>
    public static string FolderIn(string dataFolder) => Path.Combine(dataFolder, "Services");

    /// <summary>Builds the command line from the data folder and the port (0 for any).</summary>
    /// <param name="speed">The speed of the game's clock.</param>
    /// <param name="since">When that clock started.</param>
    /// <param name="start">What it showed then; the machine's time by default.</param>
    public static string[] ArgumentsFor(
        string dataFolder, int port, double speed = 1, DateTimeOffset since = default, DateTimeOffset? start = null) =>
    [
        Argument, dataFolder, port.ToString(CultureInfo.InvariantCulture), speed.ToString(CultureInfo.InvariantCulture),
        since.ToString("O", CultureInfo.InvariantCulture), (start ?? since).ToString("O", CultureInfo.InvariantCulture),
    ];

    /// <param name="builtIn">The folder of the content that ships with the game.</param>
    public static async Task<int> Run(string[] arguments, string builtIn)
    {
        Log.MessageLogged += LogPipe.Write;
        // A terminal that closes tells the game too, which still has something to save.
        using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, static signal => signal.Cancel = true);
        try
        {
            if (arguments is not [_, var folder, var port, var speed, var since, var start])
                throw new ArgumentException("the services are started by the game");
            var tables = TableFile.Read(builtIn);
            var clock = new ServerClock(
                double.Parse(speed, CultureInfo.InvariantCulture), DateTimeOffset.Parse(since, CultureInfo.InvariantCulture),
                DateTimeOffset.Parse(start, CultureInfo.InvariantCulture));
            await using var services = await Services.Start(tables, FolderIn(folder), Path.Combine(builtIn, "updates"),
                clock, int.Parse(port, CultureInfo.InvariantCulture));
            if (StateComparison.IsOn)
                services.World.Module<BattleModule>().Echoed += (battle, last) => Log.Write(StateComparison.Describe(battle.Server, last));
            Console.WriteLine(services.Address);
            var console = new ServerConsole(services.World);
            while (await Console.In.ReadLineAsync() is { } line)
            {
                string answer = await console.Run(line);
                LogPipe.Mark();
                Console.WriteLine(answer + "\n");
            }
            await services.World.WaitForLogouts();
            return 0;
        }
        catch (Exception e) when (e is IOException or StoreException or ArgumentException)
        {
            Log.Exception(e, "The services can't run");
            return FirstFailure + (int)StoreException.ErrorOf(e);
        }
    }

    /// <summary>Returns the cause from the exit code of services that have ended by themselves.</summary>
    public static StoreError ErrorOf(int exitCode) =>
        Enum.IsDefined((StoreError)(exitCode - FirstFailure)) ? (StoreError)(exitCode - FirstFailure) : StoreError.Other;
}
