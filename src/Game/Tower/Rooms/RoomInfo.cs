namespace Script.UI.BabelTowers;

public enum RoomType { Boss, Spawn, Normal }

[Flags]
public enum RoomStateType
{
    None = 2,
    Initialized = 4,

    /// <summary>The player has been here, and the actors are placed.</summary>
    Generated = 8,
    Cleared = 16,
}

/// <summary>One cell of a floor, whether its room has been built or not.</summary>
/// <param name="Position">Column and row, from 1; rows count upwards.</param>
public sealed record RoomInfo(Floor Floor, RoomType Type, RoomCfg Cfg, Vector2i Position)
{
    /// <summary>Builds the room if necessary.</summary>
    public Room Room => Floor[Position];
    public bool IsAlready => Floor.IsRoomAlready(Position);
    public bool IsCleared => IsAlready && Room.State.HasFlag(RoomStateType.Cleared);

    public override string ToString() => $"{Cfg.Prefab} at {Position.X}, {Position.Y} of floor {Floor.FloorId}";
}
