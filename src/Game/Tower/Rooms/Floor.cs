namespace Script.UI.BabelTowers;

/// <summary>A grid of rooms in random order. A room is built when it is first needed.</summary>
[StoredName("TowerFloor")]
public sealed partial class Floor : Component
{
    public const int ROW = 4, COLUMN = 4;

    readonly Room?[] _rooms = new Room?[ROW * COLUMN];
    int _spawnRoomId;

    /// <summary>In grid order: the lowest row first, each from the left.</summary>
    public List<RoomInfo> RoomInfos { get; } = new(ROW * COLUMN);

    /// <summary>Counts from 1.</summary>
    public int FloorId { get; private set; }
    public FloorCfg Cfg { get; private set; } = null!;
    public bool IsTop => FloorId == BabelTower.Current.FloorMax;

    public Room this[int index] => _rooms[index] ??= GenerateRoom(RoomInfos[index]);
    public Room this[Vector2i position] => this[IndexOf(position)];
    public Room this[int x, int y] => this[new Vector2i(x, y)];

    /// <summary>The grid index of a position, whose column and row count from 1.</summary>
    public static int IndexOf(Vector2i position) => position.X - 1 + (position.Y - 1) * COLUMN;

    public void Initialize(int floorId, FloorCfg cfg)
    {
        (FloorId, Cfg) = (floorId, cfg);
        List<(RoomType Type, RoomCfg Cfg)> rooms = [(RoomType.Spawn, cfg.SpawnRoom), (RoomType.Boss, cfg.BossRoom)];
        while (rooms.Count < ROW * COLUMN) rooms.Add((RoomType.Normal, cfg.NormalRooms.RandomOne()));
        rooms.Shuffle();

        RoomInfos.Clear();
        for (int i = 0; i < rooms.Count; i++) RoomInfos.Add(new(this, rooms[i].Type, rooms[i].Cfg, new(i % COLUMN + 1, i / COLUMN + 1)));
        _spawnRoomId = rooms.FindIndex(room => room.Type == RoomType.Spawn);
    }

    public bool IsRoomAlready(Vector2i position) => _rooms[IndexOf(position)] is not null;

    /// <param name="door">The door through which the player arrives.</param>
    public void Jump(Player player, Room room, Door.DoorPos door)
    {
        BabelTower.Current.DiscardAmmo();
        player.RoomInfo?.Room.Object.IsActive = false;
        room.Object.IsActive = true;
        room.OnPlayerEnter(player, door);
    }

    public void Jump(Player player, Vector2i position, Door.DoorPos door) => Jump(player, this[position], door);

    public void OnPlayerEnter(Player player)
    {
        BabelTower.Current.BabelUI.OnEnterFloor(this);
        Jump(player, this[_spawnRoomId], Door.DoorPos.None);
    }

    /// <summary>Brings the dead player back to life in the spawn room.</summary>
    public void OnPlayerDead(Player player)
    {
        Jump(player, this[_spawnRoomId], Door.DoorPos.None);
        BabelTower.Current.OnPlayerReborn();
    }

    Room GenerateRoom(RoomInfo info)
    {
        var room = BabelTower.Current.GetRoomObject(info.Cfg.Prefab).Get<Room>()!;
        room.Initialize(info);
        room.Object.SetParent(Object);
        return room;
    }
}
