using System.Runtime;
using Kelvarin.Data;
using Kelvarin.Desktop;
using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Platform;
using Kelvarin.Server;

IcuFallback.Apply();
try
{
    if (args is [ServicesProgram.Argument, ..]) return LocalServices.Serve(args);
    if (args is [Visits.Argument, ..]) return Visits.Run(args.AsSpan(1));
    if (args is [Inspector.Argument, ..]) return Inspector.Run(args.AsSpan(1));
    if (args.Contains("--help"))
    {
        Console.WriteLine(Options.Usage);
        return 0;
    }
    var options = Options.Parse(args);
    Log.MessageLogged += static entry =>
    {
        // Plain messages are in the log file. Programs that start the game read them here, such as the benchmarks.
        if (entry.Type == LogType.Log && !Console.IsErrorRedirected) return;
        Console.Error.WriteLine(entry.Type switch
        {
            LogType.Log => entry.Message,
            // Something that the player can mend, or do without.
            LogType.Warning => $"Warning: {entry.Message}",
            _ => $"{entry.Type}: {entry.Message}\n{entry.StackTrace}",
        });
    };
    if (options.RunsOnlyServices)
    {
        CreateDataFolder(options.DataFolder);
        return StandaloneServices.Run(options);
    }
    // Compiles the methods that the last game used on another core, ahead of their first call.
    ProfileOptimization.SetProfileRoot(options.DataFolder);
    ProfileOptimization.StartProfile("jit.profile");
    Font.Preload();
    // A fixed port asks for services of its own, whatever settings.json says.
    string? join = options.Port == 0 ? options.Join : "";
    using var services = options.ShowsGallery ? null : new LocalServices(options.DataFolder, port: options.Port, join: join, waits: true);
    using var app = new App(options, services);
    app.Open();
    app.Run(afterFirstPicture: () =>
    {
        // Without its data, the game only shows why it can't start.
        if (services is not null && Kelvarin.Game.Logic.Initialize()) services.StartOwn();
    });
    return 0;
}
catch (Exception e) when (e is ArgumentException or WindowException or UnauthorizedAccessException or IOException)
{
    Console.Error.WriteLine(e.Message);
    bool hasTerminal = !Console.IsInputRedirected || !Console.IsErrorRedirected;
    // Nobody would close the box that a script opens.
    if (e is WindowException problem && !hasTerminal && args is not [Visits.Argument, ..]) problem.ShowBox();
    return 2;
}

static void CreateDataFolder(string folder)
{
    try
    {
        DataFolder.Create(folder);
    }
    catch (Exception e) when (e is UnauthorizedAccessException or IOException)
    {
        string reason = e.Message.TrimEnd('.');
        throw new IOException($"The data folder {folder} can't be created ({reason}). Choose another one with: --data DIR", e);
    }
}
