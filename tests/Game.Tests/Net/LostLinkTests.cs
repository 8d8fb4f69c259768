using System.Net;
using System.Net.Sockets;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Logics.Auxiliary;
using Logics.Gates;
using NetMsg.Gate;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>Whatever else happens at that moment, a player without a server is told so and gets back to the login.</summary>
public sealed class LostLinkTests : AssetWorld
{
    public LostLinkTests()
    {
        Store("cfg.gatecfg", new GateCfg { ConnectLost = "lost" });
        Store("pfb.messagebox", BoxTests.MessageTree());
        foreach (string scene in (string[])[LoadScene.Login, LoadScene.MainScene]) Store(scene.Scene(), null, new SceneObject("room"));
        Enter(LoadScene.MainScene);
        Player.StartPlayer();
    }

    static bool IsTold => MessageBox.Instance.Object.IsActiveInTree;

    void Enter(string scene)
    {
        LoadScene.Load(scene, silent: true);
        for (int i = 0; i < 5; i++) Frame();
        CanvasHelper.Build(new SceneObject("canvas"));
    }

    protected override void Frame(double seconds = 1 / 60.0)
    {
        Gate.Update();
        // As at a scene switch, which drops the events that wait.
        Notifier.Clear();
        base.Frame(seconds);
    }

    void ReadAndLeave()
    {
        Until(() => IsTold);
        MessageBox.Instance.OnPointerClick(null!);
        Until(() => Player.Instance is null && AssetManager.CurrentScene == LoadScene.Login);
    }

    [Fact]
    public void The_loss_counts_also_when_its_event_is_dropped()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Gate.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port });
        server.AcceptSocket().Dispose();
        ReadAndLeave();
    }

    [Fact]
    public void A_loss_during_a_switch_is_told_plainly_when_the_box_does_not_load()
    {
        AssetManager.RemoveResource("pfb.messagebox");
        Store("skn.map", null, new SceneObject("map"));
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Gate.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port });
        using var line = server.AcceptSocket();
        line.Send([0xFF, 0xFF, 0]);
        AssetManager.RequireScene("map");
        Until(() => World.Scenes.Find("message") is not null);
        Assert.Equal("lost", World.Scenes.Find("message")!.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void After_a_reply_has_timed_out_the_link_is_closed_and_can_be_opened_again()
    {
        Player.OnClose();
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var address = new Script.AOT.JsonFormatters.ServerInfo { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port };
        Gate.Connect(address);
        using var first = server.AcceptSocket();
        first.ReceiveTimeout = 10_000;
        first.Receive(new byte[64]);

        Gate.OnLost();
        Assert.Equal(0, first.Receive(new byte[64]));
        Gate.Connect(address);
        Until(server.Pending);
    }

    /// <summary>The client's own clock stands still during sleep, and a battle's next turn is timed by the server's.</summary>
    [Fact]
    public void The_servers_time_is_asked_for_as_soon_as_the_machine_wakes()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Gate.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port });
        using var line = server.AcceptSocket();
        Until(() => Gate.IsConnected && line.Available > 0);
        byte[] heartbeat = new byte[line.Available], second = new byte[64];
        line.Receive(heartbeat);
        Frame();
        Assert.Equal(0, line.Available);
        Time.Skip(600);
        Until(() => line.Available > 0);
        Assert.Equal(heartbeat, second[..line.Receive(second)]);
        // Otherwise its reply would count for a later one.
        Assert.Single(UIRouter.Unanswered(new HeartQ().UnPackableId));
        Time.Skip(1);
        Frame();
        Assert.Equal(0, line.Available);
    }

    [Fact]
    public void A_notice_that_went_with_its_scene_comes_again()
    {
        Gate.OnLost();
        Enter(LoadScene.MainScene);
        ReadAndLeave();
    }

    [Fact]
    public void Somebody_else_may_take_the_box()
    {
        Gate.OnLost();
        MessageBox.ShowCommon("something else").GetAwaiter().OnCompleted(() => { });
        ReadAndLeave();
    }

    public override void Dispose()
    {
        Gate.Close();
        base.Dispose();
    }
}
