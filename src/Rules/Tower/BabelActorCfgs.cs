using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>All actors of the tower. Their ids are unique over all lists.</summary>
public sealed partial class BabelActorCfgs
{
    [Stored, AtLeast(1)] public BabelPlayerActorCfg[] Players = [];
    [Stored] public BabelMonsterActorCfg[] Monsters = [];
    [Stored] public BabelWeaponActorCfg[] Weapons = [];
    [Stored] public BabelAmmunitionActorCfg[] Ammos = [];
    [Stored] public BabelTrapActorCfg[] Traps = [];
    [Stored] public BabelObstacleActorCfg[] Obstacles = [];
    [Stored] public BabelPropActorCfg[] Props = [];

    Dictionary<int, BabelActorCfg>? _actorCfgs;

    public IEnumerable<BabelActorCfg> All => [.. Players, .. Monsters, .. Weapons, .. Ammos, .. Traps, .. Obstacles, .. Props];

    /// <summary>Throws for an unknown id.</summary>
    public BabelActorCfg this[int id] => (_actorCfgs ??= Index())[id];

    /// <summary>The weapon that a prop stands for. Throws for any other prop.</summary>
    public BabelWeaponActorCfg WeaponOfProp(int propId) => Weapons.First(weapon => weapon.PropId == propId);

    Dictionary<int, BabelActorCfg> Index()
    {
        Dictionary<int, BabelActorCfg> index = [];
        foreach (var actor in All) index[actor.ActorId] = actor;
        return index;
    }
}
