using Script.UI.Diary.Dialogue;

namespace Script.UI.Diary;

/// <summary>
/// The scene in which the story is played: its areas, its characters and the player's figure. What happens in it is saved in
/// <see cref="DiaryPersistent"/>. See docs/diary.md.
/// </summary>
public sealed partial class DiaryScene : AssetNodeWidget
{
    /// <summary>The name by which talks address the player's figure.</summary>
    public const string PlayerName = "Player";

    /// <summary>Where the story goes on.</summary>
    public sealed class OpenChapterInfo(DiaryCfg diaryCfg, ChapterCfg chapter, TransportPoint point, bool showOthers)
    {
        public DiaryCfg DiaryCfg => diaryCfg;
        public ChapterCfg Chapter => chapter;

        /// <summary>The current area, its music and, after a game, the player's position in it. It is a copy of the table's row.</summary>
        public TransportPoint Point { get; } = point.Copy();

        /// <summary>Whether the player joins the other players in the room.</summary>
        public bool ShowOthers { get; set; } = showOthers;
    }

    static readonly WorldLocal<DiaryScene?> _instance = new();

    [Stored] Transform _actorAnchor;
    [Stored] public DiaryUIController DiaryUIController;
    [Stored] public Camera UICamera;
    [Stored] public VirtualCamera VirtualCamera;

    /// <summary>Shown when no chapter was chosen.</summary>
    [Stored] SceneObject _noSignal;

    FreeUsedList<Agent> _agents = null!;

    /// <summary>What this scene was opened with. When it is destroyed, <see cref="OpenInfo"/> may be meant for the next one.</summary>
    OpenChapterInfo _info = null!;
    readonly List<Npc> _npcs = [];
    readonly Dictionary<string, SceneObject> _areas = [];
    readonly List<Collider2D> _touched = [];

    /// <summary>Set before the scene is loaded, and null again once it is left.</summary>
    public static OpenChapterInfo? OpenInfo { get => _openInfo.Value; set => _openInfo.Value = value; }
    static readonly WorldLocal<OpenChapterInfo?> _openInfo = new();

    /// <summary>Null outside the scene.</summary>
    public static DiaryScene? Instance => _instance.Value.Live();

    /// <summary>The scene, for code that only exists inside it.</summary>
    public static DiaryScene Current => Instance ?? throw new InvalidOperationException("the diary isn't open");

    public Player Player { get; private set; } = null!;

    /// <summary>Null without a login.</summary>
    public RoomManager? RoomManager { get; private set; }

    public IReadOnlyList<Npc> Npcs => _npcs;

    public DiaryActorCfgs DiaryNpcCfgs => Helper.getCfg<DiaryActorCfgs>(AssetRoot);
    public DiaryTaskCfgs DiaryTaskCfgs => Helper.getCfg<DiaryTaskCfgs>(AssetRoot);
    public DiaryCfgs DiaryCfs => Helper.getCfg<DiaryCfgs>(AssetRoot);
    DiaryAreaCfgs DiaryAreaCfgs => Helper.getCfg<DiaryAreaCfgs>(AssetRoot);

    static DiaryPersistent Save => DiaryPersistent.Instance;

    /// <summary>Opens a chapter at one of its transport points, which are counted from 1.</summary>
    public static void Open(DiaryCfg diary, ChapterCfg chapter, int transportId)
    {
        OpenInfo = new(diary, chapter, chapter.Transports[transportId - 1], showOthers: false);
        LoadScene.Load(LoadScene.Diary);
    }

    protected override void OnWake()
    {
        _instance.Value = this;
        if (OpenInfo is null)
        {
            _noSignal.IsActive = true;
            return;
        }
        _info = OpenInfo;
        World.Part<Physics2D>().Gravity = default;
        if (Kelvarin.Game.Player.Instance is { IsInitialized: true } player) CreateRoom(player.PlayerId);
        InitializePlayer();
        ChangeScene();
        CheckShowOthers();
        World.Input.MultiTouch = true;
    }

    protected override void OnDestroy()
    {
        if (_instance.Value != this) return;
        RoomManager?.ExitRoom();
        World.Input.MultiTouch = false;
        _npcs.Clear();
        _instance.Value = null;
        if (OpenInfo == _info) OpenInfo = null;
    }

    /// <summary>Lets this player join a room.</summary>
    public RoomManager CreateRoom(long playerId)
    {
        _agents = new(this, CreateAgent);
        return RoomManager = new(playerId, Get<PathGraph>()!, _agents);
    }

    void InitializePlayer()
    {
        Player = DiaryNpcCfgs.Player.Prefab.LoadGameObject(AssetRoot).Copy(_actorAnchor.Object).Get<Player>()!;
        VirtualCamera.Follow = Player.Transform;
    }

    /// <summary>Enters the chapter at the point of <see cref="OpenInfo"/>.</summary>
    public void ChangeScene()
    {
        ClearScene();
        var point = _info.Point;
        Transport(point.Name, point.Position.X, point.Position.Y, 0);
        Disappear(point.Disappears);
        CreateNpc(Save.GetActiveNpcs());
        PlayMusic(point.BGM);
    }

    /// <summary>Changes the music, which also plays when the player comes back from a game.</summary>
    public void PlayMusic(string name)
    {
        _info.Point.BGM = name;
        AudioManager.PlayNoWait(AudioChannelType.Background, name, isLoop: true);
    }

    public void CheckShowOthers()
    {
        if (!_info.ShowOthers || RoomManager is null) return;
        RoomManager.RequireRoom();
        DiaryUIController.OnOpenRoom();
    }

    /// <summary>Shows an area, which is made at the first visit, and puts the player there.</summary>
    /// <param name="pointId">The transport point that can be entered from now on; 0 for none.</param>
    public void Transport(string areaName, float x, float y, int pointId)
    {
        string former = _info.Point.Name;
        var cfg = DiaryAreaCfgs.FindByName(areaName);
        if (!_areas.TryGetValue(areaName, out var area))
        {
            _areas[areaName] = area = cfg.Prefab.LoadGameObject(AssetRoot).Copy();
            area.Transform.Position = cfg.Position;
        }
        area.IsActive = true;
        if (pointId != 0) Save.ActiveTransport(pointId);
        Player.Transport(x, y);
        VirtualCamera.PreviousStateIsValid = false;
        _info.Point.Name = areaName;
        DiaryUIController.ChangeTitle(areaName);
        if (former != areaName && _areas.TryGetValue(former, out var left)) left.IsActive = false;
        RoomManager?.EnterArea(cfg);
    }

    /// <summary>Removes characters from the scene and the save.</summary>
    public void Disappear(List<int>? disappears)
    {
        if (disappears is not { Count: > 0 }) return;
        foreach (int id in disappears) Remove(id);
        Save.Disappear(disappears);
    }

    /// <summary>Adds characters to the save and the scene.</summary>
    public void ActiveNpcs(List<int>? actives)
    {
        if (actives is not { Count: > 0 }) return;
        Save.Actives(actives, DiaryNpcCfgs, _info.DiaryCfg);
        CreateNpc(actives);
    }

    /// <summary>Puts characters at their places; one who stands there already is replaced.</summary>
    public void CreateNpc(IEnumerable<int> npcs)
    {
        foreach (int id in npcs)
        {
            if (Array.Find(_info.Chapter.Actors, actor => actor.NpcId == id) is not { } place)
            {
                Log.Error($"未在配置中发现NPC{id}");
                continue;
            }
            Remove(id);
            var cfg = DiaryNpcCfgs[id]!;
            var npc = cfg.Prefab.LoadGameObject(AssetRoot).Copy(_actorAnchor.Object).Get<Npc>()!;
            npc.Initialize(Save.GetNpc(id)!, cfg, place.SpawnPoint);
            _npcs.Add(npc);
            npc.LoadDone();
        }
    }

    void Remove(int npcId)
    {
        if (_npcs.Find(npc => npc.NpcId == npcId) is not { } present) return;
        _npcs.Remove(present);
        present.Object.Destroy();
    }

    /// <summary>Characters come and go with it, and the next mission starts.</summary>
    public void CompleteMission(int missionId)
    {
        Save.CompleteMission(missionId);
        var mission = GetTaskCfg(missionId) ?? throw new InvalidOperationException($"there is no mission {missionId}");
        Disappear(mission.Disappears);
        ActiveNpcs(mission.Actives);
        if (mission.NextId != 0) Save.ActivationMission(mission.NextId, GetTaskCfg(mission.NextId)!);
        foreach (var npc in _npcs) npc.Get<AreaLights>()?.Refresh();
        bool hasLit = Player.Get<AreaLights>()?.Refresh() ?? false;
        foreach (var area in _areas.Values) hasLit |= area.Get<AreaLights>()?.Refresh() ?? false;
        if (hasLit) AudioManager.PlayNoWait(AudioChannelType.Foreground, "diary_lights");
    }

    public void DiaryEnd()
    {
        Save.DiaryCompleted();
        if (Kelvarin.Game.Player.Instance is { IsInitialized: true } player) player.Journal.FinishDiary(_info.DiaryCfg.Id);
        DiaryUIController.ShowDiaryOver();
    }

    /// <summary>What brings the player back here after a game.</summary>
    public OpenChapterInfo GetBackRececord()
    {
        _info.Point.Position = Player.Position;
        _info.ShowOthers = DiaryUIController.ShowOthers.IsOn;
        return _info;
    }

    /// <summary>The player's figure, the first character of that name, or null.</summary>
    public Actor? GetActor(string npcName) => npcName == PlayerName ? Player : _npcs.Find(npc => npc.Name == npcName);

    /// <summary>Of the characters around the player, only the one approached last can be talked to.</summary>
    public void OnNpcTriggered(Npc npc)
    {
        World.Part<Physics2D>().OverlapCollider(Player.Get<Collider2D>()!, _touched);
        foreach (var collider in _touched)
            if (collider.Get<Npc>() is { } other && other != npc) other.CanTalking(false);
        npc.CanTalking(true);
    }

    public void Say(Npc handler, Actor actor, Say say) => DiaryUIController.ShowActorDialog(handler, actor, say);

    public void StopDialogue() => DiaryUIController.Live()?.CloseDialog();

    /// <summary>Null for an id outside the table.</summary>
    public DiaryTaskCfg? GetTaskCfg(int taskId) => DiaryTaskCfgs[taskId];

    public Sprite GetHeadImage(string spriteName) => spriteName.LoadSprite(AssetRoot);

    Agent CreateAgent() => DiaryNpcCfgs.Agent.LoadGameObject(AssetRoot).Copy().Get<Agent>()!.Initialized(_agents);

    /// <summary>Forgets the characters without removing them.</summary>
    public void ClearScene() => _npcs.Clear();
}
