using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Kelvarin.Desktop.Tests;

public sealed class StandaloneServicesTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-services-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    static Process Start(int port, string folder)
    {
        string program = Path.Combine(AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop"), "Kelvarin.Desktop");
        return Process.Start(new ProcessStartInfo(program, ["--services-only", "--port", $"{port}", "--data", folder])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            // As for the user of a system service, who has no home.
            Environment = { ["HOME"] = "/dev/null" },
        })!;
    }

    [Fact]
    public async Task They_refuse_a_taken_port_and_serve_a_free_one_without_any_input()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        int port = ((IPEndPoint)listener.LocalEndpoint).Port;
        using (var refused = Start(port, _folder))
        {
            await refused.WaitForExitAsync();
            Assert.Equal(2, refused.ExitCode);
        }

        listener.Stop();
        using var services = Start(port, _folder);
        try
        {
            services.StandardInput.Close();
            string address = Options.Parse(["--join", $"{port}"]).Join!;
            Assert.Contains(address, await services.StandardOutput.ReadLineAsync());
            using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false });
            using var response = await client.GetAsync($"{address}/nothing");
            Assert.Equal(HttpStatusCode.NotFound, response.StatusCode);
        }
        finally
        {
            services.Kill(entireProcessTree: true);
            await services.WaitForExitAsync();
        }
    }

    [Fact]
    public async Task A_data_folder_that_cannot_be_created_takes_one_line()
    {
        string file = Path.Combine(_folder, "file"), folder = Path.Combine(file, "data");
        File.WriteAllText(file, "");
        using var refused = Start(8080, folder);
        string output = await refused.StandardError.ReadToEndAsync();
        await refused.WaitForExitAsync();
        Assert.Equal(2, refused.ExitCode);
        Assert.StartsWith($"The data folder {folder} can't be created", Assert.Single(output.TrimEnd().Split('\n')));
    }
}
