using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using Kelvarin.Rules;
using NetMsg.Map;
using static Kelvarin.Desktop.Tests.FightGame;

namespace Kelvarin.Desktop.Tests;

public sealed class FightTests(FightGame game) : IClassFixture<FightGame>
{
    const int Deadly = 1_000_000;

    static PlayerActor Hero => Fight.PlayerFightActor;
    static MonsterActor Monster => Fight.MonsterFightActor;

    static int Results => Loader.Instance!.Canvas.Object.GetAllInChildren<FightResultAnimation>().Count;

    static string ResultText =>
        string.Concat(Loader.Instance!.Canvas.Object.GetInChildren<FightResultAnimation>()!.Object
            .GetAllInChildren<Label>(onlyActive: true).Select(label => label.Text));

    [Fact]
    public void A_kill_during_the_count_down_ends_the_fight_for_good()
    {
        game.Open(1);
        Hero.ModifyAttack(Deadly);
        int gold = Player.Current.Gold, exp = Fighter.NowExp;
        var reward = Fight.Reward;
        Assert.True(game.Play(skill: 1, seed: 1));
        Assert.Equal(FightState.End, Fight.State);
        Assert.Equal((gold + reward.Gold, exp + reward.GetExp(Fighter.Id)), (Player.Current.Gold, Fighter.NowExp));

        // Neither the count-down nor a later death says anything else.
        Monster.ModifyAttack(Deadly);
        game.Run(70, 0.1);
        Assert.Equal((FightState.End, 1, gold + reward.Gold), (Fight.State, Results, Player.Current.Gold));
        Assert.True(Hero.Hp > 0);

        // Nor does the aim go on marking the monster's last place.
        var frame = Loader.Instance!.Canvas.Object.GetInChildren<FightSnipe>()!.FrameImgOne;
        for (int i = 0; i < 60; i++)
        {
            game.Run(1 / 60.0);
            Assert.Equal(0, frame.Color.A);
        }
    }

    [Fact]
    public void A_dragon_that_falls_during_the_count_down_has_lost_and_keeps_one_health()
    {
        // This one shoots most often, and stops at the end.
        game.Open(12);
        int gold = Player.Current.Gold;
        Monster.ModifyAttack(Deadly);
        Monster.TuHuo();
        Monster.TuHuo();
        game.Run(3.5);
        Assert.Equal((0, FightState.End, 1), (Hero.Hp, Fight.State, Results));
        game.Run(70, 0.1);
        Assert.Equal((FightState.End, 1, gold), (Fight.State, Results, Player.Current.Gold));
        Assert.Contains("喂它吃点好的", ResultText);
        Assert.Empty(Monster.Shots);

        game.Leave();
        Assert.Equal(1, Fighter.NowHp);
    }

    [Fact]
    public void The_last_hit_decides_though_the_clock_runs_out_and_keys_are_pressed()
    {
        game.Open(1);
        game.Run(Fight.FightCfg.Countdown + Fight.FightCfg.FightTime - 0.8);
        Hero.ModifyAttack(Deadly);
        Hero.PlayAttackAnimation();
        game.Run(0.3);
        int gold = Player.Current.Gold;
        Hero.Shots[0].Transform.Position = Monster.Transform.Position;
        game.Run(0.1);
        Assert.Equal((FightState.End, gold + Fight.Reward.Gold, 0), (Fight.State, Player.Current.Gold, Results));

        var fight = Loader.Instance;
        Press(Key.Escape);
        Press(Key.Enter);
        game.Run(3);
        Assert.Equal((fight, 1), (Loader.Instance, Results));
        Assert.True(Loader.Instance!.Canvas.Object.GetAllInChildren<Label>().Exists(label => label.Text == Fight.FightCfg.SuccessMessage));
    }

    [Fact]
    public void A_dragon_without_health_still_fights()
    {
        game.Open(1, health: 0);
        Assert.Equal(1, Hero.Hp);
    }

    [Fact]
    public void The_mouse_aims_only_while_a_click_would_fire()
    {
        game.Open(1);
        game.Run(0.5);
        var input = game.World.Input;
        Assert.True(input.IsMouseCaptured);
        // The sensitivity, the stick with its explanation, the question before leaving: each key opens and closes one.
        foreach (var key in new[] { Key.B, Key.V, Key.Escape })
        {
            Press(key);
            Assert.False(input.IsMouseCaptured);
            Press(key == Key.V ? Key.Escape : key);
            Assert.True(input.IsMouseCaptured);
        }
        input.Feed(InputEvent.FocusLost);
        game.Run(0.1);
        Assert.False(input.IsMouseCaptured);
        Press(Key.Enter);
        Assert.True(input.IsMouseCaptured);
        game.Leave();
        Assert.False(input.IsMouseCaptured);
    }

    [Fact]
    public void The_clock_ends_a_fight_that_nobody_wins()
    {
        game.Open(1);
        game.Run(Fight.FightCfg.Countdown + 0.5);
        Assert.Equal(FightState.Running, Fight.State);
        game.Run(Fight.FightCfg.FightTime - 1);
        Assert.Equal(FightState.Running, Fight.State);
        game.Run(1);
        Assert.Equal((FightState.End, 1), (Fight.State, Results));
        Assert.True(Monster.Hp > 0);
        Assert.Contains("时间到了", ResultText);
        Assert.DoesNotContain("下线", ResultText);
    }

    [Fact]
    public void Shots_return_to_their_pools_at_any_frame_rate()
    {
        game.Open(3);
        foreach (double frame in new[] { 1 / 60.0, 0.3 })
        {
            for (int i = 0; i < 4; i++)
            {
                Hero.PlayAttackAnimation();
                Monster.TuHuo();
                game.Run(0.6, frame);
            }
            game.Run(5, frame);
            Assert.Empty(Hero.Shots);
            Assert.True(Monster.Shots.Count <= 1);
        }
    }

    [Fact]
    public void A_shot_meets_a_hostile_one_on_its_way()
    {
        game.Open(1);
        int health = Hero.Hp;
        Monster.TuHuo();
        Hero.PlayAttackAnimation();
        game.Run(0.3);

        // They are led to each other, because their paths only cross in the line of sight.
        Hero.Shots[0].Transform.Position = Monster.Shots[0].Transform.Position;
        game.Run(0.1);
        Assert.Empty(Monster.Shots);
        Assert.Empty(Hero.Shots);
        game.Run(1.5);
        Assert.Equal(health, Hero.Hp);
    }

    [Theory]
    [InlineData(1, 20, 0)]    // alone, it is stronger
    [InlineData(5, 0, 30)]    // stronger once its health is low
    [InlineData(6, 0, 0)]
    public void The_character_helps_in_its_moment(int character, int percentAtOnce, int percentWhenLow)
    {
        game.World.Enter();
        (int former, Fighter.CharacterId) = (Fighter.CharacterId, character);
        game.Open(1);
        int attack = Fighter.Attack;
        Assert.Equal(attack + attack * percentAtOnce / 100, Hero.Attack);

        int formerAttack = Monster.Attack;
        Monster.ModifyAttack(Fighter.HpMax * 3 / 4 * 100 / (100 - Fighter.StormDef) - formerAttack);
        Monster.TuHuo();
        game.Run(1.5);
        Monster.ModifyAttack(-Monster.Attack);
        Assert.True(Hero.HpPercent is > 0 and < 0.3f);
        Assert.Equal(attack + attack * (percentAtOnce + percentWhenLow) / 100, Hero.Attack);

        game.Run(63);
        Assert.Equal(character == 6, Fight.State == FightState.Running);
        Fighter.CharacterId = former;
    }

    [Fact]
    public void A_lost_focus_pauses_the_fight_until_a_key_is_pressed()
    {
        game.Open(1);
        foreach (var key in new[] { Key.Enter, Key.Escape })
        {
            game.World.Input.Feed(InputEvent.FocusLost);
            game.Run(10);
            Assert.Equal((FightState.Wait, 0), (Fight.State, game.World.Clock.Scale));
            Press(key);
            Assert.Equal(1, game.World.Clock.Scale);
        }
        game.Run(4);
        Assert.Equal(FightState.Running, Fight.State);
    }

    [Fact]
    public void The_monster_does_not_shoot_during_an_explanation_or_the_count_down()
    {
        // This one shoots most often.
        game.Open(12);
        Press(Key.V);
        game.Run(10);
        // The player looks away from the explanation, and then prefers the mouse.
        game.World.Input.Feed(InputEvent.FocusLost);
        game.Run(1);
        Press(Key.Escape);
        game.Run(Fight.FightCfg.Countdown - 0.5);
        Assert.Equal((FightState.Wait, Hero.HpMax, 0), (Fight.State, Hero.Hp, Monster.Shots.Count));
        game.Run(4);
        Assert.True(Hero.Hp < Hero.HpMax || Monster.Shots.Count > 0);
    }

    [Fact]
    public void The_numbers_of_quick_hits_stand_side_by_side()
    {
        game.Open(1);
        foreach (int damage in new[] { 120, 22, 7 })
        {
            Fight.ShowDamage(Monster.Transform.Position, damage);
            game.Run(0.1);
        }
        var labels = Loader.Instance!.Canvas.Object.GetInChildren<DamageNumbers>()!.Object.GetAllInChildren<Label>();
        var spans = labels.Where(label => label.Object.IsActive).Select(SpanOf).Order().ToList();
        Assert.Equal(3, spans.Count);
        Assert.All(spans.Zip(spans.Skip(1)), pair => Assert.True(pair.First.To <= pair.Second.From));

        static (float From, float To) SpanOf(Label label)
        {
            float middle = label.Transform.Position.X, half = label.Layout.PreferredWidth / 2;
            return (middle - half, middle + half);
        }
    }

    void Press(Key key)
    {
        game.World.Input.Feed(InputEvent.KeyDown(key));
        game.World.Input.Feed(InputEvent.KeyUp(key));
        game.Run(0.1);
    }
}
