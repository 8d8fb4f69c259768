using NetMsg.Journal;

namespace Kelvarin.Game;

/// <summary>
/// How far the player has come in the story that is played without an account. Every change is stored at once; there is one story with one
/// chapter.
/// </summary>
public sealed class DiaryPersistent
{
    public const int DiaryId = 1, ChapterId = 1;

    readonly Dictionary<int, NpcData> _npcs = [];
    DiaryData _diary;

    DiaryPersistent(DiaryData diary, Func<DiaryNpcCfg, NpcData> npc)
    {
        _diary = diary;
        Meet(npc);
    }

    /// <summary>Available from the first screen on.</summary>
    public static DiaryPersistent Instance { get => _instance.Value; private set => _instance.Value = value; }
    static readonly WorldLocal<DiaryPersistent> _instance = new();

    /// <summary>Nothing is written before the first change.</summary>
    public static void Load() =>
        Instance = new(Database.GetDiaryData() ?? Begin(), static cfg => Database.GetNpcData(cfg.Id) ?? Fresh(cfg));

    /// <summary>The story begins anew.</summary>
    public void ReStart()
    {
        Database.ClearGameData();
        _diary = Begin();
        Meet(Fresh);
    }

    static DiaryData Begin() => Read<DiaryCfgs, DiaryData>(static cfgs => new(cfgs));

    static NpcData Fresh(DiaryNpcCfg cfg) => new(cfg);

    /// <summary>An update may have removed a character that was there.</summary>
    void Meet(Func<DiaryNpcCfg, NpcData> npc)
    {
        _npcs.Clear();
        Read<DiaryActorCfgs, bool>(cfgs =>
        {
            _diary.ActiveNpcs.RemoveAll(id => cfgs[id] is null);
            foreach (int id in _diary.ActiveNpcs) _npcs[id] = npc(cfgs[id]!);
            return true;
        });
    }

    static TResult Read<TCfg, TResult>(Func<TCfg, TResult> read) where TCfg : class
    {
        var assets = new VirtualAssetRoot();
        try
        {
            return read(Helper.getCfg<TCfg>(assets));
        }
        finally
        {
            AssetManager.Release(assets);
        }
    }

    void Store() => Database.UpdateDiaryData(_diary);

    /// <summary>Whether the story was read to its end.</summary>
    public bool IsCompleted() => _diary.Readed;

    public void DiaryCompleted()
    {
        _diary.Readed = true;
        Store();
    }

    public bool IsTransportOpened(int transportId) => _diary.TransportOpened.GetValueOrDefault(transportId);

    public void ActiveTransport(int transportId)
    {
        if (IsTransportOpened(transportId)) return;
        _diary.TransportOpened[transportId] = true;
        Store();
    }

    /// <summary>The active characters, in order of appearance.</summary>
    public List<int> GetActiveNpcs() => _diary.ActiveNpcs;

    /// <summary>Null for a character that isn't active.</summary>
    public NpcData? GetNpc(int npcId) => _npcs.GetValueOrDefault(npcId);

    /// <summary>Activates characters; the conversation of one that is already active restarts.</summary>
    public void Actives(List<int>? actives, DiaryActorCfgs actorCfgs, DiaryCfg cfg)
    {
        if (actives is not { Count: > 0 }) return;
        foreach (int id in actives)
        {
            if (actorCfgs[id] is not { } actor) continue;
            var npc = _npcs[id] = Fresh(actor);
            // Overwrite the stored conversation, or it would return at the next start.
            if (Database.GetNpcData(id) is not null) Database.UpdateNpcData(npc);
            bool isInChapter = Array.Exists(cfg.GetChapter(ChapterId).Actors, a => a.NpcId == id);
            if (isInChapter && !_diary.ActiveNpcs.Contains(id)) _diary.ActiveNpcs.Add(id);
        }
        Store();
    }

    public void Disappear(List<int>? ids)
    {
        if (ids is not { Count: > 0 }) return;
        foreach (int id in ids)
        {
            _npcs.Remove(id);
            _diary.ActiveNpcs.Remove(id);
        }
        Store();
    }

    /// <summary>Throws when a mission of the main line begins while another one runs.</summary>
    public void ActivationMission(int missionId, DiaryTaskCfg cfg)
    {
        if (_diary.Missions.ContainsKey(missionId)) return;
        if (cfg.Type == DiaryTaskCfg.TaskType.Main)
        {
            if (_diary.MainMission != 0) throw new InvalidOperationException("主线任务冲突");
            _diary.MainMission = missionId;
        }
        _diary.Missions[missionId] = MissionStatus.Running;
        Store();
    }

    public void CompleteMission(int missionId)
    {
        _diary.Missions[missionId] = MissionStatus.Done;
        if (_diary.MainMission == missionId) _diary.MainMission = 0;
        Store();
    }

    public MissionStatus GetTaskStatus(int taskId) => _diary.Missions.GetValueOrDefault(taskId);
}
