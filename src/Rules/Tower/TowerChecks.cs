namespace Kelvarin.Rules;

sealed class TowerChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (actors, towers) = (tables.Get<BabelActorCfgs>(), tables.Get<BabelTowerCfgs>());
        foreach (var twins in actors.All.GroupBy(actor => actor.ActorId).Where(group => group.Count() > 1))
            faults.Add(twins.Last(), $"id {twins.Key} belongs to {twins.First().Name} already");
        foreach (var weapon in actors.Weapons)
        {
            faults.Require(actors.Ammos.Any(ammo => ammo.Id == weapon.AmmoId), weapon, $"there is no ammunition {weapon.AmmoId}");
            faults.Require(!weapon.HasProp || actors.Props.Any(prop => prop.Id == weapon.PropId),
                weapon, $"there is no prop {weapon.PropId}");
        }
        foreach (var monster in actors.Monsters)
            foreach (var mode in monster.AttackModes.OfType<BabelNpcLongRangeAttackCfg>())
                faults.Require(actors.Weapons.Any(weapon => weapon.Id == mode.WeaponId), mode, $"there is no weapon {mode.WeaponId}");
        foreach (var tower in towers.Table)
        {
            int most = Math.Max(tower.FloorNumber.X, tower.FloorNumber.Y - 1);
            faults.Require(tower.Floors.Length >= most, tower, $"the tower can have {most} floors: write as many Floors");
            faults.Require(towers.StringCfg.NumberMap.Count > most, towers, $"NumberMap needs a word for each number up to {most}");
            foreach (var floor in tower.Floors)
            {
                faults.Require(actors.Weapons.Any(weapon => weapon.Id == floor.SpawnRoom.WeaponId),
                    floor.SpawnRoom, $"there is no weapon {floor.SpawnRoom.WeaponId}");
                foreach (var spawn in floor.NormalRooms.SelectMany(room => room.NpcGenerates).Concat(floor.BossRoom.NpcGenerates))
                    faults.Require(
                        spawn.Number > 0 && spawn.SpawnPos.Count > 0
                            && spawn.Ids.All(id => actors.Monsters.Any(monster => monster.Id == id)),
                        spawn,
                        "a room needs monsters that exist, and a place for them");
            }
        }
    }
}
