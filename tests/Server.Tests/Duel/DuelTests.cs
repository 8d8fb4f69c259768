using Kelvarin.Rules;
using NetMsg.Card;
using NetMsg.Equip;
using NetMsg.Player;
using NetMsg.Setting;
using Script.AOT.JsonFormatters;
using Script.UI.CardBattle.Agents;

namespace Kelvarin.Tests;

/// <summary>Requests that the game's own screens never send: none may make or lose a coin, a card or stamina.</summary>
public sealed class DuelTests : IDisposable
{
    const string Name = "duelist";
    const int FullStamina = 100, Cost = 10, WinCoins = 30;
    static readonly List<int> Starter = [4, 6, 13, 35, 56, 58, 1, 25, 28, 54];

    readonly TestServer _server = new();
    RawClient _client;

    public DuelTests()
    {
        _client = _server.LogInNewPlayer(Name);
        _client.Request(new UpgradeCardProgressQ(0));
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    int Coins => _client.Request(new GetCardsInfoQ()).Gold;

    LoginInfoP LogInAgain()
    {
        var ticket = (LoginSuccess)_server.SignIn(Name, "geheim");
        var former = _client;
        _client = new RawClient(ticket.Server!);
        _client.LogIn(Name, ticket);
        former.Dispose();
        return _client.Read<LoginInfoP>();
    }

    [Fact]
    public void Only_a_complete_deck_of_own_cards_is_stored()
    {
        foreach (int card in (int[])[5, 9, 16, 19, 21, 53, 65]) _server.Command($"card {Name} {card}");
        List<int>[] refused =
        [
            [.. Starter[..9], 57], // not owned
            [.. Starter[..9], 1], // doubled
            [.. Starter[..9], 65], // the filler
            [.. Starter[..9], 5], // seven vanguards
            [.. Starter[..9], 9999],
            [.. Starter[..9], -1],
            [.. Starter, 5],
            [5, 9, 16, 19, 21, 53, 1, 25, 28, 54], // too costly
            Starter[..9],
            [],
        ];
        foreach (var deck in refused) _client.Request(new SetBrandGroupQ(0, deck));
        _client.Request(new SetBrandGroupQ(3, Starter));
        _client.Request(new SetBrandGroupQ(-1, Starter));
        _client.Request(new SetBrandGroupQ(2, Starter));

        Assert.Equal([Starter, [], Starter, [], []], ((int[])[0, 1, 2, 3, -1]).Select(i => _client.Request(new GetBrandGroupQ(i)).CardIds));
        Assert.DoesNotContain(_client.Request(new GetCardsInfoQ()).Cards, card => card.CfgId == 65);
    }

    [Fact]
    public void The_first_ranked_deck_is_a_normal_one_that_is_cheap_enough()
    {
        foreach (int card in (int[])[5, 9]) _server.Command($"card {Name} {card}");
        _client.Request(new SetBrandGroupQ(0, [5, 9, .. Starter[2..]]));
        Assert.Empty(_client.Request(new GetRankedGroupQ(0)).CardIds);
        _client.Request(new SetBrandGroupQ(1, Starter));
        Assert.Equal(Starter, _client.Request(new GetRankedGroupQ(0)).CardIds);
    }

    /// <summary>Steps: sign up Paid, Free or with an Empty slot; Ai takes over; Cancel; report a Win or a Bogus result.</summary>
    [Theory]
    [InlineData("W", 0, 0)]
    [InlineData("PW", 0, 0)]
    [InlineData("PAW", WinCoins, Cost)]
    [InlineData("PAWW", WinCoins, Cost)]
    [InlineData("PAWAW", WinCoins, Cost)]
    [InlineData("PABW", WinCoins, Cost)]
    [InlineData("FAW", 0, 0)]
    [InlineData("EAW", 0, 0)]
    [InlineData("PCC", 0, 0)]
    [InlineData("PCAW", 0, 0)]
    [InlineData("PACW", WinCoins, Cost)]
    [InlineData("PPAW", WinCoins, Cost)]
    [InlineData("PAFAW", 0, Cost)]
    public void A_paid_sign_up_ends_in_one_reward_or_one_refund(string steps, int coins, int staminaSpent)
    {
        Play(steps);
        Assert.Equal(coins, Coins);
        Assert.Equal(FullStamina - staminaSpent, LogInAgain().Stamina);
    }

    /// <summary>Further steps: a digit claims that much material.</summary>
    [Theory]
    [InlineData("5P5C5", 0)]
    [InlineData("FA5W", 0)]
    [InlineData("PA7W", 0)]
    [InlineData("PA66W6", 6)]
    [InlineData("PA6WPA1L", 7)]
    public void Material_is_claimed_once_for_a_paid_battle_and_within_the_table(string steps, int gained)
    {
        int before = _client.Request(new GetEquipBagQ()).Material;
        Play(steps);
        Assert.Equal(before + gained, _client.Request(new GetEquipBagQ()).Material);
    }

    [Fact]
    public void Each_won_battle_counts_once_for_the_achievement()
    {
        Play("W" + "PAWW" + "PAL" + "PAW");
        var counts = _client.Request(new GetAchievementInfoQ()).Infos;
        Assert.Equal(2, counts.Single(count => count.AchievementId == (int)AchievementType.CardFightWinTimes).Times);
    }

    void Play(string steps)
    {
        foreach (char step in steps)
        {
            _client.Send(step switch
            {
                'P' or 'F' => new SignMatchQ(0, UseStamina: step == 'P'),
                'E' => new SignMatchQ(1, UseStamina: true),
                'A' or 'C' => new CancelMatchSignQ(ByAi: step == 'A'),
                'W' or 'L' => new BattleEndQ(step == 'W' ? BattleResult.Win : BattleResult.Lost),
                'B' => new BattleEndQ((BattleResult)7),
                _ => new ModifyMaterialQ(step - '0'),
            });
        }
    }

    [Fact]
    public void A_lesson_gives_only_one_of_its_own_rewards()
    {
        Assert.Empty(_client.Request(new UpgradeCardProgressQ(0)).CardIds);
        Assert.Empty(_client.Request(new UpgradeCardProgressQ(16)).CardIds);
        foreach (int pick in (int[])[53, 20, 8, 16]) Assert.Equal([pick], _client.Request(new UpgradeCardProgressQ(pick)).CardIds);
        Assert.Empty(_client.Request(new UpgradeCardProgressQ(9)).CardIds);
        Assert.Equal(TutorialProgress.End, _client.Request(new GetTutorialProgressQ()).Progress);
    }

    [Theory]
    [InlineData(0, new[] { false, false, false, false })]
    [InlineData(2, new[] { true, true, false, false })]
    [InlineData(5, new[] { true, true, true, true })]
    public void A_lessons_guide_returns_until_the_lesson_is_won(int won, bool[] done)
    {
        _server.Command($"lessons {Name} {won}");
        foreach (var guide in LessonAgent.Guides.Append(GuideNameEnum.FirstCallIn)) _client.Send(new SetGuideQ((int)guide));
        var guides = LogInAgain().Guides;
        Assert.Equal(done, LessonAgent.Guides.Select(guide => guides[(int)guide]));
        Assert.True(guides[(int)GuideNameEnum.FirstCallIn]);
    }

    [Fact]
    public void Skins_and_pools_must_be_earned()
    {
        Assert.Equal(PickSkinResult.LevelLimit, _client.Request(new PickSkinQ()).Result);
        foreach (int pool in (int[])[2, 0, 99, int.MinValue]) _client.Send(new ChangeSystemLevelQ(pool));
        _client.Send(new SwapSkinQ(6, 80));
        _client.Send(new SwapSkinQ(6, 4));
        _client.Send(new SwapSkinQ(5, 5));

        var skins = _client.Request(new GetSkinInfoQ());
        Assert.Equal((1, 3), (skins.SystemLevel, skins.PickTime));
        Assert.Equal(Starter.Select(id => (id, id)), _client.Request(new GetCardsInfoQ()).Cards.Select(card => (card.CfgId, card.SkinId)));
    }
}
