using System.Numerics;
using Kelvarin.Engine;
using Script.UI.BabelTowers;
using static Kelvarin.Rules.BabelPropActorCfg;

namespace Kelvarin.Desktop.Drive;

/// <summary>What the <see cref="TowerRobot"/> does between fights: the chest, things worth picking up, then the stairs or a door.</summary>
sealed class RobotErrands(Random random)
{
    const int SlingshotId = 201, PouchId = 422;

    /// <summary>Things that it has tried, so that it doesn't swap two of them for ever.</summary>
    readonly HashSet<(RoomInfo Room, PropType Type)> _tried = [];
    (RoomInfo? Room, Door Door) _exit;

    public bool KnowsTheWay { get; set; }

    static Player Player => BabelTower.Current.Player;
    static RoomInfo Here => Player.RoomInfo!;

    /// <summary>It prefers anything with ammunition to the slingshot.</summary>
    public static int WorthOf(Weapon weapon) => weapon.AmmoCount <= 0 ? 0 : weapon.Cfg.Id == SlingshotId ? 1 : 2;

    /// <summary>Where a supply lies that is worth fetching in mid-fight.</summary>
    public Vector2? UrgentSupply()
    {
        bool isEmpty = Player.Weapons.All(weapon => weapon.AmmoCount <= 0);
        return Props().FirstOrDefault(prop =>
            prop.Cfg.ProType == PropType.Supply && (prop.Cfg.Id == PouchId ? isEmpty : Player.Health <= 3))
            ?.Position;
    }

    /// <summary>Where to walk, and whether to press the action key now.</summary>
    public (Vector2 Goal, bool UsesKey) Next()
    {
        var room = Here.Room.Object;
        if (room.GetInChildren<TreasuryBox>(onlyActive: true) is { IsOpened: false } chest)
            return (chest.Transform.Position.AsVector2(), Player.Touched.KeyOwner == chest);
        if (Props().FirstOrDefault(IsWanted) is { } prop)
        {
            bool isTouched = Player.Touched.KeyOwner == prop;
            if (isTouched) _tried.Add((Here, prop.Cfg.ProType));
            return (prop.Position, isTouched);
        }
        if (room.GetInChildren<Stair>(onlyActive: true) is { } stair) return (stair.Transform.Position.AsVector2(), false);

        if (_exit.Room != Here) _exit = (Here, room.GetAllInChildren<Door>().Where(door => door.Open).MinBy(CostOf)!);
        var outwards = new Vector2(_exit.Door.Outwards.X, _exit.Door.Outwards.Y);
        return (_exit.Door.SpawnPos + outwards * 1.3f, false);
    }

    static IEnumerable<Prop> Props() => Here.Room.ActorAnchor.Object.GetAllInChildren<Prop>().Where(prop => prop.IsAlive);

    bool IsWanted(Prop prop) => !_tried.Contains((Here, prop.Cfg.ProType)) && prop.Cfg.ProType switch
    {
        PropType.Weapon => Player.Weapons.Count < 2 || Player.CurWeapon!.Cfg.Id != SlingshotId,
        PropType.Ornament => Player.Ornaments == 0,

        // A supply is used when a touch begins, so one that is touched already was refused.
        _ when Player.DistanceTo(prop) < 0.5f => false,
        _ when prop.Cfg.Id == PouchId => Player.Weapons.Any(weapon => weapon.AmmoCount < weapon.Cfg.AmmoNumber),
        _ => Player.Health < Player.HealthMax,
    };

    /// <summary>The steps from behind that door to the nearest room that is still to be cleared.</summary>
    double CostOf(Door door)
    {
        var from = door.GetJumpRoomPos().Position;
        var goals = Here.Floor.RoomInfos.Where(room => KnowsTheWay || !room.IsCleared);
        if (KnowsTheWay || Here.Floor.RoomInfos.Any(room => room is { Type: RoomType.Boss, IsAlready: true }))
            goals = Here.Floor.RoomInfos.Where(room => room.Type == RoomType.Boss);
        return goals.Min(room => Math.Abs(room.Position.X - from.X) + Math.Abs(room.Position.Y - from.Y)) + random.NextDouble() / 2;
    }
}
