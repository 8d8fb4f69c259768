using Kelvarin.Engine;
using Kelvarin.Game;
using Logics.Gates;
using Script.UI.Login;

namespace Kelvarin.Desktop.Tests;

/// <summary>The client books mail rewards itself, so it must count exactly the mails that the server pays out.</summary>
[Collection("phone")]
public sealed class MailTests : IDisposable
{
    const int StartGold = 5000, WelcomeGold = 1000;

    readonly Phone _phone = new();

    static Mail Mail => Player.Current.Mail;

    public void Dispose() => _phone.Dispose();

    [Fact]
    public void Mails_that_arrive_throughout_collect_all_are_paid_once()
    {
        Deliver("parcels 小灯 200 gold 10 0");
        Wait(Mail.RefreshMailAsync(0));

        // One mail after another, so some arrive between the pages and some around the request itself.
        var collecting = Mail.PickUpAllMailReward();
        int arrivals = 0;
        for (; !collecting.IsCompleted; arrivals++) Deliver("parcels 小灯 1 gold 1 0");
        int shown = Player.Current.Gold;
        LogInAgain();
        Assert.Equal(shown, Player.Current.Gold);

        CollectAll();
        Assert.Equal(StartGold + WelcomeGold + 2000 + arrivals, Player.Current.Gold);
    }

    [Fact]
    public void Deleting_a_letter_that_arrived_between_pages_skips_no_mail()
    {
        Deliver("parcels 小灯 50 gold 10 0");
        Wait(Mail.RefreshMailAsync(0));
        Deliver("write 小灯 你好 没有附件");
        Wait(Mail.RefreshMailAsync(Mail.MailInfoCount));
        Mail.DeleteMailInBatches();

        CollectAll();
        Assert.Equal(StartGold + WelcomeGold + 500, Player.Current.Gold);
    }

    void CollectAll()
    {
        var collecting = Mail.PickUpAllMailReward();
        _phone.Until(() => collecting.IsCompleted);
    }

    void Wait(CoroutineTask<bool> loading) => _phone.Until(() => loading.IsCompleted);

    void Deliver(string command)
    {
        Mail.HasUnreadMail = false;
        _phone.Command(command);
        _phone.Until(() => Mail.HasUnreadMail);
    }

    void LogInAgain()
    {
        Gate.DoUnLogin();
        LoadScene.Load(LoadScene.Login, silent: true);
        _phone.Until(() => AccountLogin.Instance is not null);
        _phone.LogIn();
    }
}
