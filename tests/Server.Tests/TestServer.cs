using System.IO.Compression;
using Kelvarin.Battles;
using Kelvarin.Engine;
using Kelvarin.Server;
using NetMsg.Gate;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Tests;

/// <summary>
/// Running services with data of their own, for one test. Its calls wait, since the game's main thread comes back to awaited work only in
/// frames.
/// </summary>
public sealed class TestServer : IDisposable
{
    static readonly HttpClient _web = new();
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("kelvarin-server-");

    public Services Services { get; private set; } = null!;

    /// <summary>Where updates are published; empty at first.</summary>
    public string Updates => Path.Combine(_folder.FullName, "updates");

    /// <summary>The server's clock, which tests can move on.</summary>
    public TestClock Clock { get; }

    /// <param name="time">Tells the date; see <see cref="TestClock"/>.</param>
    /// <param name="save">A zip of a data folder to start with.</param>
    public TestServer(TimeProvider? time = null, string? save = null)
    {
        Clock = new(time);
        if (save is not null) ZipFile.ExtractToDirectory(save, _folder.FullName);
        Start();
    }

    public static T Wait<T>(Func<Task<T>> work) => Task.Run(work).GetAwaiter().GetResult();

    void Start() => Services = Wait(() => Services.Start(Tables.All, Path.Combine(_folder.FullName, "Services"), Updates, Clock));

    void Stop() => Task.Run(async () => await Services.DisposeAsync()).Wait();

    /// <summary>A new process with the same data.</summary>
    public void Restart()
    {
        Stop();
        Start();
    }

    public string Command(string line) => Wait(() => new ServerConsole(Services.World).Run(line));

    /// <summary>Runs work on the game thread and waits for its commit.</summary>
    public void Run(Action work) => Task.Run(() => Services.World.Run(work)).GetAwaiter().GetResult();

    public bool IsOnline(long playerId) => Wait(() => Services.World.Run(() => Services.World.FindOnline(playerId) is not null));

    /// <summary>Does at once what the server does every second.</summary>
    public void Tick() => Task.Run(Services.World.Tick).GetAwaiter().GetResult();

    public static T Get<T>(string address) =>
        Wait(async () => JsonRecords.Read<T>(await (await _web.GetAsync(new Uri(address))).Content.ReadAsByteArrayAsync()))!;

    public static T Post<T>(string address, Dictionary<string, string> form) =>
        Wait(async () => JsonRecords.Read<T>(
            await (await _web.PostAsync(new Uri(address), new FormUrlEncodedContent(form))).Content.ReadAsByteArrayAsync()))!;

    public ICreateState Register(string account, string password) =>
        Get<ICreateState>(URL.CreateAccount(Services.Address, account, URL.Digest(account + password), "undefined", "undefined"));

    public ILoginState SignIn(string account, string password)
    {
        long time = Clock.GetUtcNow().ToUnixTimeSeconds();
        return Get<ILoginState>(URL.LoginAccount(Services.Address, account, time, URL.Digest(time + URL.Digest(account + password)), 0));
    }

    /// <summary>Logged in with a fresh role.</summary>
    public RawClient LogInNewPlayer(string account)
    {
        Register(account, "geheim");
        var ticket = (LoginSuccess)SignIn(account, "geheim");
        var line = new RawClient(ticket.Server!);
        Assert.Equal(LoginResult.NotExists, line.LogIn(account, ticket));
        Assert.Equal(CreateResult.Succ, line.Request(new CreateQ(account, account, Sex.Female)).Result);
        return line;
    }

    /// <summary>A player who has logged in before.</summary>
    public RawClient LogInAgain(string account)
    {
        var ticket = (LoginSuccess)SignIn(account, "geheim");
        var line = new RawClient(ticket.Server!);
        Assert.Equal(LoginResult.Success, line.LogIn(account, ticket));
        return line;
    }

    public void Dispose()
    {
        Stop();
        _folder.Delete(recursive: true);
    }
}

/// <param name="time">
/// Tells the date. By default, the tests of this process start at <see cref="ManualTime.Evening"/>. Durations are always measured by the
/// machine's clock.
/// </param>
public sealed class TestClock(TimeProvider? time = null) : TimeProvider
{
    static readonly TimeSpan _sinceEvening = System.GetUtcNow() - ManualTime.Evening;

    TimeSpan _ahead;
    long _waited;

    /// <summary>The world's time goes on, and nobody has to wait for it.</summary>
    public void Advance(TimeSpan time) => _ahead += time;

    /// <summary>Real time goes by.</summary>
    public void Wait(TimeSpan time) => _waited += (long)(time.TotalSeconds * TimestampFrequency);

    public override TimeZoneInfo LocalTimeZone => (time ?? System).LocalTimeZone;

    public override DateTimeOffset GetUtcNow() => (time?.GetUtcNow() ?? System.GetUtcNow() - _sinceEvening) + _ahead;

    public override long GetTimestamp() => base.GetTimestamp() + _waited;
}
