using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg;
using NetMsg.App;
using NetMsg.Equip;
using NetMsg.Gate;
using NetMsg.Mail;
using NetMsg.Map;
using NetMsg.Music;
using NetMsg.Player;
using NetMsg.Setting;
using NetMsg.WishMission;
using NetWorkMsg;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

public sealed class BadInputTests : IDisposable
{
    readonly TestServer _server = new();

    [Fact]
    public void Accounts_open_only_with_their_own_password_and_in_time()
    {
        Assert.IsType<CreateSuccess>(_server.Register("ab/c", "geheim"));
        Assert.Equal(CreateFailedReason.AccountAlreadExists, Assert.IsType<CreateFailed>(_server.Register("ab/c", "anders")).Reason);
        Assert.Equal(CreateFailedReason.AccountLenInvalid, Assert.IsType<CreateFailed>(_server.Register("ab", "geheim")).Reason);
        Assert.Equal(CreateFailedReason.PasswordLenInvalid,
            Assert.IsType<CreateFailed>(TestServer.Get<ICreateState>(URL.CreateAccount(Url, "abcd", "short", "", ""))).Reason);
        Assert.IsType<LoginSuccess>(_server.SignIn("ab/c", "geheim"));
        Assert.Equal(LoginFailedReason.PasswordError, Assert.IsType<LoginFailed>(_server.SignIn("ab/c", "geheim2")).Reason);
        Assert.Equal(LoginFailedReason.InvalidAccount, Assert.IsType<LoginFailed>(_server.SignIn("nobody", "geheim")).Reason);
        long late = _server.Clock.GetUtcNow().ToUnixTimeSeconds() - 400;
        string sign = URL.Digest(late + URL.Digest("ab/cgeheim"));
        Assert.Equal(LoginFailedReason.Timeout,
            Assert.IsType<LoginFailed>(TestServer.Get<ILoginState>(URL.LoginAccount(Url, "ab/c", late, sign, 0))).Reason);
    }

    string Url => _server.Services.Address;

    [Fact]
    public void A_token_is_good_for_one_login_of_its_own_account()
    {
        using var first = _server.LogInNewPlayer("first");
        var ticket = (LoginSuccess)_server.SignIn("first", "geheim");
        _server.Register("second", "geheim");
        using (var thief = new RawClient(ticket.Server!))
        {
            Assert.Equal(LoginResult.InvalidToken, thief.LogIn("second", ticket));
            Assert.Equal(CreateResult.Again, thief.Request(new CreateQ("second", "借来的", Sex.Male)).Result);
        }
        using (var again = new RawClient(ticket.Server!))
        {
            // The second login ends the first.
            Assert.Equal(LoginResult.Success, again.LogIn("first", ticket));
            first.Read<KickByReloginP>();
            Assert.ThrowsAny<IOException>(() => first.Read());
        }
        using var replay = new RawClient(ticket.Server!);
        Assert.Equal(LoginResult.InvalidToken, replay.LogIn("first", ticket));

        ticket = (LoginSuccess)_server.SignIn("first", "geheim");
        _server.Clock.Advance(TimeSpan.FromHours(2));
        using var late = new RawClient(ticket.Server!);
        Assert.Equal(LoginResult.InvalidToken, late.LogIn("first", ticket));
    }

    [Fact]
    public void A_role_is_made_only_for_the_account_that_was_proven()
    {
        _server.Register("mine", "geheim");
        _server.Register("yours", "geheim");
        var ticket = (LoginSuccess)_server.SignIn("mine", "geheim");
        using var line = new RawClient(ticket.Server!);
        line.Send(new GetMailQ(0, 15));
        Assert.Equal(CreateResult.Again, line.Request(new CreateQ("mine", "太早", Sex.Male)).Result);
        Assert.Equal(LoginResult.NotExists, line.LogIn("mine", ticket));
        Assert.Equal(CreateResult.Again, line.Request(new CreateQ("yours", "不是我的", Sex.Male)).Result);
        Assert.Equal(CreateResult.Again, line.Request(new CreateQ("mine", " \n ", Sex.Male)).Result);
        Assert.Equal(CreateResult.Succ, line.Request(new CreateQ("mine", "我", Sex.Male)).Result);
        Assert.Equal(CreateResult.Again, line.Request(new CreateQ("mine", "又一个", Sex.Male)).Result);
    }

    /// <summary>The game hides banned words while one writes, but not every client is the game.</summary>
    [Fact]
    public void Others_read_only_clean_texts()
    {
        _server.Register("rude", "geheim");
        var ticket = (LoginSuccess)_server.SignIn("rude", "geheim");
        using var line = new RawClient(ticket.Server!);
        line.LogIn("rude", ticket);
        line.Request(new CreateQ("rude", "官方\n" + new string('长', 20_000), Sex.Male));
        long id = line.Read<LoginInfoP>().PlayerId;
        Assert.Equal("**长长长长长长长长长长长长长长", Name());
        line.Send(new ChangeNameQ(" 阿木😀😀😀😀😀😀😀😀 "));
        Assert.Equal("阿木😀😀😀😀😀😀😀", Name());
        line.Send(new EvaluateQ(1, 1, "你这个<size=900>笨蛋"));
        Assert.Equal("你这个＜size=900>**", line.Request(new GetCommodityInfoQ(1)).Commodity.Evaluates[0].Describe);

        string Name() => line.Request(new GetPlayerDynamicQ(new((int)PlayerDynamicTag.Name), id)).Dynamics[0].Strings[0];
    }

    [Fact]
    public void Nonsense_changes_nothing()
    {
        using var line = _server.LogInNewPlayer("player");
        var before = line.Read<LoginInfoP>();
        IIdPackable[] nonsense =
        [
            new StartQ(), new GetRewardQ(true, int.MinValue, [new(1, -5), new(999, 3)]),
            new ModifyMaterialQ(-100),
            new EvaluateQ(1, 77, "!"), new EvaluateQ(8, 5, "not mine"), new RemoveAppQ(1),
            new UnLockQ((AppType)40), new GuidedQ((AppType)(-3)),
            new SetGuideQ(31), new SetHeadQ(-1), new SetHeadQ(12), new SetThemeIndexQ(99),
            new PlayMusicQ(-2), new PlayMusicQ(8), new ChangeNameQ("  "),
            new GetMailRewardQ(-1), new AddWishMissionQ(0), new AddWishMissionQ(int.MaxValue),
        ];
        foreach (var request in nonsense) line.Send(request);
        Assert.Equal(InstallResult.Again, line.Request(new InstallQ((int)AppType.Breed, new(5, 1))).Result);
        Assert.Equal(InstallResult.Again, line.Request(new InstallQ((int)AppType.PrisonBreak, null)).Result);
        Assert.Equal(InstallResult.Again, line.Request(new InstallQ(-1, null)).Result);
        Assert.Equal(UpgradeAppResult.NotFound, line.Request(new UpgradeAppQ(4711)).Result);
        Assert.Equal(BuyHeadResult.NoMoney, line.Request(new BuyHeadQ(999)).Result);
        Assert.Equal(ClickFrameResult.Invalid, line.Request(new ClickFrameQ(4)).Result);
        Assert.False(line.Request(new CompleteWishMissionQ(1)).Success);
        line.Send(new ModifyMaterialQ(5));
        line.Send(new ModifyMaterialQ(int.MaxValue));
        Assert.Equal(0, line.Request(new GetEquipBagQ()).Material);
        Assert.Empty(line.Request(new GetMailQ(-7, -7)).Mails);
        Assert.Empty(line.Request(new GetPlayersDynamicQ(new(63), [0, -1, 5, long.MaxValue])).Dynamics);

        var ticket = (LoginSuccess)_server.SignIn("player", "geheim");
        using var again = new RawClient(ticket.Server!);
        again.LogIn("player", ticket);
        var after = again.Read<LoginInfoP>();
        int round = Tables.All.Get<MusicCfgs>().PinballPowerCost;
        Assert.Equal((before.Gold, before.Diamond, before.Stamina - round), (after.Gold, after.Diamond, after.Stamina));
        Assert.Equal((before.Apps.UnLocks.Data, before.Apps.Guides.Data, before.Apps.Apps.Count),
            (after.Apps.UnLocks.Data, after.Apps.Guides.Data, after.Apps.Apps.Count));
    }

    /// <summary>Malformed bytes cost their own connection and nobody else's.</summary>
    [Fact]
    public void Others_play_on_beside_a_broken_client()
    {
        using var line = _server.LogInNewPlayer("calm");
        var server = ((LoginSuccess)_server.SignIn("calm", "geheim")).Server!;
        foreach (byte[] bytes in (byte[][])
        [
            [0xFF, 0xFF, 0],
            [0, 2, 146 & 0x7F | 0x80, 1],
            [0, 5, 1, 1, 0xFF, 0xFF, 0xFF],
            new byte[300_000],
        ])
        {
            using var broken = new RawClient(server);
            broken.Send(bytes);
            Assert.ThrowsAny<IOException>(() => broken.Read<KickByTimeFullP>());
        }
        Assert.ThrowsAny<Exception>(() => TestServer.Get<ILoginState>(URL.LoginAccount(Url, new('x', 1_000_000), 0, "sign", 0)));
        Assert.Equal(3, line.Request(new GetMapInfoQ()).Info.Fighters.Count);
    }

    [Fact]
    public void Who_says_nothing_is_sent_away()
    {
        _server.Register("shy", "geheim");
        using var silent = new RawClient(((LoginSuccess)_server.SignIn("shy", "geheim")).Server!);
        silent.Request(new HeartQ());
        // While the machine sleeps, nobody can say anything.
        _server.Clock.Wait(TimeSpan.FromMinutes(10));
        _server.Tick();
        silent.Request(new HeartQ());
        for (int seconds = 0; seconds < 120; seconds += 5)
        {
            _server.Clock.Wait(TimeSpan.FromSeconds(5));
            _server.Tick();
        }
        Assert.Throws<EndOfStreamException>(() => silent.Read());
    }

    [Fact]
    public void Who_asks_and_never_listens_is_cut_off()
    {
        using var line = _server.LogInNewPlayer("greedy");
        Assert.ThrowsAny<IOException>(() =>
        {
            for (long end = Environment.TickCount64 + 20_000; Environment.TickCount64 < end;) line.Send(new GetMailQ(0, 15));
        });
    }

    /// <summary>Also the parts of the world that are still to come answer, and never with a success.</summary>
    [Fact]
    public void Every_request_of_the_catalogue_is_answered()
    {
        using var line = _server.LogInNewPlayer("curious");
        line.Read<LoginInfoP>();
        for (uint id = 4; id < 228; id++)
        {
            if (Router.GetRequestInfo(id)?.Factory() is not IServerCallbackable request) continue;
            FailureReply.Fill(request);
            line.Send(request);
            var reply = (IIdUnPackable)line.Read();
            while (reply.UnPackableId != request.UnPackableId) reply = (IIdUnPackable)line.Read();
            // Empty, these are valid: a free match with the deck that the first lesson gave just before, its withdrawal, and the first
            // eggs of the parallel world, with no bottle thrown after them.
            bool isValid = request is NetMsg.Card.SignMatchQ or NetMsg.Card.CancelMatchSignQ or NetMsg.ParallelWorld.ChangeToConfirmQ
                or NetMsg.ParallelWorld.GetMatchRewardQ or NetMsg.ParallelWorld.CancelMakeBottleQ;
            Assert.False(IsSuccess(reply) && !isValid || IsSuccess(FailureReply.For(request)!), $"{request.GetType()} went well");
        }
    }

    static bool IsSuccess(object reply) =>
        (reply.GetType().GetField("Result") ?? reply.GetType().GetField("Success"))?.GetValue(reply)?.ToString() is "Success"
            or "Succ" or "GetedReward" or "True";

    public void Dispose() => _server.Dispose();
}
