/*
 * Fills a street of the diary with twenty visitors, without a server, and measures the frame time
 * and the bytes of frames that bring no message. Walk opens the scene, lets Fill hand the room its
 * replies, and then steps the window, moving one visitor every thirty frames. Measured runs this
 * in a new process and reads the two figures in the order in which Walk reports them.
 */
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg;
using NetMsg.Journal;
using Script.UI.Diary;

namespace Kelvarin.Bench;

/// <summary>The diary's long street, lit and full of other players, in a window.</summary>
static class DiaryRoom
{
    const int Visitors = 20, Frames = 600, FramesPerMessage = 30, Street = 2;

    [Benchmark("diary")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("diary-street");
        var (frame, steadyBytes) = (run[0], run[1]);
        return new(frame <= OfflineWindow.FrameBudget && steadyBytes == 0,
            $"{frame * 1000:0.0} ms in the median frame; {steadyBytes:0} bytes in the median frame without a message",
            null,
            $"60 frames a second with {Visitors} visitors in a window of 540 × 960; nothing allocated in a frame without a message");
    }

    [Run("diary-street")]
    static void Walk()
    {
        using var game = new OfflineWindow();
        Open();
        while (DiaryScene.Instance?.Player is null) game.Step();

        var room = Fill();
        int count = 0;
        void Step()
        {
            if (count++ % FramesPerMessage == 0) Move(room, game.World.Random);
            game.Step();
        }

        // The first round fills the pools and compiles shaders.
        for (int i = 0; i < Frames; i++) Step();
        List<double> quiet = [];
        for (int i = 0; i < Frames; i++)
        {
            // Read before Step, which tests the same value and then raises it. Of 600 frames 20
            // bring a message, so 580 are quiet and the median is at index 290.
            bool hasMessage = count % FramesPerMessage == 0;
            double bytes = Measure.AllocatedBy(Step);
            if (!hasMessage) quiet.Add(bytes);
        }
        quiet.Sort();
        Measure.Report(Measure.Median(Frames, Step), quiet[quiet.Count / 2]);
    }

    public static void Open()
    {
        // Loading comes first, because the mission and the ids of diary and chapter are taken from
        // DiaryPersistent below.
        DiaryPersistent.Load();
        DiaryPersistent.Instance.CompleteMission(3);
        var diary = Helper.getCfg<DiaryCfgs>(null)[DiaryPersistent.DiaryId]!;
        DiaryScene.Open(diary, diary.GetChapter(DiaryPersistent.ChapterId), Street);
    }

    /// <summary>Joins a room as the server would grant it.</summary>
    static RoomManager Fill()
    {
        var scene = DiaryScene.Current;
        var room = scene.CreateRoom(playerId: 1);
        room.EnterArea(Helper.getCfg<DiaryAreaCfgs>(null)[Street]!);
        room.RequireRoom();
        room.Dispatch(ModuleEnum.Journal, 0, new RequireRoomP(1));
        List<SyncData> entries = [];
        // Visitors stand 4,000 apart along the street in five rows: visitor 7 gets 870000 + 28000
        // = 898000 and 2 × 6000 - 12000 = 0.
        for (int i = 0; i < Visitors; i++) entries.Add(new EnterArea(Id(i), Street, 870000 + i * 4000, i % 5 * 6000 - 12000));
        room.Dispatch(ModuleEnum.Journal, 0, new SyncDiaryRoomP(Street, entries));
        return room;
    }

    static void Move(RoomManager room, RandomSource random)
    {
        int visitor = random.Next(Visitors);
        room.Dispatch(ModuleEnum.Journal, 0, new SyncDiaryRoomP(Street,
            [new StopedData(Id(visitor)), new PositionData(Id(visitor), random.Range(870000, 960000), random.Range(-15000, 15000))]));
    }

    /// <summary>
    /// Fill and Move must both use these ids, or a move would name a visitor who never entered.
    /// </summary>
    static long Id(int visitor) => Kelvarin.Game.Player.MiniPlayerId + 1 + visitor;
}
