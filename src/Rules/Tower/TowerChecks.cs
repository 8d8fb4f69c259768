/*
 * Checks the tower's tables against each other and reports what breaks a rule to a TableProblems.
 * Check first goes over the actors, then the buffs, then each tower with its floors and their
 * rooms. The tables refer to actors by bare ids, so much of the work is to look up that an id
 * exists and belongs to the right kind. The methods keep no state and pass the actors and the
 * problem list along.
 */
using static Kelvarin.Rules.BabelBuffCfg;

namespace Kelvarin.Rules;

sealed class TowerChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (actors, towers) = (tables.Get<BabelActorCfgs>(), tables.Get<BabelTowerCfgs>());
        CheckActors(actors, faults);
        foreach (var buff in tables.Get<BabelBuffCfgs>().Table) CheckBuff(buff, actors, faults);
        foreach (var tower in towers.Table)
        {
            // The upper bound Y is exclusive: (3, 6) gives max(3, 5) = 5 floors. With (3, 3) the
            // maximum keeps the result at 3, not 2.
            int most = Math.Max(tower.FloorNumber.X, tower.FloorNumber.Y - 1);
            faults.Require(tower.FloorNumber.X >= 1, tower, "FloorNumber must give at least one floor");
            faults.Require(tower.Floors.Length >= most, tower, $"the tower can have {most} floors: write as many Floors");
            // The count must exceed the highest floor because entry 0 isn't used: 5 floors need
            // entries 0 to 5, which is 6.
            faults.Require(towers.StringCfg.NumberMap.Count > most, towers, $"NumberMap needs a word for each number up to {most}");
            foreach (var floor in tower.Floors) CheckFloor(floor, actors, faults);
        }
    }

    static void CheckActors(BabelActorCfgs actors, TableProblems faults)
    {
        // GroupBy keeps the order of All, so the fault goes to the last actor with the id and
        // names the first. Three actors with one id give one fault.
        foreach (var twins in actors.All.GroupBy(actor => actor.ActorId).Where(group => group.Count() > 1))
            faults.Add(twins.Last(), $"id {twins.Key} belongs to {twins.First().Name} already");
        foreach (var player in actors.Players)
            faults.Require(!player.CanRecycle, player, "the player is born again in the same object, so it can't have CanRecycle");
        foreach (var ammo in actors.Ammos)
            faults.Require(ammo.CanBeDestroy && ammo.CanRecycle, ammo, "ammunition needs CanBeDestroy and CanRecycle");
        foreach (var weapon in actors.Weapons)
        {
            faults.Require(actors.Ammos.Any(ammo => ammo.Id == weapon.AmmoId), weapon, $"there is no ammunition {weapon.AmmoId}");
            // PropId matters here only if the weapon has a prop; otherwise it may hold any number.
            faults.Require(!weapon.HasProp || actors.Props.Any(prop => prop.Id == weapon.PropId),
                weapon, $"there is no prop {weapon.PropId}");
        }
        // The opposite direction of the check above: without such a weapon, WeaponOfProp would
        // throw for this prop.
        foreach (var prop in actors.Props.Where(prop => prop.ProType == BabelPropActorCfg.PropType.Weapon))
            faults.Require(actors.Weapons.Any(weapon => weapon.PropId == prop.Id), prop, $"no weapon has the PropId {prop.Id}");
        foreach (var mode in actors.Monsters.SelectMany(monster => monster.AttackModes).OfType<BabelNpcLongRangeAttackCfg>())
            faults.Require(HasWeapon(actors, mode.WeaponId), mode, $"there is no weapon {mode.WeaponId}");
    }

    static void CheckBuff(BabelBuffCfg buff, BabelActorCfgs actors, TableProblems faults)
    {
        var values = buff.Parameters;
        bool IsWeapon(int id) => HasWeapon(actors, id);
        // Yields whether the values fit, the words for the message and the only trigger time
        // allowed. A list pattern also fixes the length, so AddSpeed accepts [2] but neither [3]
        // nor [1, 2]. The last case serves AmmoAmplify and BlastAmplify, and would also take any
        // type added without a case.
        var (isValid, wanted, time) = buff.Type switch
        {
            BuffType.AddSpeed => (values is [1 or 2], "the added multiple of the speed, 1 or 2", TriggerTimeType.MoveStateChange),
            BuffType.AddAttack => (values is [> 0], "the added damage", TriggerTimeType.None),
            BuffType.AddWeaponLimit => (values is [> 0], "the number of further weapons", TriggerTimeType.None),
            BuffType.DefenseDamage => (values is [> 0, > 0], "the seconds between refills and the hits", TriggerTimeType.BeforeHurt),
            BuffType.AutoAttack =>
                (values is [var id, > 0] && IsWeapon(id), "a weapon's id and the seconds between shots", TriggerTimeType.None),
            _ => (values is [var id, >= 1 and <= 3] && IsWeapon(id), "a weapon's id and the added multiple, 1 to 3",
                TriggerTimeType.BeforeShoot),
        };
        faults.Require(isValid, buff, $"the Parameters of {buff.Type} are {wanted}");
        faults.Require(buff.TriggerTime == time, buff, $"the TriggerTime of {buff.Type} is {time}");
        faults.Require(buff.Type != BuffType.DefenseDamage || buff.BuffPrefab != "", buff, "a shield needs a BuffPrefab");
    }

    static void CheckFloor(FloorCfg floor, BabelActorCfgs actors, TableProblems faults)
    {
        // The player's starting weapon must exist, so 0 can't mean none unless a weapon has that
        // id.
        faults.Require(HasWeapon(actors, floor.SpawnRoom.WeaponId), floor.SpawnRoom, $"there is no weapon {floor.SpawnRoom.WeaponId}");
        faults.Require(floor.SpawnRoom.Health > 0, floor.SpawnRoom, "the player must be born with some Health");
        faults.Require(floor.NormalRooms.Count > 0, floor, "a floor needs NormalRooms");
        CheckRoom(floor.BossRoom, floor.BossRoom.NpcGenerates, actors, faults);
        foreach (var room in floor.NormalRooms) CheckRoom(room, room.NpcGenerates, actors, faults);
    }

    static void CheckRoom(RoomCfg room, NpcGenerateCfg[] spawns, BabelActorCfgs actors, TableProblems faults)
    {
        bool IsMonster(int id) => actors.Monsters.Any(monster => monster.Id == id);
        // An unknown id gives null, which matches none of these types and so is refused like a
        // player, weapon or ammunition.
        bool IsPlaceable(int id) => actors.All.FirstOrDefault(actor => actor.ActorId == id)
            is BabelMonsterActorCfg or BabelTrapActorCfg or BabelObstacleActorCfg
            or BabelPropActorCfg { ProType: not BabelPropActorCfg.PropType.Weapon };

        foreach (var spawn in spawns)
        {
            faults.Require(spawn is { Number: > 0, SpawnPos.Count: > 0, Ids.Length: > 0 }, spawn, "give Ids, a Number and a SpawnPos");
            // All is true for an empty list, so missing Ids are caught only by the requirement
            // above.
            faults.Require(spawn.Ids.All(IsPlaceable), spawn, "a room places only monsters, traps, obstacles, ornaments and supplies");
        }
        // One entry must consist of monsters alone. An entry that mixes a monster with a trap
        // doesn't count, and a room without entries fails, as Any is then false.
        faults.Require(spawns.Any(spawn => spawn.Ids.All(IsMonster)), room, "only its last monster's death opens a room: place one");
    }

    static bool HasWeapon(BabelActorCfgs actors, int id) => actors.Weapons.Any(weapon => weapon.Id == id);
}
