/*
 * Declares the messages for the diaries, with their chapters, characters and missions, and for the
 * shared diary room. Diary requests carry a DiaryId and most replies repeat it, so an answer can
 * be matched to its diary. For the room, RequireRoomQ comes first, because PushSyncDataQ and
 * SendChatQ need the RoomId that RequireRoomP delivers. Movements are subclasses of SyncData: a
 * client sends one at a time, and SyncDiaryRoomP brings them back as a list for an area. The
 * import is there for Vector2.
 */
using System.Numerics;

namespace NetMsg.Journal;

[Request<GetJournalP>(204)] public partial class GetJournalQ;
[Request(205)] public partial class BuyDiaryQ(int Id);
[Request<GetChapterP>(206)] public partial class GetChapterQ(int DiaryId, int ChapterId);
[Request(207)] public partial class ActiveTransportOpenedQ(int DiaryId, int ChapterId, int PointId);
[Request<GetNpcsP>(208)] public partial class GetNpcsQ(int DiaryId);
[Request<GetMissionP>(209)] public partial class GetMissionQ(int DiaryId);
[Request(210)] public partial class DisappearQ(int DiaryId, List<int> Npcs);
[Request(211)] public partial class ActivesQ(int DiaryId, List<int> Npcs);
[Request(212)] public partial class ActivationMissionQ(int DiaryId, int MissionId);
[Request(213)] public partial class CompleteMissionQ(int DiaryId, int MissionId);
[Request(214)] public partial class UpdateNpcDialogueQ(int DiaryId, int NpcId, string Dialogue, int DialogueId, List<int> Complete);
[Request(215)] public partial class DiaryReadedQ(int DiaryId);
[Request(216)] public partial class DiaryOpenedQ(int DiaryId);
[Request(217)] public partial class ReReadQ(int DiaryId);
/// <summary>Asks for a place in a diary room; <see cref="RequireRoomP"/> names it.</summary>
[Request(218)] public partial class RequireRoomQ;
[Request(219)] public partial class ExitRoomQ;
/// <summary>One of the player's own movements.</summary>
[Request(220)] public partial class PushSyncDataQ(int RoomId, SyncData Data);
[Request(221)] public partial class SendChatQ(int RoomId, string Info);

[Reply(155)] public partial class GetJournalP(List<DiaryInfo> Diaries);
[Reply(156)] public partial class GetChapterP(int DiaryId, List<ChapterInfo> Chapters);
[Reply(157)] public partial class GetNpcsP(int DiaryId, List<NpcInfo> Npcs);
[Reply(158)] public partial class GetMissionP(int DiaryId, int Main, List<MissionInfo> Missions);
[Reply(159)] public partial class RequireRoomP(int RoomId);
/// <summary>What everybody in the room did.</summary>
[Reply(160)] public partial class SyncDiaryRoomP(int AreaId, List<SyncData> Infos);
[Reply(161)] public partial class NoticeChatP(long PlayerId, string Info);

[Record] public partial class DiaryInfo(int Id, bool Opened, bool Readed, bool Rewarded);
[Record] public partial class ChapterInfo(int ChapterId, BitVector32 Opened, List<int> Npcs);
[Record] public partial class NpcInfo(int Id, string Dialogue, int DialogueId, List<int> Complete);
[Record] public partial class MissionInfo(int Id, MissionStatus Status);

/// <summary>
/// ActivationMissionQ and CompleteMissionQ declare no reply, so the status is read from
/// GetMissionP. None is 0 and thus the default of an unset status.
/// </summary>
public enum MissionStatus { None, Running, Done }

/// <summary>What a player did in the diary room; this one says only who.</summary>
[Child(1)]
public partial class SyncData(long PlayerId)
{
    /// <summary>Positions travel as whole numbers of this part of a unit.</summary>
    public const float Precision = 10000;
}

[Child(2)]
public partial class EnterArea(long PlayerId, int AreaId, [Zigzag] int X, [Zigzag] int Y) : SyncData(PlayerId)
{
    /// <summary>
    /// Turns the whole numbers back into units on each read. X and Y become floats before the
    /// division, so fractions survive: X = 15000 and Y = -2500 give (1.5, -0.25). Whoever fills X
    /// and Y must multiply by the same Precision.
    /// </summary>
    public Vector2 Position => new Vector2(X, Y) / Precision;
}

[Child(3)]
public partial class PositionData(long PlayerId, [Zigzag] int X, [Zigzag] int Y) : SyncData(PlayerId)
{
    /// <summary>
    /// Must scale exactly as EnterArea does, or a player would jump between entering and the first
    /// move. A float holds whole numbers exactly only up to 16777216, so beyond about 1677 units
    /// the last digits may be rounded.
    /// </summary>
    public Vector2 Position => new Vector2(X, Y) / Precision;
}

[Child(4)] public partial class StopedData(long PlayerId) : SyncData(PlayerId);
[Child(5)] public partial class ExitData(long PlayerId) : SyncData(PlayerId);
