using System.Globalization;
using System.Text.Json;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>
/// The map's page. It draws a generated town, or the pictures of a tile server, and over them the player, the monsters and the trip. The
/// game reaches it only through the messages of <see cref="MapBridge"/>.
/// </summary>
public sealed partial class TownMapPage : WebViewPage
{
    /// <summary>Seconds in which the player's marker reaches a reported position, which is about when the next one comes.</summary>
    const float MinWalk = 0.2f, MaxWalk = 1;

    const float MinSize = 0.6f;

    readonly MapCamera _camera = new();
    FreeUsedList<MonsterMarker> _monsters = null!;

    [Stored] TownLayer _town;
    [Stored] PlaceNames _names;
    [Stored] TileLayer _tiles;
    [Stored] ReachCircle _reach;
    [Stored] TripLine _trip;
    [Stored] RectTransform _player;
    [Stored] SceneObject _markers;

    /// <summary>Where the player and the monsters are in the view, and where they are drawn, so that none covers another.</summary>
    Vector2[] _places = [], _spread = [];

    int _fightRange, _tripTarget;
    LngLat _position;
    WorldPoint _shown, _walkFrom;
    float _walked, _walkTime = MinWalk, _sinceReport;

    /// <summary>Whether the view goes along with the player, until it is dragged away.</summary>
    bool _isFollowing = true;
    bool _isCreated;

    protected override void OnCreate()
    {
        _monsters = this.CreatePool<MonsterMarker>();
        _town.Camera = _names.Camera = _tiles.Camera = _camera;
    }

    protected override void OnLoad(IReadOnlyDictionary<string, string> settings)
    {
        _names.Load(settings);
        Emit("""{"type":"PageLoadDone"}""");
    }

    protected override void OnMessage(string message)
    {
        using var json = JsonDocument.Parse(message);
        string args = json.RootElement.GetProperty("args").GetRawText();
        switch (json.RootElement.GetProperty("type").GetString())
        {
            case "createMap":
                Create(JsonRecords.Read<CreateMap>(args)!);
                break;
            case "modifyPos":
                WalkTo(JsonRecords.Read<LngLat>(args));
                break;
            case "moveView":
                var offset = JsonRecords.Read<LngLat>(args);
                _isFollowing = false;
                _camera.Drag(offset.x, offset.y);
                break;
            case "modifyFocus":
                _isFollowing = JsonRecords.Read<LngLat>(args) is var focus && focus == _position;
                _camera.GlideTo(WorldPoint.Of(focus));
                break;
            case "modifyRoam":
                SetTrip(JsonRecords.Read<ModifyRoam>(args)!.Id);
                break;
            case "setTraveller":
                _trip.SetTraveller(JsonRecords.Read<SetTraveller>(args)!);
                break;
            case "setZoom":
                _camera.ZoomTo(JsonRecords.Read<SetZoom>(args)!.Zoom);
                break;
            case "setMonsters":
                SetMonsters(JsonRecords.Read<SetMonsters>(args)!.Monsters);
                break;
        }
    }

    void Create(CreateMap map)
    {
        _fightRange = map.FightRange;
        _position = map.Pos;
        _shown = _walkFrom = WorldPoint.Of(map.Pos);
        _walked = _walkTime;
        _camera.SetLatitude(map.Pos.y);
        _camera.JumpTo(_shown, map.Zoom);
        _isCreated = true;
        Emit("""{"type":"CreateMapDone"}""");
    }

    void WalkTo(LngLat position)
    {
        if (position == _position) return;
        _position = position;
        _camera.SetLatitude(position.y);
        (_walkFrom, _walked) = (_shown, 0);
        _walkTime = Math.Clamp(_sinceReport, MinWalk, MaxWalk);
        _sinceReport = 0;
        UpdateMonsters();
    }

    void SetTrip(int monsterId)
    {
        _tripTarget = monsterId;
        UpdateMonsters();
    }

    void SetMonsters(Target[] targets)
    {
        _monsters.Recycle();
        _tripTarget = 0;
        if (targets.Length > 0) _reach.SendWave();
        // Those further south stand in front.
        foreach (var target in targets.OrderByDescending(target => target.Pos.y))
        {
            _monsters.Alloc(_markers).Display(target, _monsters.Used.Count);
            if (target.IsSelected) _tripTarget = target.Id;
        }
        (_places, _spread) = (new Vector2[targets.Length + 1], new Vector2[targets.Length + 1]);
        UpdateMonsters();
    }

    void UpdateMonsters()
    {
        foreach (var monster in _monsters.Used) monster.Update(_position, _fightRange, monster.Id == _tripTarget);
    }

    MonsterMarker? Find(int monsterId)
    {
        // An enumerator would be allocated in each frame.
        for (int i = 0; i < _monsters.Used.Count; i++)
            if (_monsters.Used[i].Id == monsterId) return _monsters.Used[i];
        return null;
    }

    protected override void OnClick(Vector2 point)
    {
        var area = Object.Rect!.Rect;
        var at = new Vector2(point.X - 0.5f, 0.5f - point.Y) * area.Size;
        if (_monsters.Used.LastOrDefault(monster => monster.IsHit(at)) is not { } hit) return;
        string distance = hit.Distance.ToString("0.0", CultureInfo.InvariantCulture);
        Emit(hit.IsInReach
            ? $$"""{"type":"OnTargetClick","id":{{hit.Id}}}"""
            : $$"""{"type":"ReqConfirmRoam","id":{{hit.Id}},"distance":{{distance}}}""");
    }

    protected override void OnFrame()
    {
        if (!_isCreated) return;
        float seconds = World.Clock.UnscaledDelta;
        Walk(seconds);
        _camera.Advance(seconds);
        _town.IsEnabled = _names.IsEnabled = !_tiles.CoversView();

        var player = _camera.ToView(_shown);
        _player.AnchoredPosition = _reach.RectTransform.AnchoredPosition = player;
        _reach.Resize((float)(_fightRange * _camera.Metre * _camera.Scale), seconds);
        // Figures shrink with the map, but less.
        float size = Math.Clamp(MathF.Sqrt((float)_camera.Enlargement), MinSize, 1);
        _player.LocalScale = new(size);
        PlaceMonsters(player, size, seconds);

        var target = _tripTarget == 0 ? null : Find(_tripTarget);
        _trip.Object.IsActive = target is not null;
        if (target is not null) _trip.Place(player, target.Tip, size, seconds);
    }

    void PlaceMonsters(Vector2 player, float size, float seconds)
    {
        if (_monsters.Used.Count == 0) return;
        _places[0] = player;
        for (int i = 0; i < _monsters.Used.Count; i++) _places[i + 1] = _camera.ToView(_monsters.Used[i].Point);
        _places.CopyTo(_spread, 0);
        float room = MonsterMarker.Room * size;
        // At the standard zoom the player can walk up to a monster, which mustn't seem to flee.
        float playersShare = Math.Clamp(2 - 2 * (float)_camera.Enlargement, 0, 1);
        MarkerSpread.MoveApart(_spread, room * playersShare, room);
        for (int i = 0; i < _monsters.Used.Count; i++)
            _monsters.Used[i].MoveTo(_places[i + 1], _spread[i + 1] - _places[i + 1], size, seconds);
    }

    void Walk(float seconds)
    {
        _sinceReport += seconds;
        if (_walked >= _walkTime) return;
        _walked = Math.Min(_walked + seconds, _walkTime);
        _shown = _walkFrom.Plus(_walkFrom.To(WorldPoint.Of(_position)), _walked / _walkTime);
        if (_isFollowing) _camera.GlideTo(_shown);
    }
}
