namespace Script.UI.BabelTowers;

/// <summary>
/// The way to the neighbouring room. The wall behind it is solid; walking against the open door takes the player through.
/// </summary>
[StoredName("TowerDoor")]
public sealed partial class Door : Component, IContactStay
{
    public const string OpenAnimationName = "open";

    public enum DoorPos { Up, Down, Left, Right, None }

    [Stored] public DoorPos Pos;

    /// <summary>Where a player stands who has come in through this door.</summary>
    [Stored] public Vector2 SpawnPos;

    /// <summary>All that is seen of the door. On the floor's outer edge it is hidden, which leaves a plain wall.</summary>
    [Stored] SceneObject _frame;

    Animator _animator = null!;
    RoomInfo _room = null!;
    bool _open, _canOpen;

    /// <summary>A door on the floor's outer edge stays shut.</summary>
    public bool Open
    {
        get => _open;
        set
        {
            _open = value && _canOpen;
            _animator.SetBool(OpenAnimationName, _open);
        }
    }

    /// <summary>The step on the floor's grid, which is also the direction out of the room.</summary>
    public Vector2i Outwards => Pos switch
    {
        DoorPos.Up => new(0, 1),
        DoorPos.Down => new(0, -1),
        DoorPos.Left => new(-1, 0),
        DoorPos.Right => new(1, 0),
        _ => default,
    };

    public void Initialize(RoomInfo room)
    {
        _room = room;
        _animator = Get<Animator>()!;
        Object.Classify(Actor.PropTag);
        _frame.IsActive = _canOpen = CheckCanOpen(room.Position);
        Open = false;
    }

    public bool CheckCanOpen(Vector2i position) => Neighbour(position) is { X: >= 1 and <= Floor.COLUMN, Y: >= 1 and <= Floor.ROW };

    /// <summary>The neighbouring cell, and the door through which the player arrives there.</summary>
    public (Vector2i Position, DoorPos Entry) GetJumpRoomPos() => (Neighbour(_room.Position), Pos switch
    {
        DoorPos.Up => DoorPos.Down,
        DoorPos.Down => DoorPos.Up,
        DoorPos.Left => DoorPos.Right,
        DoorPos.Right => DoorPos.Left,
        _ => throw new InvalidOperationException("不应该发生"),
    });

    /// <summary>Tested in every step, because the door may open while the player already stands in it.</summary>
    public void OnContactStay(Contact contact)
    {
        if (!_open || Player.Living(contact) is not { } player) return;

        // Brushing past the door, or being pushed into it, is no wish to leave.
        if (Vector2.Dot(player.Heading, new Vector2(Outwards.X, Outwards.Y)) < 0.3f) return;
        var (position, entry) = GetJumpRoomPos();
        _room.Floor.Jump(player, position, entry);
    }

    Vector2i Neighbour(Vector2i position) => new(position.X + Outwards.X, position.Y + Outwards.Y);
}
