using Kelvarin.Game;
using Kelvarin.Tests;
using NetMsg.Equip;
using NetMsg.Gate;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>The services run as the game starts them, and are killed while they work.</summary>
public sealed class KilledServicesTests : IDisposable
{
    const string Account = "survivor", Password = "geheim";

    static readonly HttpClient _web = new();
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-killed-").FullName;
    readonly LocalServices _services;

    public KilledServicesTests() =>
        _services = new(_folder, program: Path.Combine(AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop"), "Kelvarin.Desktop"));

    [Fact, Trait("soak", "killed")]
    public void Nothing_that_was_answered_is_lost()
    {
        Get<ICreateState>(URL.CreateAccount(LoginConfig.Services(), Account, (Account + Password).ToSha1(), "", ""));
        var dice = new Random(Soak.Seed);
        int answered = 0;
        for (int i = 0; i < Soak.Count(3, 300); i++)
        {
            int material = Play(TimeSpan.FromMilliseconds(dice.Next(5, 250)));
            Assert.True(material >= answered, $"{answered} were answered, {material} are left");
            answered = Math.Max(answered, _last);
            _services.Kill();
            _services.Start();
        }
    }

    [Fact]
    public void Services_that_never_print_their_address_are_given_up()
    {
        if (OperatingSystem.IsWindows()) return;
        string program = Path.Combine(_folder, "hangs");
        File.WriteAllText(program, "#!/bin/sh\nexec sleep 60\n");
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        using var hanging = new LocalServices(_folder, program: program) { StartTimeout = TimeSpan.FromMilliseconds(100) };
        Assert.Throws<HttpRequestException>(LoginConfig.Services);
        Assert.False(hanging.IsRunning);
    }

    int _last;

    /// <summary>Collects material until the services die, and returns how much there was at the login.</summary>
    int Play(TimeSpan life)
    {
        long time = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        var ticket = (LoginSuccess)Get<ILoginState>(
            URL.LoginAccount(LoginConfig.Services(), Account, time, (time + (Account + Password).ToSha1()).ToSha1(), 0));
        using var line = new RawClient(ticket.Server!);
        if (line.LogIn(Account, ticket) == LoginResult.NotExists) line.Send(new CreateQ(Account, Account, Sex.Female));
        int first = line.Request(new GetEquipBagQ()).Material;
        _last = first;
        using var killer = new Timer(_ => _services.Kill(), null, life, Timeout.InfiniteTimeSpan);
        try
        {
            while (true)
            {
                line.Send(new ModifyMaterialQ(1));
                _last = line.Request(new GetEquipBagQ()).Material;
            }
        }
        catch (IOException)
        {
            return first;
        }
    }

    static T Get<T>(string address) => JsonRecords.Read<T>(_web.GetByteArrayAsync(new Uri(address)).Result)!;

    public void Dispose()
    {
        _services.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
