using System.Net;
using System.Net.Sockets;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Logics.Gates;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

public sealed class LossTests : AssetWorld
{
    /// <summary>A scene switch drops the events that wait, and the connection tells of its loss only once.</summary>
    [Fact]
    public void A_loss_just_before_a_scene_switch_still_reaches_the_player()
    {
        Store("cfg.gatecfg", new GateCfg { ConnectLost = "断了" });
        Store("skn.map", null, new SceneObject("map"));
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        using var lost = new ManualResetEventSlim();
        // The warning follows the event.
        void Watch(LogEntry entry)
        {
            if (entry.Message.StartsWith("end recv error")) lost.Set();
        }
        Engine.Log.Told += Watch;
        try
        {
            Gate.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port });
            Player.StartPlayer();
            using var line = server.AcceptSocket();
            line.Send([0xFF, 0xFF, 0]);
            Assert.True(lost.Wait(20_000));
            AssetManager.RequireScene("map");
            Until(() => World.Scenes.Find("message") is not null);
            Assert.Equal("断了", World.Scenes.Find("message")!.GetBelow<Label>()!.Text);
        }
        finally
        {
            Engine.Log.Told -= Watch;
            Gate.Close();
        }
    }
}
