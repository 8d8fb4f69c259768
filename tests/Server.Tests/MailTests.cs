using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.Player;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>The client's mail model against the real server, with mails arriving at awkward moments.</summary>
public sealed class MailTests : IDisposable
{
    const string Account = "小龙123", Password = "geheim7";
    const int WelcomeGold = 1000;

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    static Mail Mail => HeadlessClient.Player.Mail;
    static int[] LoadedIds => [.. Enumerable.Range(0, Mail.MailInfoCount).Select(index => Mail.GetMailInfoByIndex(index)!.MailId)];

    public MailTests()
    {
        _server.Register(Account, Password);
        HeadlessClient.LogIn(Account, (LoginSuccess)_server.SignIn(Account, Password), "小龙");
    }

    [Theory]
    [InlineData(1)]
    [InlineData(15)]
    [InlineData(40)]
    public void Paging_neither_repeats_nor_skips_a_mail_when_others_arrive(int arrivals)
    {
        SendGold(count: 37, amount: 1);
        bool hasMore = HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        SendGold(arrivals, amount: 1);
        while (hasMore) hasMore = HeadlessClient.Wait(() => Mail.RefreshMailAsync(Mail.MailInfoCount));
        Assert.Equal(Enumerable.Range(1, 40).Reverse(), LoadedIds);
    }

    /// <param name="loadedBefore">The mails arrive once this many are loaded; at 202 they race with the request that collects.</param>
    [Theory]
    [InlineData(15, 1)]
    [InlineData(90, 20)]
    [InlineData(195, 1)]
    [InlineData(202, 1)]
    public void Collecting_all_grants_each_mail_once(int loadedBefore, int arrivals)
    {
        int expected = HeadlessClient.Player.Gold + WelcomeGold + 200 + arrivals * 10_000;
        SendGold(count: 200, amount: 1);
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        var first = Mail.GetMailInfoByIndex(0)!;
        Assert.True(Mail.PickUpMailReward(first));
        Assert.False(Mail.PickUpMailReward(first));

        var collecting = Mail.PickUpAllMailReward();
        HeadlessClient.Until(() => Mail.MailInfoCount >= loadedBefore);
        // The last page may have arrived in the same frame as the one before.
        bool hasSentRequest = Mail.MailInfoCount >= 202;
        SendGold(arrivals, amount: 10_000);
        HeadlessClient.Until(() => collecting.IsCompleted);
        if (!hasSentRequest) Assert.Equal(expected, HeadlessClient.Player.Gold);

        HeadlessClient.Wait(Mail.PickUpAllMailReward);
        Assert.Equal(expected, HeadlessClient.Player.Gold);
        HeadlessClient.LogOut(_server);
        HeadlessClient.LogIn(Account, (LoginSuccess)_server.SignIn(Account, Password));
        Assert.Equal(expected, HeadlessClient.Player.Gold);
    }

    [Fact]
    public void Deleting_a_letter_that_arrived_between_pages_skips_no_mail()
    {
        int expected = HeadlessClient.Player.Gold + WelcomeGold + 50;
        SendGold(count: 50, amount: 1);
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        _server.Command("write 你好 没有附件");
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(Mail.MailInfoCount));
        Mail.DeleteMailInBatches();

        HeadlessClient.Wait(Mail.PickUpAllMailReward);
        Assert.Equal(expected, HeadlessClient.Player.Gold);
    }

    [Fact]
    public void A_mail_from_an_earlier_load_cannot_be_collected_again()
    {
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        var stale = Mail.GetMailInfoByIndex(0)!;
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        Assert.True(Mail.PickUpMailReward(Mail.GetMailInfoByIndex(0)!));
        Assert.False(Mail.PickUpMailReward(stale));
    }

    /// <summary>The skin comes by post while the season's mail waits, which then gives diamonds, here and on the server.</summary>
    [Fact]
    public void A_seasons_skin_that_was_gained_meanwhile_becomes_diamonds()
    {
        int season = Tables.Load<DuelDanCfgs>()[DanType.DuelKing]!.SkinId;
        int diamonds = Tables.Load<DuelDanCfgs>()[DanType.DuelKing]!.DiamondAmount;
        int expected = HeadlessClient.Player.Diamond + diamonds;
        _server.Command($"parcels 1 skin 1 {season}");
        HeadlessClient.Wait(() => Mail.RefreshMailAsync(0));
        _server.Command($"give 小龙 mailablecard 1 {season}");
        HeadlessClient.Until(() => HeadlessClient.Player.Card.OwnsSkin(season));

        Assert.True(Mail.PickUpMailReward(Mail.GetMailInfoByIndex(0)!));
        Assert.Equal(RewardType.Diamond, Mail.RewardsOf(Mail.GetMailInfoByIndex(0)!)[0].Type);
        Assert.Equal(expected, HeadlessClient.Player.Diamond);
        HeadlessClient.LogOut(_server);
        HeadlessClient.LogIn(Account, (LoginSuccess)_server.SignIn(Account, Password));
        Assert.Equal(expected, HeadlessClient.Player.Diamond);
    }

    void SendGold(int count, int amount) => _server.Command($"parcels {count} gold {amount} 0");

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }
}
