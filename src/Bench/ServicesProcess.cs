using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Server;

namespace Kelvarin.Bench;

/// <summary>The built game's services as a second process, with the current data folder, as when a player starts the game.</summary>
sealed class ServicesProcess : IDisposable
{
    readonly Process _process;

    public ServicesProcess()
    {
        string program = Path.Combine(GameFolder, "Kelvarin.Desktop");
        _process = Process.Start(new ProcessStartInfo(program, ServicesProgram.ArgumentsFor(DataFolder.Root, 0))
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
        })!;
        Address = _process.StandardOutput.ReadLine()!;
    }

    /// <summary>The folder of the built game.</summary>
    public static string GameFolder { get; } = Path.Combine(AppContext.BaseDirectory, "../../Desktop/release");

    public string Address { get; }

    public void Dispose()
    {
        _process.StandardInput.Close();
        _process.WaitForExit();
        _process.Dispose();
    }
}
