using System.Net;
using System.Net.Sockets;
using Kelvarin.Game;
using Logics.Gates;
using Script.UI.Login;

namespace Kelvarin.Desktop.Tests;

/// <summary>The connection ends at awkward moments, with the real scenes.</summary>
public sealed class LinkTests : IDisposable
{
    /// <summary>Milliseconds without a frame, in which what the server did reaches the client's socket.</summary>
    const int Transit = 100;

    readonly Phone _phone = new();

    public void Dispose() => _phone.Dispose();

    [Fact]
    public void A_connection_that_breaks_at_once_leaves_the_login_screen_usable()
    {
        Gate.DoUnLogin();
        LoadScene.Load(LoadScene.Login, silent: true);
        _phone.Until(() => AccountLogin.Instance is not null);
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Gate.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)server.LocalEndpoint).Port });
        server.AcceptSocket().Dispose();
        Thread.Sleep(Transit);
        _phone.Settle();
        Assert.False(WaitSync.Instance.Object.IsActive);
    }

    [Fact]
    public void A_kick_during_the_switch_to_the_home_page_is_harmless()
    {
        foreach (int frames in (int[])[0, 1, 2, 4, 8])
        {
            LoadScene.Load(LoadScene.MainScene);
            _phone.Settle(frames);
            _phone.Command("kick 小灯");
            Thread.Sleep(Transit);
            _phone.Until(() => Gate.IsLeaving);
            _phone.Settle();
            ShutDownMsgBox.Instance.Object.GetInChildren<Engine.Button>()!.Clicked.Invoke();
            _phone.Until(() => AccountLogin.Instance is not null);
            Gate.Close();
            _phone.LogIn();
        }
    }
}
