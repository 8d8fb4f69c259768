using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg;
using NetMsg.Journal;
using Script.UI.Diary;

namespace Kelvarin.Desktop.Tests;

public sealed class DiaryRoomTests(DiaryGame game) : IClassFixture<DiaryGame>
{
    const long Visitor = Kelvarin.Game.Player.MiniPlayerId + 5;

    [Fact]
    public void Visitors_reach_every_place_where_a_player_can_stand()
    {
        game.World.Enter();
        var areas = Helper.getCfg<DiaryAreaCfgs>(null).Table;
        var room = Join();
        foreach (var area in areas)
        {
            DiaryGame.Scene.Transport(area.Name, area.ScanCentre.X, 0, pointId: 0);
            Visit(room, area);
        }

        Send(room, areas[^1].Id, new ExitData(Visitor));
        Assert.Empty(room.Agents);
    }

    /// <summary>The figures are pooled, so the one who comes may get the one who goes.</summary>
    [Fact]
    public void Somebody_who_comes_while_another_leaves_stays()
    {
        game.World.Enter();
        var room = Join();
        Send(room, 1, new EnterArea(Visitor, 1, 0, 0));
        game.Run(1);
        Send(room, 1, new ExitData(Visitor));
        game.Run(0.2);
        DiaryGame.Scene.Transport("长街", 100, 0, pointId: 0);
        Send(room, 2, new EnterArea(Visitor + 1, 2, 1000000, 0));
        game.Run(2);
        Assert.True(room.Agents[Visitor + 1].Object.IsActive);
    }

    RoomManager Join()
    {
        game.Open(point: 1);
        var room = DiaryGame.Scene.CreateRoom(playerId: 1);
        room.EnterArea(Helper.getCfg<DiaryAreaCfgs>(null).Table[0]);
        room.RequireRoom();
        room.Dispatch(ModuleEnum.Journal, 0, new RequireRoomP(1));
        return room;
    }

    static void Send(RoomManager room, int areaId, SyncData data) =>
        room.Dispatch(ModuleEnum.Journal, 0, new SyncDiaryRoomP(areaId, [data]));

    void Visit(RoomManager room, DiaryAreaCfg area)
    {
        float center = area.ScanCentre.X, reach = area.ScanRange.X / 2f - 2;
        Send(room, area.Id, new EnterArea(Visitor, area.Id, (int)(center * SyncData.Precision), 0));
        game.Run(1);
        AssertIsAt(new(center, 0));
        foreach (var way in (Vector2[])[new(-reach, -1.6f), new(reach, 1.6f), new(-1, 1.5f), new(3, -1.5f)])
        {
            var to = way with { X = center + way.X };
            Send(room, area.Id, new PositionData(Visitor, (int)(to.X * SyncData.Precision), (int)(to.Y * SyncData.Precision)));
            game.Run(9);
            AssertIsAt(to);
        }

        void AssertIsAt(Vector2 place)
        {
            var position = room.Agents[Visitor].Transform.Position.AsVector2();
            Assert.True(Vector2.Distance(position, place) < 0.7f, $"the visitor is at {position} instead of {place}");
        }
    }
}
