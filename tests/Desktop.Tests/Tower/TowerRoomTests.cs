using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Script.UI.BabelTowers;
using static Kelvarin.Desktop.Tests.TowerGame;
using RoomInfo = Script.UI.BabelTowers.RoomInfo;
using RoomType = Script.UI.BabelTowers.RoomType;

namespace Kelvarin.Desktop.Tests;

public sealed class TowerRoomTests : IClassFixture<TowerGame>
{
    static readonly AttackInfo _deadly = new(9999, 0, default);
    readonly TowerGame _game;

    public TowerRoomTests(TowerGame game) => (_game = game).Open();

    static Floor Floor => Hero.RoomInfo!.Floor;

    static RoomInfo Enter(RoomType type)
    {
        var info = Floor.RoomInfos.First(room => room.Type == type && (type == RoomType.Boss || room.Position.X < Floor.COLUMN));
        Floor.Jump(Hero, info.Position, Door.DoorPos.Down);
        return info;
    }

    static void KillAll()
    {
        foreach (var monster in Here.Monsters) monster.BeAttacked(_deadly);
    }

    static bool IsShown(string path) => Tower.BabelUI.Object.Find(path)!.IsActiveInTree;

    [Fact]
    public void Every_place_of_every_layout_can_be_reached()
    {
        var floors = Tower.BabelTowerCfgs.Table.SelectMany(tower => tower.Floors).ToList();
        var rooms = floors.SelectMany(floor => floor.NormalRooms.Select(room => (room.Prefab, room.NpcGenerates)))
            .Concat(floors.Select(floor => (floor.BossRoom.Prefab, floor.BossRoom.NpcGenerates)));
        Here.Object.IsActive = false;
        foreach (var (prefab, spawns) in rooms)
        {
            var room = Tower.GetPrefab(prefab);
            room.SetParent(Floor.Object);
            room.IsActive = true;
            Tower.PathFinder.Scan();
            var doors = room.GetAllInChildren<Door>().Select(door => door.SpawnPos).ToList();
            var drops = room.GetAllInChildren<TreasuryBox>().SelectMany(chest => Enumerable.Range(0, 16)
                .Select(i => chest.Transform.Position.AsVector2() + new Vector2(MathF.Cos(i * 0.4f), MathF.Sin(i * 0.4f)) * 1.45f));

            foreach (var place in spawns.SelectMany(spawn => spawn.SpawnPos).Concat(doors).Concat(drops))
                Assert.True(Tower.PathFinder.FindPath(doors[0], place, 0.4f, []) == PathResult.Complete, $"{prefab}: {place} is blocked");
            foreach (var place in spawns.Where(spawn => Tower.ActorCfgs[spawn.Ids[0]] is BabelMonsterActorCfg).SelectMany(s => s.SpawnPos))
                Assert.True(doors.All(door => Vector2.Distance(door, place) > 2.9f), $"{prefab}: the monster at {place} is at a door");
            room.Destroy();
        }
    }

    [Fact]
    public void A_floor_has_one_spawn_and_one_boss_and_no_door_to_the_outside()
    {
        Assert.Equal([1, 1, 14], Floor.RoomInfos.CountBy(room => room.Type).OrderBy(count => count.Key).Select(count => count.Value));
        foreach (var info in Floor.RoomInfos) info.Room.SwitchDoor(true);
        Assert.Equal(2 * 24, Floor.Object.GetAllInChildren<Door>().Count(door => door.Open));

        Tower.Jump(Hero, 0);
        Tower.Jump(Hero, Tower.FloorMax + 1);
        Assert.Equal(1, Floor.FloorId);
    }

    [Fact]
    public void Monsters_that_die_twice_in_one_step_clear_the_room_once()
    {
        var info = Enter(RoomType.Normal);
        KillAll();
        KillAll();
        _game.Run(0.6);
        Assert.True(info.IsCleared);
        Assert.Single(Tower.BabelUI.MiniMap.Object.GetAllInChildren<Image>(onlyActive: true), image => image.Object.Name == "flag");
        Assert.NotNull(Here.Object.GetInChildren<TreasuryBox>(onlyActive: true));

        Tower.Jump(Hero, 2);
        Tower.Jump(Hero, 1);
        Assert.Single(Floor.Object.GetAllInChildren<Room>(onlyActive: true));
        Assert.Single(Tower.BabelUI.MiniMap.Object.GetAllInChildren<Image>(onlyActive: true), image => image.Object.Name == "flag");
    }

    [Fact]
    public void Dying_in_a_doorway_returns_to_the_spawn_room_every_time()
    {
        var info = Enter(RoomType.Normal);
        for (int death = 0; death < 2; death++)
        {
            // The room is cleared behind the banner, and the door opens on the dead player.
            Floor.Jump(Hero, info.Position, Door.DoorPos.Right);
            _game.World.Input.Feed(InputEvent.KeyDown(Key.D));
            Hero.Position = new(5.1f, 0);
            Hero.BeAttacked(_deadly);
            _game.Run(1.2);
            KillAll();
            _game.Run(2);
            Assert.Equal(info, Hero.RoomInfo);
            Assert.True(IsShown("BabelAni/death/choices"));

            _game.World.Input.Feed(InputEvent.KeyUp(Key.D));
            _game.Press(Key.Enter);
            _game.Run(0.1);
            Assert.Equal((RoomType.Spawn, 8f, 1), (Hero.RoomInfo!.Type, Hero.Health, Hero.Weapons.Count));
            Assert.True(IsShown("BabelAni/reconnect"));

            // The banner has closed and doesn't begin again.
            _game.Run(2.65);
            Assert.False(IsShown("BabelAni/death") || IsShown("BabelAni/reconnect") || IsShown("BabelAni/_bannerText"));
        }
    }

    [Fact]
    public void Survivors_wait_where_they_were_placed()
    {
        var info = Enter(RoomType.Normal);
        var places = Here.Monsters.Select(monster => monster.Position).ToList();
        _game.Run(3);
        Hero.BeAttacked(_deadly);
        _game.Run(1.5);
        _game.Press(Key.R);
        Floor.Jump(Hero, info.Position, Door.DoorPos.Down);
        _game.Frame();
        Assert.Equal(places, Here.Monsters.Select(monster => monster.Position));
        Assert.DoesNotContain(Here.Object.GetAllInChildren<Door>(), door => door.Open);
    }

    [Fact]
    public void Held_keys_go_on_across_a_door_and_end_with_the_focus()
    {
        var first = Hero.RoomInfo!;
        _game.World.Input.Feed(InputEvent.KeyDown(first.Position.X == 1 ? Key.D : Key.A));
        _game.World.Input.Feed(InputEvent.KeyDown(Key.Space));
        _game.Run(1.4);
        Assert.NotEqual(first, Hero.RoomInfo);
        Assert.NotEqual(default, Hero.Heading);

        _game.World.Input.Feed(InputEvent.FocusLost);
        _game.Run(0.1);
        int ammo = Hero.CurWeapon!.AmmoCount;
        _game.Run(0.6);
        Assert.InRange(Hero.CurWeapon.Cfg.AmmoNumber - ammo, 4, 7);
        Assert.Equal((default, ammo), (Hero.Heading, Hero.CurWeapon.AmmoCount));
    }

    [Fact]
    public void Falling_together_with_the_last_boss_is_one_win()
    {
        Tower.Jump(Hero, Tower.FloorMax);
        Enter(RoomType.Boss);
        Hero.BeAttacked(_deadly);
        KillAll();
        _game.Run(4);
        Assert.False(IsShown("BabelAni/death"));
        _game.Press(Key.Enter);
        BabelTower.GameEnd(false);
        Assert.Equal([true], _game.Results);
    }

    [Fact]
    public void Stairs_that_appear_under_the_player_wait_a_moment()
    {
        Enter(RoomType.Boss);
        Hero.Position = Here.Object.GetInChildren<Stair>()!.Transform.Position.AsVector2();
        KillAll();
        _game.Run(1);
        Assert.Equal(1, Floor.FloorId);
        _game.Run(1);
        Assert.Equal(2, Floor.FloorId);
    }

    [Fact]
    public void A_volley_does_not_go_on_when_the_player_returns()
    {
        Tower.Jump(Hero, 2);
        var info = Enter(RoomType.Boss);
        Here.Monsters[0].DoLongRangeAttack("余音", Hero);
        Floor.OnPlayerEnter(Hero);
        _game.Frame();
        Floor.Jump(Hero, info.Position, Door.DoorPos.Down);
        _game.Run(0.6);
        Assert.Empty(Tower.InUsedAmmo);
    }

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3)]
    public void No_boss_presses_the_player_into_a_wall(int floor)
    {
        Tower.Jump(Hero, floor);
        Enter(RoomType.Boss);
        Hero.SetCanBeHurt(false);
        foreach (var corner in new Vector2[] { new(-5.1f, -4.1f), new(4.1f, -5.1f), new(5.1f, 4.1f), new(0, 5.1f) })
        {
            Hero.Position = corner;
            for (int frame = 0; frame < 1200; frame++, _game.Frame())
            {
                var position = Hero.Position;
                bool isInside = Math.Max(Math.Abs(position.X), Math.Abs(position.Y)) < 5.5f && Tower.PathFinder.Grid.IsWalkable(position);
                if (!isInside) Assert.Fail($"at {position} in frame {frame} from {corner}");
            }
        }
    }
}
