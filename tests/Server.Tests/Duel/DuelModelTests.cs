using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Card;
using Script.AOT.JsonFormatters;
using static Kelvarin.Tests.HeadlessClient;
using Card = Logics.Players.Card;

namespace Kelvarin.Tests;

/// <summary>The client's card model against the real server: whatever it books, the next login must show the same.</summary>
public sealed class DuelModelTests : IDisposable
{
    const string Name = "duelist";
    static readonly DuelCfg Cfg = Tables.All.Get<DuelCfg>();

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    public DuelModelTests()
    {
        _server.Register(Name, "geheim");
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"), Name);
        _server.Command($"app {Name} {(int)AppType.Duel}");
        _server.Command($"applevel {Name} Duel 2");
        _server.Command($"duelcoins {Name} 5000");
        LogInAgain();
        // Everything is loaded first, so that the tests see what the model books and not what the server sends.
        Everything();
        Wait(() => Cards.UpgradeCardTutoAsync(0));
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }

    static Game.Player Me => Game.Player.Current;
    static Card Cards => Me.Card;

    void LogInAgain()
    {
        Wait(Cards.GetTutoAsync);
        LogOut(_server);
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"));
    }

    static string[] Everything() =>
    [
        $"coins {Wait(Cards.GetDuelCoin)}, diamonds {Me.Diamond}, stamina {Me.Stamina}, material {Wait(Me.Equip.GetEquip).Materials}",
        string.Join(' ', Wait(Cards.GetCardsAsync).Values.Select(card => $"{card.CfgId}:{card.SkinId}").Order()),
        string.Join(' ', Wait(Cards.GetSkins).Order()),
        $"draws {Wait(Cards.GetDrawSkinLeftTimes)}, new {Cards.NewSkinId}, pool {Wait(Cards.GetCurrentSkinPool)}",
        string.Join(' ', Wait(() => Cards.GetCardGroupInfo(0))),
        string.Join(' ', Wait(Cards.Store.GetGoodsInfosAsync)) + $", {Cards.Store.RefreshTimes}",
        string.Join(' ', Wait(Cards.GetMailableCards).Select(card => $"{card.CardId}:{card.CfgId}").Order()),
        string.Join(' ', Wait(Me.Food.GetFoodInfoAsync).Select(food => $"{food.Key}×{food.Value.Count}").Order()),
        string.Join(' ', Me.Equip.Equips!.Keys.Order()),
    ];

    void AssertSameAfterLogin()
    {
        // One round trip delivers the pushes that are still on their way.
        Wait(Cards.GetTutoAsync);
        string[] seen = Everything();
        LogInAgain();
        Assert.Equal(seen, Everything());
    }

    [Fact]
    public void Every_kind_of_goods_can_be_bought_until_it_is_sold_out()
    {
        string[] before = Everything();
        Cards.Store.SelectGoods(0);
        for (int index = 0; index < Cfg.GoodsPool.Length; index++)
        {
            _server.Command($"offer {Name} 0 {index} 1");
            Until(() => Cards.Store.GetSelectedGoods() == new StoreOffer(index, 1));
            Assert.Equal(PurchaseResult.Success, Wait(Cards.Store.BuyGoods));
            Assert.Equal(PurchaseResult.NoMore, Wait(Cards.Store.BuyGoods));
        }
        Assert.Equal(5000 - Cfg.GoodsPool.Sum(goods => goods.Price), Wait(Cards.GetDuelCoin));
        AssertSameAfterLogin();
        Assert.All((Index[])[^1, ^2], line => Assert.NotEqual(before[line], Everything()[line]));
    }

    [Fact]
    public void What_the_server_refuses_costs_nothing()
    {
        // The client believes in an offer that isn't there.
        var offers = Wait(Cards.Store.GetGoodsInfosAsync);
        offers[0] = new(Enumerable.Range(0, Cfg.GoodsPool.Length).Except(offers.Select(offer => offer.GoodsIndex)).First(), 1);
        Cards.Store.SelectGoods(0);
        Assert.Equal(PurchaseResult.NoMore, Wait(Cards.Store.BuyGoods));

        for (int i = 0; i <= Cfg.DailyRefreshes; i++)
        {
            Assert.True(Me.CheckDeductDiamond(Cfg.RefreshCost));
            Wait(Cards.Store.RefreshGoodsInfosAsync);
        }
        // Slot 1 is empty. A push of the stamina crosses the request.
        _server.Command($"stamina {Name} 50");
        Assert.True(Me.CheckDeductStamina(Cfg.PowerCost));
        Cards.SignMatch(1, useStamina: true);
        Wait(() => Cards.CancelMatch(byAi: true));
        Assert.False(Cards.MatchUsePower);
        while (Wait(() => Cards.ReqPickOnce(Tables.All.Get<BuyCfg>().PickCardCfg.DiamondCost)) is not null) { }
        AssertSameAfterLogin();
    }

    [Fact]
    public void Replies_are_booked_after_the_player_has_left_the_scene()
    {
        int diamonds = Array.FindIndex(Cfg.GoodsPool, goods => goods.Type == GoodsType.Diamond);
        _server.Command($"offer {Name} 0 {diamonds} 2");
        Wait(Cards.GetTutoAsync);
        Cards.Store.SelectGoods(0);
        Assert.True(Me.CheckDeductDiamond(Cfg.RefreshCost));

        _ = Cards.Store.BuyGoods();
        _ = Cards.Store.RefreshGoodsInfosAsync();
        _ = Cards.UpgradeCardTutoAsync(Cfg.Quests[1].RewardCards[0]);
        _ = Cards.ReqPickOnce(Tables.All.Get<BuyCfg>().PickCardCfg.DiamondCost);
        _ = Cards.PickSkin();
        Logics.Auxiliary.UIRouter.Clear();
        AssertSameAfterLogin();
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void Only_the_first_of_two_withdrawals_counts(bool firstByAi, bool secondByAi)
    {
        Assert.True(Me.CheckDeductStamina(Cfg.PowerCost));
        Cards.SignMatch(0, useStamina: true);
        _ = Cards.CancelMatch(firstByAi);
        Wait(() => Cards.CancelMatch(secondByAi));
        Assert.Equal(firstByAi, Cards.MatchUsePower);
        AssertSameAfterLogin();
    }

    [Fact]
    public void Draws_never_repeat_a_skin_and_a_second_copy_keeps_the_worn_one()
    {
        _server.Command($"draws {Name} 200");
        Wait(Cards.GetTutoAsync);
        List<int> won = [];
        while (won.Count < Cfg.SkinPools[0].Skins.Length)
            if (Wait(Cards.PickSkin) is { Result: not PickSkinResult.Miss } pick) won.Add(pick.SkinId);
        Assert.Equal(Cfg.SkinPools[0].Skins, won.Order());
        Assert.Equal(won[^1], Cards.NewSkinId);
        var skins = Tables.All.Get<CardSkinCfgs>();
        Assert.Equal([.. won.OrderByDescending(id => Cards.OwnsCard(skins[id].CardId))], won);

        const int Fox = 56;
        int skin = Tables.All.Get<CardCfgs>()[Fox]!.Skins[1];
        Cards.SwapSkin(Fox, skin);
        int owned = Wait(Cards.GetMailableCards).Count;
        foreach (int mailable in (int[])[Fox, 5, 80, 101, 65]) _server.Command($"give {Name} MailableCard 1 {mailable}");
        Until(() => Wait(Cards.GetMailableCards).Count == owned + 4);
        Cards.ResolveMailableCard(2, Tables.All.Get<MailableCardCfgs>().CardResolveRwd);
        Cards.ResolveMailableCard(2, Tables.All.Get<MailableCardCfgs>().CardResolveRwd);
        AssertSameAfterLogin();
        Assert.Equal((skin, true, true), (Cards.GetCardSKin(Fox), Cards.OwnsCard(5), Cards.OwnsSkin(80)));
    }

    [Fact]
    public void A_paid_pick_brings_its_cards_and_the_tickets_of_the_selected_pool()
    {
        Me.CrazyShopping.Dispatch(new NetMsg.CrazyShopping.GetPostInfoP { Ticket = 7 }, null);
        Cards.SwitchPool();
        Cards.Dispatch(new PayPickSkinP([new(1, 5), new(2, 80)]), null);
        Assert.Equal(7 + Tables.All.Get<BuyCfg>().PickCardCfg.CardPools[1].RewardNum, Wait(Me.CrazyShopping.Ticket.Get));
        Assert.Equal([5, 80], Wait(Cards.GetMailableCards).TakeLast(2).Select(card => card.CfgId));
        Assert.Equal((true, true), (Cards.OwnsCard(5), Cards.OwnsSkin(80)));
    }

    [Fact]
    public void A_ranked_tie_costs_like_a_loss_and_the_score_stays_above_zero()
    {
        var ranks = Tables.All.Get<DuelDanCfgs>();
        var info = new Card.RankedGameInfo(new(IsNewSession: true, 0, 0, 5, 2, Score: ranks.LostScore - 1));
        info.OnBattleEnd(BattleResult.Tie);
        info.OnBattleEnd(BattleResult.Win);
        Assert.Equal((2, 1, 7, 3, ranks.WinScore), (info.SessionBattle, info.SessionWin, info.TotalBattle, info.TotalWin, info.Score));
        Assert.Equal((true, false), (info.IsNewSession, info.IsNewSession));
    }

    [Fact]
    public void A_new_day_brings_draws_and_refreshes_without_a_new_login()
    {
        while (Wait(Cards.PickSkin).Result != PickSkinResult.NoTimes) { }
        Assert.True(Me.CheckDeductDiamond(Cfg.RefreshCost));
        Wait(Cards.Store.RefreshGoodsInfosAsync);
        _server.Command($"day {Name}");
        Until(() => Cards.Store.RefreshTimes == Cfg.DailyRefreshes && Wait(Cards.GetDrawSkinLeftTimes) == Cfg.DailyDraws);
        AssertSameAfterLogin();
    }
}
