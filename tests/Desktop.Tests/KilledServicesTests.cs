using System.Net.Sockets;
using Kelvarin.Game;
using NetMsg;
using NetMsg.Equip;
using NetMsg.Gate;
using NetWorkMsg;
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
    readonly OwnServices _services;

    public KilledServicesTests() =>
        _services = new(_folder, program: Path.Combine(AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop"), "Kelvarin.Desktop"));

    [Fact, Trait("soak", "killed")]
    public void Nothing_that_was_answered_is_lost()
    {
        Get<ICreateState>(URL.CreateAccount(LoginConfig.Services(), Account, (Account + Password).ToSha1(), "", ""));
        var dice = new Random(Kelvarin.Tests.Soak.Seed);
        int answered = 0;
        for (int i = 0; i < Kelvarin.Tests.Soak.Count(3, 300); i++)
        {
            int material = Play(TimeSpan.FromMilliseconds(dice.Next(5, 250)));
            Assert.True(material >= answered, $"{answered} were answered, {material} are left");
            answered = Math.Max(answered, _last);
            _services.Kill();
            _services.Start();
        }
    }

    int _last;

    /// <summary>Collects material until the services die, and returns how much there was at the login.</summary>
    int Play(TimeSpan life)
    {
        long time = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        var ticket = (LoginSuccess)Get<ILoginState>(URL.LoginAccount(LoginConfig.Services(), Account, time, (time + (Account + Password).ToSha1()).ToSha1(), 0));
        using var client = new TcpClient(ticket.Server!.Host!, ticket.Server.Port) { NoDelay = true };
        var stream = client.GetStream();
        Send(stream, new LoginQ(ticket.Server.GameId, Account, ticket.Time, ticket.Token!));
        if (Read<LoginP>(stream).Result == LoginResult.NotExists) Send(stream, new CreateQ(Account, Account, Sex.Female));
        Send(stream, new GetEquipBagQ());
        int first = Read<GetEquipBagP>(stream).Material;
        _last = first;
        using var killer = new Timer(_ => _services.Kill(), null, life, Timeout.InfiniteTimeSpan);
        try
        {
            while (true)
            {
                Send(stream, new ModifyMaterialQ(1));
                Send(stream, new GetEquipBagQ());
                _last = Read<GetEquipBagP>(stream).Material;
            }
        }
        catch (IOException)
        {
            return first;
        }
    }

    static T Get<T>(string address) => JsonRecords.Read<T>(_web.GetByteArrayAsync(new Uri(address)).Result)!;

    static void Send(Stream stream, IIdPackable request)
    {
        byte[] buffer = new byte[MessageConst.StreamBufferSize];
        stream.Write(buffer, 0, NetWorkMsg.Frame.Write(request, buffer));
    }

    static T Read<T>(Stream stream) where T : class
    {
        while (true)
        {
            byte[] head = new byte[2];
            stream.ReadExactly(head);
            byte[] body = new byte[UnPackAuxiliary.ReadHead(head)];
            stream.ReadExactly(body);
            if (Router.Decode(body)!.Msg is T wanted) return wanted;
        }
    }

    public void Dispose()
    {
        _services.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
