using Kelvarin.Engine;
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Equip;
using NetMsg.Gate;
using NetMsg.Player;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>The player's root and the link, between logins.</summary>
public sealed class PlayerTests : IDisposable
{
    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    LoginSuccess Ticket(string account) => (LoginSuccess)_server.SignIn(account, "geheim");

    void Enter(string account)
    {
        _server.Register(account, "geheim");
        HeadlessClient.LogIn(account, Ticket(account), account);
    }

    [Fact]
    public void One_logs_in_again_after_a_refusal_and_after_being_sent_away()
    {
        _server.Register("nomad", "geheim");
        var used = Ticket("nomad");
        Assert.Equal(LoginResult.NotExists, HeadlessClient.LogIn("nomad", used, "nomad"));
        HeadlessClient.LogOut(_server);
        Assert.Equal(LoginResult.InvalidToken, HeadlessClient.LogIn("nomad", used));
        Assert.Null(Player.Instance);
        Assert.Equal(LoginResult.Success, HeadlessClient.LogIn("nomad", Ticket("nomad")));

        var ticket = Ticket("nomad");
        using var elsewhere = new RawClient(ticket.Server!);
        elsewhere.LogIn("nomad", ticket);
        HeadlessClient.Until(() => !Gate.IsConnected);
        Assert.Equal(LoginResult.Success, HeadlessClient.LogIn("nomad", Ticket("nomad")));
        elsewhere.Read<KickByReloginP>();
    }

    /// <summary>The game has booked it, and nothing would ever tell the player that the server hasn't.</summary>
    [Fact]
    public void What_is_reported_just_before_leaving_counts()
    {
        const int Visits = 10, Reports = 50;
        Enter("hasty");
        _server.Command($"give hasty Material {Visits * Reports} 0");
        int before = Material();
        for (int visit = 0; visit < Visits; visit++)
        {
            for (int i = 0; i < Reports; i++)
            {
                HeadlessClient.Player.Equip.ModifyMaterial(-1, noticeSvr: true);
                // Its answer finds nobody.
                Gate.Send(new GetPayFlagsQ());
            }
            HeadlessClient.LogOut(_server);
            HeadlessClient.LogIn("hasty", Ticket("hasty"));
        }
        Assert.Equal(before - Visits * Reports, Material());

        static int Material() => HeadlessClient.Wait(async CoroutineTask<int> () => (await Gate.SendAsync(new GetEquipBagQ())).Material);
    }

    [Fact]
    public void Apps_are_found_in_the_order_in_which_they_came()
    {
        Enter("breeder");
        var apps = HeadlessClient.Player.AppSets;
        void Install(int id) => apps.Dispatch(new InstallP(id, (int)AppType.Breed, new(id, 1), InstallResult.Success), null);
        Install(1000);
        Install(1001);
        apps.RemoveAppReq(1000);
        Install(1002);
        Assert.Equal(1001, apps.GetAppByCfgId((int)AppType.Breed)!.AppId);
    }

    [Fact]
    public void An_upgraded_app_counts_after_the_player_has_left_the_scene()
    {
        Enter("hurried");
        var player = HeadlessClient.Player;
        HeadlessClient.Wait(() => player.AppSets.InstallAsync((int)AppType.Music, null));
        HeadlessClient.Wait(player.Music.GetMusicAsync);
        player.AppSets.UpgradeSystemLevel(Tables.All.Get<UpgradeCfg>()[1]!.ExpDataCost);
        var music = player.AppSets.GetAppByCfgId((int)AppType.Music)!;
        _ = player.AppSets.UpgradeAsync(music);
        Logics.Auxiliary.UIRouter.Clear();
        HeadlessClient.Wait(player.GetPayFlags);
        Assert.Equal(2, music.Level);
        Assert.All(Tables.All.Get<MusicCfgs>().GetUnLockByLevel(2), track => Assert.True(player.Music.IsUnLocks(track)));
    }

    [Fact]
    public void Others_see_what_the_open_screens_say()
    {
        Enter("busy");
        Player.PushIdle(false);
        Assert.False(IsIdle());
        Player.PushIdle(true);
        Assert.True(IsIdle());
        Player.PopIdle();
        Assert.False(IsIdle());
        Player.PopIdle();
        // The last screen is gone: what it said stays.
        Assert.False(IsIdle());

        // A duel stays undisturbed, whatever opens over it.
        Player.PushIdle(true);
        var duel = new SceneObject("duel");
        duel.Add<BusyScene>();
        Player.PushIdle(true);
        Assert.False(IsIdle());
        duel.Destroy();
        Assert.True(IsIdle());

        bool IsIdle() => HeadlessClient.Wait(async CoroutineTask<bool> () =>
            (await Gate.SendAsync(new GetPlayerDynamicQ(new((int)PlayerDynamicTag.Idle), HeadlessClient.Player.PlayerId))).Dynamics[
                0].Numerics[0] == 1);
    }

    [Fact]
    public void Balances_keep_to_their_limits()
    {
        Enter("rich");
        var player = HeadlessClient.Player;
        player.Stamina = player.GetMaxStamina() + 5;
        Assert.Equal((200, 0), (player.Stamina, player.RecoveryStaminaStartTime));
        player.Stamina = 99;
        Assert.True(player.RecoveryStaminaStartTime > 0);
        Assert.False(player.CheckDeductGold(player.Gold + 1));
        Assert.Empty(WarningsOf(() => player.AddReward(RewardType.Egg, 3, [])));
        Assert.Single(WarningsOf(() => player.AddReward((RewardType)40, 3, [])));
        Assert.StartsWith(_server.Services.Address, HeadlessClient.Wait(player.GetPayUrl));
        int length = HeadlessClient.Wait(player.GetPayFlags).Length;
        player.ModifyPayFlags(length);
        var flags = HeadlessClient.Wait(player.GetPayFlags);
        Assert.Equal((2 * length, true), (flags.Length, flags[length]));
    }

    static List<string> WarningsOf(Action action)
    {
        List<string> warnings = [];
        Log.MessageLogged += Note;
        action();
        Log.MessageLogged -= Note;
        return warnings;

        void Note(LogEntry entry)
        {
            // The servers of other tests log beside this game.
            if (entry.Type == LogType.Warning && Log.CurrentGame() is not null) warnings.Add(entry.Message);
        }
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void A_payment_that_may_have_crossed_a_recovery_is_confirmed()
    {
        using var server = new TestServer();
        using var ann = new ChatPeer(server, "ann1");
        server.Command("stamina ann1 50");
        server.Clock.Advance(TimeSpan.FromSeconds(301));
        server.Tick();
        ann.Send(new NetMsg.Music.StartQ());
        Assert.Equal([50, 51, 41], ann.Pushes<RecoveryStaminaP>().Select(push => push.Stamina));
        server.Clock.Wait(TimeSpan.FromSeconds(6));
        ann.Send(new NetMsg.Music.StartQ());
        Assert.Empty(ann.Pushes<RecoveryStaminaP>());
    }
}
