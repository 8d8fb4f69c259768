using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Server;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Tests;

/// <summary>Running services with data of their own, for one test.</summary>
public sealed class Town : IAsyncDisposable
{
    static readonly HttpClient _web = new();
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("kelvarin-server-");

    public Services Services { get; private set; } = null!;

    /// <summary>The server's clock, which tests can move on.</summary>
    public MovableClock Clock { get; } = new();

    public static async Task<Town> Open()
    {
        var town = new Town();
        await town.Start();
        return town;
    }

    async Task Start() => Services = await Services.Start(Tables.All, Path.Combine(_folder.FullName, "Services"), Clock);

    /// <summary>A new process with the same data.</summary>
    public async Task Restart()
    {
        await Services.DisposeAsync();
        await Start();
    }

    public Task<string> Command(string line) => new ServerConsole(Services.World).Run(line);

    public static async Task<T> Get<T>(string address) => JsonRecords.Read<T>(await (await _web.GetAsync(new Uri(address))).Content.ReadAsByteArrayAsync())!;

    public static async Task<T> Post<T>(string address, params (string, string)[] form) =>
        JsonRecords.Read<T>(await (await _web.PostAsync(new Uri(address), new FormUrlEncodedContent(form.Select(f => KeyValuePair.Create(f.Item1, f.Item2))))).Content.ReadAsByteArrayAsync())!;

    public static string Digest(string text) => text.ToSha1();

    public Task<ICreateState> Register(string account, string password) =>
        Get<ICreateState>(URL.CreateAccount(Services.Address, account, Digest(account + password), "undefined", "undefined"));

    public Task<ILoginState> SignIn(string account, string password)
    {
        long time = Clock.GetUtcNow().ToUnixTimeSeconds();
        return Get<ILoginState>(URL.LoginAccount(Services.Address, account, time, Digest(time + Digest(account + password)), 0));
    }

    public async ValueTask DisposeAsync()
    {
        await Services.DisposeAsync();
        _folder.Delete(recursive: true);
    }
}

public sealed class MovableClock : TimeProvider
{
    TimeSpan _ahead;

    public void Advance(TimeSpan time) => _ahead += time;

    public override DateTimeOffset GetUtcNow() => DateTimeOffset.UtcNow + _ahead;
}
