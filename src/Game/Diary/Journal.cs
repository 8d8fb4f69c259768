using System.Collections.Specialized;
using NetMsg.Journal;

namespace Kelvarin.Game;

partial class Player
{
    public Journal Journal { get; } = new();
}

/// <summary>
/// The player's diaries as the server keeps them, for the duel app. The story itself is saved on this machine, in
/// <see cref="DiaryPersistent"/>.
/// </summary>
public sealed class Journal() : ServerModule(ModuleEnum.Journal)
{
    /// <summary>Null until the first list has arrived.</summary>
    Dictionary<int, Diary>? _diaries;

    /// <summary>Null for a diary that the player doesn't have.</summary>
    public async CoroutineTask<Diary?> GetDiary(int diaryId)
    {
        if (_diaries is null) await Gate.SendAsync(new GetJournalQ());
        return _diaries!.GetValueOrDefault(diaryId);
    }

    /// <summary>Call it after <see cref="GetDiary"/>, and after the price has been deducted.</summary>
    public void BuyDiary(int diaryId)
    {
        Gate.Send(new BuyDiaryQ(diaryId));
        _diaries![diaryId] = new(new(diaryId, false, false, false));
    }

    /// <summary>The story has been played to its end. A diary that the player hasn't bought stays as it is.</summary>
    public void FinishDiary(int diaryId)
    {
        Gate.Send(new DiaryReadedQ(diaryId));
        if (_diaries?.GetValueOrDefault(diaryId) is { } diary) (diary.Opened, diary.Readed) = (true, true);
    }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetJournalP list:
                _diaries = list.Diaries.ToDictionary(info => info.Id, info => new Diary(info));
                break;
            case GetChapterP chapters:
                _diaries?.GetValueOrDefault(chapters.DiaryId)?.Receive(chapters);
                break;
            case GetNpcsP npcs:
                _diaries?.GetValueOrDefault(npcs.DiaryId)?.Receive(npcs);
                break;
            case GetMissionP missions:
                _diaries?.GetValueOrDefault(missions.DiaryId)?.Receive(missions);
                break;
        }
    }

    /// <summary>A diary that the player has bought.</summary>
    public sealed class Diary(DiaryInfo info)
    {
        readonly Dictionary<int, Chapter> _chapters = [];
        readonly Dictionary<int, Npc> _npcs = [];
        Missions? _missions;

        public int DiaryId => info.Id;
        public bool Opened { get; set; } = info.Opened;

        /// <summary>It was read to its end.</summary>
        public bool Readed { get; set; } = info.Readed;
        public bool Rewarded { get; set; } = info.Rewarded;

        public IReadOnlyDictionary<int, Npc> Npcs => _npcs;
        public Missions? Missions => _missions;

        /// <summary>Fails for a chapter that the server doesn't know.</summary>
        public async CoroutineTask<Chapter> GetChapter(int chapterId)
        {
            if (!_chapters.ContainsKey(chapterId)) await Gate.SendAsync(new GetChapterQ(DiaryId, chapterId));
            return _chapters.GetValueOrDefault(chapterId)
                ?? throw new InvalidOperationException($"此{DiaryId}日记没有这个章节{chapterId}");
        }

        /// <summary>Begins it anew.</summary>
        public void ReReadDiary()
        {
            Gate.Send(new ReReadQ(DiaryId));
            _chapters.Clear();
            _npcs.Clear();
            _missions = null;
            (Opened, Readed, Rewarded) = (true, false, true);
        }

        internal void Receive(GetChapterP msg)
        {
            _chapters.Clear();
            foreach (var chapter in msg.Chapters) _chapters[chapter.ChapterId] = new(DiaryId, chapter);
        }

        internal void Receive(GetNpcsP msg)
        {
            _npcs.Clear();
            foreach (var npc in msg.Npcs) _npcs[npc.Id] = new(DiaryId, npc);
        }

        internal void Receive(GetMissionP msg) =>
            _missions = new(msg.Main, msg.Missions.ToDictionary(mission => mission.Id, mission => new Mission(mission.Id, mission.Status)));
    }

    /// <summary>A chapter with the places where it can be entered.</summary>
    public sealed class Chapter(int diaryId, ChapterInfo info)
    {
        readonly BitVector32 _opened = info.Opened;

        public int DiaryId => diaryId;
        public int ChapterId => info.ChapterId;

        /// <summary>The characters that are there.</summary>
        public IReadOnlyList<int> Npcs => info.Npcs;

        public bool IsTransportOpened(int point) => (_opened.Data & 1 << point) != 0;
    }

    /// <summary>Where the talk with a character stands.</summary>
    public sealed class Npc(int diaryId, NetMsg.Journal.NpcInfo info)
    {
        public int NpcId => info.Id;
        public int DiaryId => diaryId;
        public string DialogueTree => info.Dialogue;
        public int DialogueNodeId => info.DialogueId;
        public IReadOnlySet<int> Completed { get; } = info.Complete.ToHashSet();
    }

    /// <param name="Main">The running main mission; 0 for none.</param>
    public sealed record Missions(int Main, IReadOnlyDictionary<int, Mission> All);

    public sealed record Mission(int MissionId, MissionStatus Status);
}
