using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Gate;
using NetMsg.Setting;
using NetMsg.Wallpaper;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>
/// The client changes its own balances and only reports what it did. These play through its models against the real server, log in again,
/// and compare everything that the player could see before.
/// </summary>
public sealed class FirstDayTests
{
    [Fact]
    public void Everything_is_as_the_player_left_it()
    {
        using var server = new TestServer();
        Assert.IsType<CreateSuccess>(server.Register("小龙123", "geheim7"));
        var first = (LoginSuccess)server.SignIn("小龙123", "geheim7");
        string[] seen;
        using (var phone = new HeadlessClient())
        {
            Assert.Equal(LoginResult.NotExists, HeadlessClient.LogIn("小龙123", first, "小龙"));
            Assert.False(HeadlessClient.Player.Guides[GuideNameEnum.CardTutorialB]);
            PlayDay(server);
            seen = HeadlessClient.Wait(PlayerSnapshot.Read);
            HeadlessClient.LogOut(server);
            Assert.Equal(LoginResult.Success, HeadlessClient.LogIn("小龙123", (LoginSuccess)server.SignIn("小龙123", "geheim7")));
            Assert.Equal(seen, HeadlessClient.Wait(PlayerSnapshot.Read));
        }
        // On another phone, after the server was started anew.
        server.Restart();
        using (var phone = new HeadlessClient())
        {
            HeadlessClient.LogIn("小龙123", (LoginSuccess)server.SignIn("小龙123", "geheim7"));
            Assert.Equal(seen, HeadlessClient.Wait(PlayerSnapshot.Read));
        }
    }

    [Fact]
    public void A_player_who_goes_busy_before_any_lookup_keeps_the_own_name()
    {
        using var server = new TestServer();
        server.Register("小龙123", "geheim7");
        using var phone = new HeadlessClient();
        HeadlessClient.LogIn("小龙123", (LoginSuccess)server.SignIn("小龙123", "geheim7"), "小龙");
        long id = HeadlessClient.Player.PlayerId;
        HeadlessClient.Player.ModifyIdle(false);
        DynamicCaches.Persistent();
        Assert.NotEqual("", Database.GetPlayerCache(id)?.Name);
        HeadlessClient.Until(() => DynamicCaches.GetPlayerCache(id).Name != "");
    }

    /// <summary>
    /// The server pushes the healed dragons, the new store and the recovered stamina while the player's requests are on their way.
    /// </summary>
    [Fact]
    public void What_the_player_does_at_midnight_is_kept()
    {
        using var server = new TestServer();
        server.Register("owl", "geheim");
        using var phone = new HeadlessClient();
        HeadlessClient.LogIn("owl", (LoginSuccess)server.SignIn("owl", "geheim"), "owl");
        var player = HeadlessClient.Player;
        foreach (string command in (string[])["health 1 20", "experience 1 1000", "stamina 10"]) server.Command(command);
        HeadlessClient.Wait(PlayerSnapshot.Read);
        HeadlessClient.Until(() => player.Stamina == 10);
        var hatch = Tables.All.Get<HatchCfg>();
        var egg = HeadlessClient.Wait(player.Hatch.GetEggsAsync).Values.First(egg => egg.CfgId != EggCfgs.UndefinedCfgId);
        HeadlessClient.Wait(() => player.Hatch.HatchEggReq(egg.EggId, hatch.SlotOpenTime, hatch.InitGrowthExp));
        HeadlessClient.Wait(() => player.AppSets.InstallAsync((int)AppType.Hatch, new(egg.EggId, egg.CfgId)));

        server.Clock.Advance(TimeSpan.FromHours(6));
        server.Tick();
        var dragon = player.Dragons.GetDragon(1)!;
        Assert.Equal(20, dragon.NowHp);
        player.Dragons.PutOnEquip(1, player.Equip.Equips!.Values.First().EquipId);
        player.Dragons.UpgradeDragon(1, Tables.All.Get<DragonExpCfgs>()[1]!.NeedExp);
        player.PrisonBreak.ReqUnLock(3);
        player.Hatch.SpeedUp(egg.EggId, Hatch.SpeedUpType.Ad);
        Assert.True(player.CheckDeductStamina(Tables.All.Get<MusicCfgs>().PinballPowerCost));
        player.Music.StartPinball();
        // This reward is booked when the reply comes.
        HeadlessClient.Wait(() => player.Setting.UseGiftCode("FULLPOWER"));
        // Another round trip delivers the pushes that are still on their way.
        HeadlessClient.Wait(player.CrazyShopping.GetGiftPackInfosAsync);
        Assert.Equal((2, true, dragon.HpMax), (dragon.Level, dragon.IsEquiped(), dragon.NowHp));

        string[] seen = HeadlessClient.Wait(PlayerSnapshot.Read);
        HeadlessClient.LogOut(server);
        HeadlessClient.LogIn("owl", (LoginSuccess)server.SignIn("owl", "geheim"));
        Assert.Equal(seen, HeadlessClient.Wait(PlayerSnapshot.Read));
    }

    static void PlayDay(TestServer server)
    {
        var player = HeadlessClient.Player;
        var store = Tables.All.Get<AppStoreCfgs>();
        foreach (int app in (int[])[(int)AppType.Duel, (int)AppType.Music, (int)AppType.Wallpaper])
        {
            Assert.True(player.CheckDeductGold(store.OfferOf(app)!.Gold));
            Assert.Equal(InstallResult.Success, HeadlessClient.Wait(() => player.AppSets.InstallAsync(app, null)).Result);
        }
        Assert.Equal(InstallResult.Again, HeadlessClient.Wait(() => player.AppSets.InstallAsync((int)AppType.Music, null)).Result);

        player.AppSets.UpgradeSystemLevel(Tables.All.Get<UpgradeCfg>()[1]!.ExpDataCost);
        HeadlessClient.Wait(() => player.Music.GetMusicAsync());
        Assert.False(player.Music.IsUnLocks(4));
        player.Gold -= store.OfferOf((int)AppType.Music)!.GetInstallReq(1)!.Gold;
        Assert.Equal(
            UpgradeAppResult.Success,
            HeadlessClient.Wait(() => player.AppSets.UpgradeAsync(player.AppSets.GetAppByCfgId((int)AppType.Music)!)).Result);
        Assert.True(player.Music.IsUnLocks(4));

        foreach (var app in (AppType[])[AppType.Map, AppType.Duel, AppType.Music])
        {
            Assert.True(HeadlessClient.Wait(() => player.AppSets.GetSelfEvaluateInfo(app)).Found);
            player.AppSets.EvaluateReq(app, 5, "好玩", store.CommentGoldRwd);
        }
        player.AppSets.GuideComplete(AppType.Map);

        // Three ratings earn a frame: first its reward, then the frame itself.
        HeadlessClient.Wait(player.Setting.SynchronizedFrames);
        Assert.Equal(ClickFrameResult.GetedReward, HeadlessClient.Wait(() => player.Setting.ClickHeadFrame(1)));
        player.AddReward(Tables.All.Get<SetCfg>().UsableFrames[1].ExtraReward.ToCompound()!);
        Assert.Equal(ClickFrameResult.ChangedFrame, HeadlessClient.Wait(() => player.Setting.ClickHeadFrame(1)));

        Assert.True(player.CheckDeductDiamond(Tables.All.Get<SetCfg>().ChangeNameCost));
        player.ChangeName(" 大龙 ");
        Assert.Equal(
            BuyHeadResult.Success,
            HeadlessClient.Wait(() => player.Setting.BuyHead(Tables.All.Get<SetCfg>().UsableHeads.OfType<BuyHeadCfg>().First())));
        HeadlessClient.Wait(() => player.Setting.SetHead(3));
        player.Setting.SetTheme(2);
        Assert.Equal(UseGiftCodeResult.Success, HeadlessClient.Wait(() => player.Setting.UseGiftCode("kelvarin")).Result);
        Assert.Equal(UseGiftCodeResult.AccountUsed, HeadlessClient.Wait(() => player.Setting.UseGiftCode("KELVARIN")).Result);
        HeadlessClient.Wait(() => player.Setting.UseGiftCode("NightOwl"));

        Assert.Equal(ChangeWallpaperResult.Success, HeadlessClient.Wait(() => player.Wallpaper.ActiveWallpaperAsync(2)));
        Assert.Equal(ChangeWallpaperResult.Locked, HeadlessClient.Wait(() => player.Wallpaper.ActiveWallpaperAsync(7)));
        player.Music.PlayMusicReq(4);

        Assert.True(player.CheckDeductStamina(Tables.All.Get<MusicCfgs>().PinballPowerCost));
        player.Music.StartPinball();
        Assert.True(player.CheckDeductStamina(Tables.All.Get<PinballManagerCfg>().RevivePrice));
        player.Music.Revive();
        player.Music.GetPinballReward(true, 320, [new(1, 2), new(2, 1)]);

        HeadlessClient.Wait(() => player.Mail.RefreshMailAsync(0));
        player.Mail.PickUpMailReward(player.Mail.GetMailInfoByIndex(0)!);
        player.Mail.NoticeMailHasRead();
        // Another one comes while the player looks at them.
        server.Command("day");
        HeadlessClient.Until(() => player.Mail.HasUnreadMail);
        HeadlessClient.Wait(player.Mail.PickUpAllMailReward);
        player.Mail.DeleteMailInBatches();

        HeadlessClient.Wait(() => player.WishMission.AddWishMissionP(1));
        HeadlessClient.Wait(() => player.WishMission.AddWishMissionP(2));
        HeadlessClient.Wait(() => player.WishMission.CompleteWishMission(1, Tables.All.Get<WishMissionCfgs>()[1]!));
        HeadlessClient.Wait(() => player.WishMission.CompleteWishMission(1, Tables.All.Get<WishMissionCfgs>()[1]!));
    }
}
