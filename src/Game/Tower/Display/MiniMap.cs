namespace Script.UI.BabelTowers;

/// <summary>The floor's grid, with marks for home, the cleared rooms and the player. The boss's room shows once it is cleared.</summary>
public sealed partial class MiniMap : Component, IContentValidator
{
    public enum RoomState { Boss, Spawn, Locate, Clear }

    /// <summary>Its children are the cells, in grid order.</summary>
    [Stored] Transform _backgroupd;
    [Stored] Transform _boss, _home, _locate;
    [Stored] List<Transform> _freeClears = [];

    readonly List<Transform> _inUsedClears = [];

    public Transform this[Vector2i position] => _backgroupd.Object.Child(Floor.IndexOf(position)).Transform;

    /// <summary>The mark of a state; for <see cref="RoomState.Clear"/> a further flag each time.</summary>
    public Transform this[RoomState state] => state switch
    {
        RoomState.Boss => _boss,
        RoomState.Spawn => _home,
        RoomState.Locate => _locate,
        _ => GetClearFlag(),
    };

    public void OnEnterFloor(Floor floor)
    {
        Reset();
        foreach (var room in floor.RoomInfos)
        {
            if (room is { Type: RoomType.Spawn, IsAlready: true }) AddState(room.Position, RoomState.Spawn);
            else if (room.IsCleared) AddState(room.Position, room.Type == RoomType.Boss ? RoomState.Boss : RoomState.Clear);
        }
    }

    public void AddState(Vector2i pos, RoomState type)
    {
        var mark = this[type].Object;
        mark.SetParent(this[pos].Object);
        mark.IsActive = true;
        _locate.Object.MoveToFront();
    }

    public void Reset()
    {
        foreach (var mark in _inUsedClears.Concat([_boss, _home, _locate])) mark.Object.IsActive = false;
        _freeClears.AddRange(_inUsedClears);
        _inUsedClears.Clear();
    }

    public Transform GetClearFlag()
    {
        var flag = _freeClears.Count > 0 ? _freeClears[^1] : _inUsedClears[0].Object.Copy(Object).Transform;
        _freeClears.Remove(flag);
        _inUsedClears.Add(flag);
        return flag;
    }

    public IEnumerable<string> Validate()
    {
        if (_freeClears.Count == 0) yield return "needs at least one clear flag";
        if (_backgroupd.Object.ChildCount != Floor.ROW * Floor.COLUMN) yield return "needs one cell for each room of a floor";
    }
}
