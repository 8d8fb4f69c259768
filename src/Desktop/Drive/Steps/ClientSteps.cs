using System.Collections;

namespace Kelvarin.Desktop.Drive;

/// <summary>Further games on the same services.</summary>
sealed class ClientSteps(Driver driver) : IDisposable
{
    readonly Dictionary<string, Client> _clients = [];

    [Step("client NAME STEP...", "runs a step in another game, which starts on first use and joins the same services")]
    public IEnumerable Run(string name, Step step)
    {
        if (step.Source == "restart") throw new StepException("use \"client NAME quit\": the next step for it starts it again");
        if (!_clients.TryGetValue(name, out var client)) client = _clients[name] = Start(name);
        return client.Run(step);
    }

    [Step("client NAME quit", "closes that game; its data are kept for its next start")]
    public void Quit(string name)
    {
        if (!_clients.Remove(name, out var client)) throw new StepException("that client is not running");
        client.Dispose();
    }

    public void Dispose()
    {
        foreach (var client in _clients.Values) client.Dispose();
    }

    Client Start(string name)
    {
        if (name == "" || !name.All(char.IsLetterOrDigit)) throw new StepException("a client's name consists of letters and digits");
        // Fails the step when there are no services to join.
        driver.Steps<ServerSteps>().WaitUntilReady();
        var options = driver.Visit.Options;
        string folder = Path.Combine(options.DataFolder, "Clients", name);
        var state = new ScriptState { Time = driver.World.Clock.LocalNow };
        return new Client(name, options with { DataFolder = folder, Join = driver.Visit.Services.Address(), State = state });
    }
}
