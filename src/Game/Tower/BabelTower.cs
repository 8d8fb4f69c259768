namespace Script.UI.BabelTowers;

/// <summary>One run through the tower: its floors, its player and the pool of its actors. See docs/tower.md.</summary>
public sealed partial class BabelTower : AssetNodeWidget, IPausable
{
    static readonly WorldLocal<BabelTower?> _instance = new();

    [Stored] public BabelUIController BabelUI;
    [Stored] public VirtualCamera VirtualCamera;
    [Stored] public TowerEffects Effects;
    [Stored] Transform _recycleAnchor, _floorAnchor;

    readonly Dictionary<string, Stack<SceneObject>> _caches = [];
    readonly Dictionary<string, SoundClip> _audioClips = [];
    readonly Dictionary<string, Material> _materials = [];
    Floor?[] _floors = [];
    bool _hasLeft;

    /// <summary>Null outside the tower's scene.</summary>
    public static BabelTower? Instance => _instance.Value.Live();

    /// <summary>The running tower, for code that only exists inside its scene.</summary>
    public static BabelTower Current => _instance.Value ?? throw new InvalidOperationException("The tower is not open");

    /// <summary>Gets true for a win, once a run, and must load the next scene. Without it the tower returns to the phone.</summary>
    public static Action<bool>? OnGameEnd { get => _onGameEnd.Value; set => _onGameEnd.Value = value; }
    static readonly WorldLocal<Action<bool>?> _onGameEnd = new();

    /// <summary>The id of the <see cref="BabelTowerCfg"/> that the next run plays.</summary>
    public static int CurTowerIndex { get => _curTowerIndex.Value; set => _curTowerIndex.Value = value; }
    static readonly WorldLocal<int> _curTowerIndex = new(() => 1);

    public int FloorMax { get; private set; }

    /// <summary>Null until the first frame.</summary>
    public Player Player { get; private set; } = null!;
    public PathGraph PathFinder { get; private set; } = null!;

    /// <summary>The ammunition in flight.</summary>
    public List<Ammunition> InUsedAmmo { get; } = [];

    /// <summary>The last boss has fallen. Nothing hurts the player from then on.</summary>
    public bool IsWon { get; private set; }

    /// <summary>The death banner and the victory screen have their own ways out.</summary>
    public bool IsInPlay => !IsWon && Player is { IsAlive: true };

    public BabelActorCfgs ActorCfgs => Helper.getCfg<BabelActorCfgs>(AssetRoot);
    public BabelTowerCfgs BabelTowerCfgs => Helper.getCfg<BabelTowerCfgs>(AssetRoot);
    public BabelBuffCfgs BabelBuffCfgs => Helper.getCfg<BabelBuffCfgs>(AssetRoot);

    BabelTowerCfg Cfg => BabelTowerCfgs[CurTowerIndex] ?? throw new InvalidOperationException($"There is no tower {CurTowerIndex}");

    /// <summary>Starts a run of that tower.</summary>
    public static void Open(int towerId, Action<bool>? onGameEnd)
    {
        (CurTowerIndex, OnGameEnd) = (towerId, onGameEnd);
        LoadScene.Load(LoadScene.BabelTower);
    }

    /// <summary>Leaves the tower. Only the first call of a run counts.</summary>
    public static void GameEnd(bool isWin)
    {
        if (Instance is not { _hasLeft: false } tower) return;
        tower._hasLeft = true;
        if (OnGameEnd is { } callback) callback(isWin);
        else LoadScene.Load(LoadScene.MainScene);
    }

    public void TriggerGameEnd()
    {
        IsWon = true;
        JoyStick.OnJoyKeyClick = null;
        DiscardAmmo();
        BabelUI.OnGameOverAni();
    }

    /// <summary>Moves the player to the spawn room of a floor; one that the tower doesn't have is ignored.</summary>
    public void Jump(Player player, int floorId)
    {
        if (floorId < 1 || floorId > FloorMax) return;
        player.RoomInfo!.Floor.Object.IsActive = false;
        var floor = _floors[floorId - 1] ?? GenerateFloor(floorId);
        floor.Object.IsActive = true;
        floor.OnPlayerEnter(player);
    }

    public Floor GenerateFloor(int floorId)
    {
        var floor = new SceneObject($"Floor {floorId}", _floorAnchor.Object).Add<Floor>();
        floor.Initialize(floorId, Cfg.Floors[floorId - 1]);
        return _floors[floorId - 1] = floor;
    }

    public Player GeneratePlayer()
    {
        var cfg = ActorCfgs.Players[0];
        Player = GetActorObject(cfg.Prefab).Get<Player>()!;
        Player.Initlialize(cfg);
        VirtualCamera.Follow = Player.Transform;
        return Player;
    }

    public void OnPlayerEnterRoom(Player player, RoomInfo roomInfo, Vector2i astartRange)
    {
        PathFinder.SetDimensions(astartRange.X, astartRange.Y, 1);
        PathFinder.Scan();
        BabelUI.OnEnterRoom(roomInfo);
    }

    /// <summary>No wall or obstacle stands between the two points.</summary>
    public bool IsInSight(Vector2 from, Vector2 to) =>
        !World.Part<Physics2D>().Raycast(from, to - from, Vector2.Distance(from, to), out _, PathFinder.ObstacleMask);

    public void OnPlayerDead()
    {
        if (!IsWon) BabelUI.OnPlayerDeathAni();

        // A blast may end other ammunition too, so the list is read afresh each time.
        while (InUsedAmmo.Count > 0) InUsedAmmo[^1].TriggerDead();
    }

    public void OnPlayerReborn() => BabelUI.OnReconnectAni();

    /// <summary>Recycles the ammunition in flight without setting it off.</summary>
    public void DiscardAmmo()
    {
        while (InUsedAmmo.Count > 0) InUsedAmmo[^1].Discard();
    }

    /// <summary>An inactive object of that template, from the pool or new.</summary>
    public SceneObject GetActorObject(string name) => GetObject(name, "演员预设不存在");

    /// <inheritdoc cref="GetActorObject"/>
    public SceneObject GetRoomObject(string name) => GetObject(name, "房间预设不存在");

    /// <summary>A new, inactive copy of the template.</summary>
    public SceneObject GetPrefab(string name)
    {
        // The anchor is inactive, so nothing wakes before it has been placed.
        var copy = name.LoadGameObject(AssetRoot).Copy(_recycleAnchor.Object);
        copy.IsActive = false;
        return copy;
    }

    /// <summary>Takes an object out of the pool; null if there is none.</summary>
    public SceneObject? GetCache(string name) => _caches.TryGetValue(name, out var stack) && stack.TryPop(out var pooled) ? pooled : null;

    public void RecycleActor(string name, SceneObject actor)
    {
        if (!_caches.TryGetValue(name, out var stack)) _caches[name] = stack = [];
        if (stack.Contains(actor)) throw new InvalidOperationException($"{actor.Name} is in the pool already");
        actor.SetParent(_recycleAnchor.Object);
        stack.Push(actor);
    }

    public SoundClip GetAudioClip(string audioName) =>
        _audioClips.TryGetValue(audioName, out var clip) ? clip : _audioClips[audioName] = audioName.LoadAudioClip(AssetRoot);

    public Material GetMaterial(string matName) =>
        _materials.TryGetValue(matName, out var material) ? material : _materials[matName] = matName.LoadMaterial(AssetRoot);

    protected override void OnWake()
    {
        _instance.Value = this;
        PathFinder = Get<PathGraph>()!;
    }

    protected override void OnFirstFrame()
    {
        AudioManager.PlayNoWait(AudioChannelType.Background, Cfg.BGM, isLoop: true);
        FloorMax = World.Random.Range(Cfg.FloorNumber.X, Cfg.FloorNumber.Y);
        _floors = new Floor?[FloorMax];
        GenerateFloor(1).OnPlayerEnter(GeneratePlayer());
        World.Input.MultiTouch = true;
    }

    protected override void OnDestroy()
    {
        InUsedAmmo.Clear();
        _caches.Clear();
        if (_instance.Value == this) World.Input.MultiTouch = false;
    }

    SceneObject GetObject(string name, string blankNameError) =>
        string.IsNullOrWhiteSpace(name) ? throw new ArgumentException(blankNameError) : GetCache(name) ?? GetPrefab(name);
}
