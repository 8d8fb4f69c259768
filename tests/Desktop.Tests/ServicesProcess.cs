using Kelvarin.Game;
using Kelvarin.Tests;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Desktop.Tests;

/// <summary>The services in a process of their own, as the game starts them, with a temporary data folder.</summary>
sealed class ServicesProcess : IDisposable
{
    const string Password = "geheim";

    static readonly HttpClient _web = new();
    static readonly string _program = Path.Combine(AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop"), "Kelvarin.Desktop");
    readonly TestClock _clock = new();
    readonly LocalServices _services;

    public ServicesProcess() => _services = new(Folder, program: _program, start: _clock.GetUtcNow());

    public string Folder { get; } = Directory.CreateTempSubdirectory("kelvarin-killed-").FullName;

    public void Register(string account) =>
        Get<ICreateState>(URL.CreateAccount(_services.Address(), account, (account + Password).ToSha1(), "", ""));

    public LoginSuccess SignIn(string account)
    {
        long time = _clock.GetUtcNow().ToUnixTimeSeconds();
        return (LoginSuccess)Get<ILoginState>(
            URL.LoginAccount(_services.Address(), account, time, (time + (account + Password).ToSha1()).ToSha1(), 0));
    }

    public string Command(string line) => _services.Command(line);

    public void Kill() => _services.Kill();

    public void Restart()
    {
        _services.Kill();
        _services.Start();
    }

    /// <summary>Returns when the services' clock shows a new second, which isn't when the machine's does.</summary>
    public void AwaitNextSecond() => Thread.Sleep(1010 - _clock.GetUtcNow().Millisecond);

    static T Get<T>(string address) => JsonRecords.Read<T>(_web.GetByteArrayAsync(new Uri(address)).Result)!;

    public void Dispose()
    {
        _services.Dispose();
        Directory.Delete(Folder, recursive: true);
    }
}
