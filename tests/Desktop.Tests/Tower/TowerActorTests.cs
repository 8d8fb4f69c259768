using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Script.UI.BabelTowers;
using static Kelvarin.Desktop.Tests.TowerGame;

namespace Kelvarin.Desktop.Tests;

public sealed class TowerActorTests : IClassFixture<TowerGame>
{
    const int Cracker = 402, Torch = 403, Fan = 404, Chime = 411, Mirror = 412, Tea = 421, Spikes = 501, Books = 601;

    static readonly AttackInfo _scratch = new(1, 0, default);
    readonly TowerGame _game;

    public TowerActorTests(TowerGame game) => (_game = game).Open();

    static List<Prop> Props => [.. Here.Object.GetAllInChildren<Prop>().Where(prop => prop.IsAlive)];

    /// <summary>Picks a prop up and walks away from what that drops.</summary>
    void Take(int id)
    {
        _game.PickUp(id);
        foreach (var dropped in Props) dropped.Dispose();
        _game.Run(1);
    }

    float DamageOfOneShot(Monster target)
    {
        float before = target.Health;
        _game.Press(Key.Space);
        _game.Run(0.8);
        return before - target.Health;
    }

    [Theory]
    [InlineData(0, 0, 5), InlineData(Cracker, 0, 20), InlineData(Torch, 0, 14), InlineData(Fan, 0, 25), InlineData(0, 413, 7)]
    public void Every_weapon_hits_a_target_on_either_side_once(int weapon, int ornament, float damage)
    {
        foreach (int id in new[] { weapon, ornament }.Where(id => id != 0)) Take(id);
        var target = PlaceDummy(default);
        foreach (var place in new Vector2[] { new(-1.5f, 1), new(1, -1.5f) })
        {
            (Hero.Position, target.Position) = (default, place);
            _game.Run(0.1);
            Assert.Equal(damage, DamageOfOneShot(target));
        }
    }

    [Fact]
    public void A_cranes_volley_costs_a_player_who_stands_still_one_heart()
    {
        // At the first, they touch.
        foreach (float distance in new[] { 0.74f, 2, 4 })
        {
            var crane = Place<Monster>(102, new(0, distance));
            crane.Get<BehaviourTree>()!.IsEnabled = false;
            crane.FacingTarget = Hero;
            Hero.Position = default;
            float health = Hero.Health;
            crane.DoLongRangeAttack("吐墨", Hero);
            _game.Run(1.2);
            Assert.Equal((distance, health - 1), (distance, Hero.Health));
            crane.BeAttacked(new(9999, 0, default));
        }
    }

    [Fact]
    public void Overlapping_pick_ups_give_the_key_back()
    {
        var (first, second) = (Place<Prop>(Cracker, new(0.2f, 0)), Place<Prop>(Chime, new(-0.2f, 0)));
        _game.Run(0.1);
        _game.Press(Key.Space);
        _game.Press(Key.Space);
        Assert.False(first.IsAlive || second.IsAlive);
        Assert.Null(Hero.Touched.KeyOwner);

        _game.Run(1);
        _game.Press(Key.Space);
        Assert.Single(Tower.InUsedAmmo);
    }

    [Fact]
    public void A_weapon_given_up_keeps_its_ammunition_and_loses_its_beam()
    {
        Take(Torch);
        _game.Press(Key.Space);
        int left = Hero.CurWeapon!.AmmoCount;
        var dropped = Hero.AddWeapon(202, 3)!;
        Assert.Empty(Tower.InUsedAmmo);
        dropped.Use();
        Assert.Equal((203, left, 2), (Hero.CurWeapon.Cfg.Id, Hero.CurWeapon.AmmoCount, Hero.Weapons.Count));
    }

    [Fact]
    public void Every_buff_can_be_found_and_ends_with_its_ornament()
    {
        float speed = Hero.Speed;
        var target = PlaceDummy(new(0, 3));
        int Carried(params int[] weapons)
        {
            foreach (int weapon in weapons) Hero.AddWeapon(weapon, Player.FullAmmo)?.Dispose();
            return Hero.Weapons.Count;
        }

        Take(Chime);
        Assert.Equal(2 * speed, Hero.Speed);
        Take(415);
        _game.Press(Key.Space);
        Assert.Equal((speed, 2f), (Hero.Speed, Tower.InUsedAmmo[0].Transform.LocalScale.X));
        Take(416);
        Assert.Equal(2, Carried(203, 202));
        _game.Run(1);
        _game.Press(Key.Space);
        Assert.Equal(4, ((Explosive)Tower.InUsedAmmo[0]).ExplosionRange);
        Take(414);
        Assert.Equal(3, Carried(203, 204));

        Take(417);
        float health = target.Health;
        _game.Run(2);
        Assert.True(target.Health < health);
        Take(Mirror);
        health = target.Health;
        _game.Run(2);
        Assert.Equal((health, default), (target.Health, Hero.AdditionInfo));
    }

    [Fact]
    public void The_shield_absorbs_a_hit_and_refills_only_while_the_game_runs()
    {
        Take(Mirror);
        float HealthAfterHit()
        {
            Hero.BeAttacked(_scratch);
            return Hero.Health;
        }

        Assert.Equal([8, 7], [HealthAfterHit(), HealthAfterHit()]);
        _game.Press(Key.Escape);
        _game.Run(30, frame: 0.1);
        Assert.Equal(6, HealthAfterHit());
        _game.Press(Key.Escape);
        _game.Run(30, frame: 0.1);
        Assert.Equal(6, HealthAfterHit());
    }

    [Theory]
    [InlineData(10), InlineData(60)]
    public void Spikes_hurt_once_a_thrust(int framesPerSecond)
    {
        Place<Trap>(Spikes, Hero.Position);
        _game.Run(5.5, 1.0 / framesPerSecond);
        Assert.Equal(6, Hero.Health);
    }

    [Fact]
    public void MoveDirection_uses_its_owners_axes()
    {
        var mover = new SceneObject("mover");
        mover.Transform.LocalAngles = new(0, 0, 90);
        var task = new MoveDirection { Speed = 10, Direction = new Vector2(3, 4) };
        mover.Add(new BehaviourTree { ExternalBehavior = new() { Root = new() { Children = [task] } } });
        _game.Frame(0.1);
        Assert.True(Vector3.Distance(new(-0.8f, 0.6f, 0), mover.Transform.Position) < 1e-3f);
    }

    [Fact]
    public void A_tree_learns_where_its_actor_is_heading()
    {
        var way = new SharedVector3 { Name = "way" };
        var source = new BehaviourSource { Root = new() { Children = [new GetMoveDirection { Direction = way }] }, Variables = [way] };
        var tree = (BehaviourTree)Hero.Object.Add(new BehaviourTree { ExternalBehavior = source, RestartWhenComplete = true });
        _game.World.Input.Feed(InputEvent.KeyDown(Key.A));
        _game.Run(0.2);
        Assert.Equal(-Vector3.UnitX, tree.GetVariable<Vector3>("way"));
    }

    [Fact]
    public void A_slot_can_be_used_on_a_target_but_not_on_a_wall()
    {
        var slot = Hero.CurWeapon!.Object.GetInChildren<ShotSlot>()!;
        Assert.False(slot.CheckCanUse(slot.GetDirection()));
        PlaceDummy(new(3, 0));
        _game.Run(0.1);
        Assert.True(slot.CheckCanUse(slot.GetDirection()));
    }

    [Fact]
    public void Walking_into_a_wall_does_not_turn_the_player_round()
    {
        Hero.Position = new(-2, 5);
        _game.World.Input.Feed(InputEvent.KeyDown(Key.A));
        _game.Run(1.5);
        Assert.Equal(Actor.OrientationType.Left, Hero.Orientation);
    }

    [Fact]
    public void Tea_waits_until_it_is_needed()
    {
        var tea = Place<Prop>(Tea, Hero.Position);
        _game.Run(0.5);
        Assert.True(tea.IsAlive);
        Hero.BeAttacked(_scratch);
        tea.Use();
        Assert.Equal((8f, false), (Hero.Health, tea.IsAlive));
    }

    [Fact]
    public void Books_break_by_the_number_of_hits_and_free_the_way()
    {
        var books = Place<Obstacle>(Books, new(2, 0));
        _game.Run(0.1);
        Assert.False(Tower.PathFinder.Grid.IsWalkable(books.Position));
        for (int hit = 0; hit < books.ActorCfg.Health; hit++)
        {
            Assert.True(books.IsAlive);
            _game.Press(Key.Space);
            _game.Run(0.4);
        }
        Assert.True(Tower.PathFinder.Grid.IsWalkable(books.Position));
    }

    [Fact]
    public void Every_monster_warns_before_it_hurts_and_falls_silent_when_dead()
    {
        foreach (var cfg in Tower.ActorCfgs.Monsters)
        {
            (Hero.Position, Hero.Health) = (new(0, -2), Hero.HealthMax);
            var monster = Place<Monster>(cfg.Id, new(0, 2));
            var warnings = monster.Object.Find("_effectAnchor")!.Children;
            double warned = 0;
            for (int frame = 0; Hero.Health == Hero.HealthMax; frame++, _game.Frame())
            {
                Assert.True(frame < 1800, $"{cfg.Name} never hits");
                if (warnings.Any(warning => warning.IsActive)) warned += 1 / 60.0;
            }
            Assert.True(warned > 0.45, $"{cfg.Name} warns for {warned} seconds");

            monster.TriggerDead();
            Tower.DiscardAmmo();
            _game.Run(1);
            Assert.Empty(Tower.InUsedAmmo);
        }
    }

    [Theory]
    [InlineData(InputEvent.Mouse, 0, 3, true), InlineData(1, 0, 3, false), InlineData(InputEvent.Mouse, Fan, 9, false)]
    public void A_mouse_that_steers_fires_at_a_monster_in_reach(int pointer, int weapon, float distance, bool fires)
    {
        if (weapon != 0) Take(weapon);
        Hero.Position = new(-4.5f, 0);
        _game.World.Input.Feed(InputEvent.Press(new(200, 300), pointer));
        _game.Run(0.5);
        Assert.Equal(Hero.CurWeapon!.Cfg.AmmoNumber, Hero.CurWeapon.AmmoCount);

        PlaceDummy(Hero.Position + new Vector2(distance, 0));
        _game.Run(0.5);
        _game.World.Input.Feed(InputEvent.Release(new(200, 300), pointer));
        _game.Frame();
        int left = Hero.CurWeapon.AmmoCount;
        _game.Run(1);
        Assert.Equal((fires, left), (left < Hero.CurWeapon.Cfg.AmmoNumber, Hero.CurWeapon.AmmoCount));
    }

    [Fact]
    public void Minimizing_the_window_pauses_and_keys_do_nothing_meanwhile()
    {
        Take(Fan);
        _game.World.SetPaused(true);
        _game.World.SetPaused(false);
        _game.Run(0.5);
        _game.World.Input.Feed(InputEvent.KeyDown(Key.D));
        _game.Press(Key.Space);
        _game.Press(Key.Q);
        _game.Run(0.5);
        Assert.Equal((Vector2.Zero, 50), (Hero.Position, Hero.CurWeapon!.AmmoCount));

        _game.Press(Key.Enter);
        _game.Run(0.5);
        Assert.True(Hero.Position.X > 1);
    }
}
