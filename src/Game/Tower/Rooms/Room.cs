namespace Script.UI.BabelTowers;

/// <summary>A room, centred on the origin. Its doors stay shut from the player's first step into it until its last monster dies.</summary>
[StoredName("TowerRoom")]
public sealed partial class Room : Component, IBabelActorGenerator, IContentValidator
{
    /// <summary>Width and depth of the path grid.</summary>
    [Stored] public Vector2i AStartPathRange;
    [Stored] public Transform ActorAnchor;
    [Stored] List<Door> _doors = [];
    [Stored] List<Stair> _stairs = [];
    [Stored] List<TreasuryBox> _treasuryBoxs = [];

    readonly List<Monster> _monsters = [];

    public RoomStateType State { get; private set; } = RoomStateType.None;
    public RoomInfo RoomInfo { get; private set; } = null!;

    /// <summary>In the order of their placement. A monster leaves when its death clip has ended.</summary>
    public IReadOnlyList<Monster> Monsters => _monsters;

    static BabelTower Tower => BabelTower.Current;

    public void Initialize(RoomInfo info)
    {
        (State, RoomInfo) = (RoomStateType.None, info);
        _monsters.Clear();
        foreach (var door in _doors) door.Initialize(info);
        _doors.Sort((a, b) => a.Pos - b.Pos);
        foreach (var stair in _stairs) stair.Initialize(info);
        foreach (var box in _treasuryBoxs) box.Initialize(info);
        State |= RoomStateType.Initialized;
    }

    public void OnPlayerEnter(Player player, Door.DoorPos door)
    {
        Tower.OnPlayerEnterRoom(player, RoomInfo, AStartPathRange);
        player.OnEnterRoom(RoomInfo, door);
        if (!State.HasFlag(RoomStateType.Generated))
        {
            if (RoomInfo.Cfg is BossRoomCfg boss) Initialize(boss.NpcGenerates);
            else if (RoomInfo.Cfg is NormalRoomCfg normal) Initialize(normal.NpcGenerates);
            else State |= RoomStateType.Cleared;
            State |= RoomStateType.Generated;
        }
        SwitchDoor(State.HasFlag(RoomStateType.Cleared));
    }

    public void SwitchDoor(bool open)
    {
        foreach (var door in _doors) door.Open = open;
    }

    /// <summary>For the player this is the return to the spawn room; a monster may have been the last one.</summary>
    public void OnActorDead(Actor? actor)
    {
        if (actor is Monster monster) MonsterDead(monster);
        if (actor is not Player { IsAlive: false } player) return;
        RoomInfo.Floor.OnPlayerDead(player);
        foreach (var survivor in _monsters) survivor.ResetPosition();
    }

    /// <summary>Null without a living monster. Among equally near ones the first placed wins.</summary>
    public Monster? FindNearestMonster(Actor actor, bool notCheckViewField = false)
    {
        Monster? nearest = null;
        float least = float.MaxValue;
        foreach (var monster in _monsters)
        {
            float distance = actor.DistanceTo(monster);
            if (monster.IsAlive && distance < least && (notCheckViewField || monster.IsInViewField)) (nearest, least) = (monster, distance);
        }
        return nearest;
    }

    public Vector2 GetSpawnPosition(Door.DoorPos door) => door == Door.DoorPos.None ? Vector2.Zero : _doors[(int)door].SpawnPos;

    /// <summary>
    /// A new list of the player, if at most that far away, and the monsters that are nearer, as far as the mask has them.
    /// </summary>
    public List<SceneObject> GetActorInRange(Actor actor, float range, int layerMask)
    {
        List<SceneObject> found = [];
        if (layerMask.Contains("Player") && actor.DistanceTo(Tower.Player) <= range) found.Add(Tower.Player.Object);
        if (!layerMask.Contains("Monster")) return found;
        foreach (var monster in _monsters)
            if (monster.IsAlive && actor.DistanceTo(monster) < range) found.Add(monster.Object);
        return found;
    }

    public void GenerateActor(BabelMonsterActorCfg cfg, Vector2 position)
    {
        var monster = cfg.IsBoss ? Place<Boss>(cfg, position) : Place<Monster>(cfg, position);
        monster.Initlialize(RoomInfo, cfg, position);
        monster.Object.IsActive = true;
        _monsters.Add(monster);
    }

    /// <summary>The weapon is inactive and not placed: the caller hands it to a holder.</summary>
    public Weapon GenerateActor(BabelWeaponActorCfg cfg, Vector2 position)
    {
        cfg = (BabelWeaponActorCfg)Tower.ActorCfgs[cfg.Id];
        var weapon = Tower.GetActorObject(cfg.Prefab).Get<Weapon>()!;
        weapon.Initlialize(cfg);
        return weapon;
    }

    public void GenerateActor(BabelTrapActorCfg cfg, Vector2 position)
    {
        var trap = Place<Trap>(cfg, position);
        trap.Object.IsActive = true;
        trap.Initlialize(cfg);
    }

    public void GenerateActor(BabelObstacleActorCfg cfg, Vector2 position)
    {
        var obstacle = Place<Obstacle>(cfg, position);
        obstacle.Object.IsActive = true;
        obstacle.Initlialize(cfg);
    }

    public Prop GenerateActor(BabelPropActorCfg cfg, Vector2 position)
    {
        var prop = Place<Prop>(cfg, position);
        prop.Object.IsActive = true;
        prop.Initlialize(cfg);
        return prop;
    }

    public IEnumerable<string> Validate()
    {
        Door.DoorPos[] sides = [Door.DoorPos.Up, Door.DoorPos.Down, Door.DoorPos.Left, Door.DoorPos.Right];
        if (!_doors.Select(door => door.Pos).Order().SequenceEqual(sides)) yield return "needs exactly one door on each side";
    }

    object IBabelActorGenerator.GenerateActor(BabelWeaponActorCfg weapon, Vector2 position) => GenerateActor(weapon, position);
    object IBabelActorGenerator.GenerateActor(BabelPropActorCfg prop, Vector2 position) => GenerateActor(prop, position);

    void Initialize(NpcGenerateCfg[] cfgs)
    {
        foreach (var cfg in cfgs)
        {
            // Tables are shared, and a seed must give the same room whatever was played before.
            List<Vector2> places = [.. cfg.SpawnPos];
            places.Shuffle();
            foreach (var place in places.Take(cfg.Number))
            {
                var actor = Tower.ActorCfgs[cfg.Ids.RandomOne()];
                if (string.IsNullOrWhiteSpace(actor.Prefab)) throw new InvalidOperationException(actor.Name);
                actor.OnGenerate(this, place);
            }
        }
    }

    T Place<T>(BabelActorCfg cfg, Vector2 position) where T : Actor
    {
        var actor = Tower.GetActorObject(cfg.Prefab).Get<T>()
            ?? throw new InvalidOperationException($"{cfg.Prefab} is no {typeof(T).Name}");
        actor.Object.SetParent(ActorAnchor.Object);
        actor.Position = position;
        actor.RoomInfo = RoomInfo;
        return actor;
    }

    void MonsterDead(Monster monster)
    {
        if (!_monsters.Remove(monster) || _monsters.Count > 0) return;
        State |= RoomStateType.Cleared;
        SwitchDoor(true);
        if (RoomInfo.Type == RoomType.Spawn) return;
        if (RoomInfo is { Type: RoomType.Boss, Floor.IsTop: true })
        {
            Tower.TriggerGameEnd();
            return;
        }

        Tower.BabelUI.OnRoomClear(RoomInfo);
        foreach (var box in _treasuryBoxs) box.Object.IsActive = RoomInfo.Type == RoomType.Normal;
        foreach (var stair in _stairs) stair.Object.IsActive = RoomInfo.Type == RoomType.Boss;
    }
}
