using Kelvarin.Battles;
using Kelvarin.Rules;
using NetMsg.Dragon;
using NetMsg.Hatch;

namespace Kelvarin.Tests;

public class FormulaTests
{
    [Theory]
    [InlineData(0, 10)]
    [InlineData(37, 82)]
    [InlineData(99, 451)]
    [InlineData(100, 460)]
    public void A_happy_dragon_leaves_more_data(int happiness, int data) => Assert.Equal(data, DragonGrowth.GetReleaseReward(happiness));

    [Fact]
    public void A_dragon_grows()
    {
        Assert.Equal((133, 13), (DragonGrowth.GetMaxHealth(1, 100, 100), DragonGrowth.GetAttack(1, 100, 5)));
        Assert.Equal((100, 1), (DragonGrowth.ScaleHealth(50, 100, 200), DragonGrowth.GetHealthAfterFight(133, 0.001f)));
    }

    [Fact]
    public void Food_does_what_it_says()
    {
        var foods = Tables.Load<FoodCfgs>();
        var fruit = Array.Find(
            foods.Table, food => food is { Effect: FoodEffect.HealthPoint } && food.Parameters[1] == (int)DragonAttribute.Storm)!;
        Assert.Equal((121, 230), Feed(fruit, DragonAttribute.Storm));
        Assert.Equal((1, 230), Feed(fruit, DragonAttribute.Ice));
        Assert.Equal((1, 230 + 140 / 2), Feed(new() { Effect = FoodEffect.LevelExp, Parameters = [50] }, DragonAttribute.Ice));
        Assert.Equal((67, 230), Feed(new() { Effect = FoodEffect.HealthPercent, Parameters = [50] }, DragonAttribute.Ice));

        static (int Health, int Experience) Feed(FoodConfig food, DragonAttribute element)
        {
            var dragon = new Dragon { Level = 2, NowHp = 1, HpMax = 133, NowExp = 230 };
            dragon.Eat(food, element, Tables.Load<DragonExpCfgs>());
            return (dragon.NowHp, dragon.NowExp);
        }
    }

    /// <summary>An effect that was added to the list without a rule fails here, and not when the first dragon eats.</summary>
    [Fact]
    public void Every_food_effect_has_a_rule() =>
        Assert.All(Enum.GetValues<FoodEffect>(), effect => new FoodConfig { Effect = effect, Parameters = [1, 0] }.GetGain(0));

    [Fact]
    public void Trips_and_eggs_take_their_time()
    {
        var map = new MapCfg { UnitRange = 100, RoamSpeed = 30, RoamPrice = 7 };
        Assert.Equal((75, 18), (map.GetRoamTime(250), map.GetRoamPrice(250)));
        var hatch = new HatchCfg
        {
            SlotOpenTime = 600,
            GrowIncWhenIsNeed = 10,
            GrowIncWhenNotNeed = 5,
            _smashCountInfo = [new() { GrowpExp = 80, Times = 2 }, new() { GrowpExp = 50, Times = 4 }, new() { Times = 6 }],
        };
        Assert.Equal((11_800, 4, 2), (hatch.GetHatchTime(10_000, 3), hatch.GetSmashCount(65), hatch.GetSmashCount(90)));
        Assert.Equal((10, 5), (hatch.GetGrowth(EggType.Fire, EggType.Fire), hatch.GetGrowth(EggType.Ice, EggType.Fire)));
    }

    [Theory]
    [InlineData(40, 1500, 45, 0)]
    [InlineData(40, 1799, 45, 299)]
    [InlineData(98, 100_000, 100, 0)]
    [InlineData(150, 100_000, 150, 0)]
    public void Stamina_comes_back_up_to_its_limit(int stamina, int seconds, int then, int rest)
    {
        var player = new PlayerCfg { StaminaRecoveryInterval = 300, StaminaRecoveryValue = 1, StaminRecoverMax = 100, StaminaMax = 200 };
        Assert.Equal((then, rest), player.Recover(stamina, seconds));
    }

    /// <summary>Each draw from 0 to below the total comes once, so the counts are the weights.</summary>
    [Fact]
    public void Weights_decide_how_often_something_comes()
    {
        var draws = new MonsterExtraRewards
        {
            _items = [new() { Number = 3, Weight = 3 }, new() { Number = 0 }, new() { Number = 1, Weight = 1 }],
        };
        Assert.Equal([1, 3, 3, 3], Enumerable.Range(0, 4).Select(draw => draws.RandomOne(total => total == 4 ? draw : -1).Number));
    }

    [Fact]
    public void Stars_give_points()
    {
        Assert.Equal([1000, 3000, 6000, 27_000, 31_000], new[] { 1, 2, 3, 10, 11 }.Select(PopStarCfg.GetScoreByLevel));
        var stars = new PopStarCfg
        {
            _leftRwdScore = [2000, 1000],
            ComboEffects = [new() { ComboCount = 2 }, new() { ComboCount = 4 }, new() { ComboCount = 6 }],
        };
        Assert.Equal((null, 4, 1000, 0), (stars.GetComboEffect(1), stars.GetComboEffect(5)!.ComboCount,
            stars.GetRwdScoreByLeftCount(1), stars.GetRwdScoreByLeftCount(2)));
    }

    [Fact]
    public void Tables_are_looked_up_as_they_count()
    {
        var heads = Tables.Load<HeadCfgs>();
        Assert.Equal(0, heads[0].Id);
        Assert.Throws<IndexOutOfRangeException>(() => heads[heads.Length]);
        var store = Tables.Load<AppStoreCfgs>()[1]!;
        Assert.Equal((null, 2, null), (store.GetInstallReq(0), store.GetInstallReq(1)!.Level, store.GetInstallReq(store.TopLevel)));
        var weather = Tables.Load<WeatherCfgs>();
        Assert.Equal([WeatherType.Rain, WeatherType.Sunny, WeatherType.Cloudy, WeatherType.NoData],
            new[] { "雷阵雨转晴", "晴间多云", "阴", "" }.Select(text => weather[text].WeatherType));
        Assert.Null(Tables.Load<NpcCfgs>()[999]);
        var servers = new ServerNameCfgs { _table = [new() { ServerId = 7, Name = "old" }, new() { ServerId = 7, Name = "new" }] };
        servers.Initialize();
        Assert.Equal(("new", ""), (servers.GetServerName(7), servers.GetServerName(1)));
        Assert.Equal((5, "Lv3"), (new LoginCfg().HelloTime, string.Format(new StringCfg().LevelNoDot, 3)));
    }
}
