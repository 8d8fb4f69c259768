using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg;
using NetMsg.Journal;
using Script.UI.Diary;

namespace Kelvarin.Desktop.Tests;

[Collection("phone")]
public sealed class DiaryRoomTests(DiaryGame game) : IClassFixture<DiaryGame>
{
    const long Visitor = Kelvarin.Game.Player.MiniPlayerId + 5;

    [Fact]
    public void Visitors_reach_every_place_where_a_player_can_stand()
    {
        var areas = Helper.getCfg<DiaryAreaCfgs>(null).Table;
        game.Open(point: 1);
        var room = DiaryGame.Scene.CreateRoom(playerId: 1);
        room.EnterArea(areas[0]);
        room.RequireRoom();
        room.Dispatch(ModuleEnum.Journal, 0, new RequireRoomP(1));
        foreach (var area in areas)
        {
            DiaryGame.Scene.Transport(area.Name, area.ScanCentre.X, 0, pointId: 0);
            Visit(room, area);
        }

        room.Dispatch(ModuleEnum.Journal, 0, new SyncDiaryRoomP(areas[^1].Id, [new ExitData(Visitor)]));
        Assert.Empty(room.Agents);
    }

    void Visit(RoomManager room, DiaryAreaCfg area)
    {
        float center = area.ScanCentre.X, reach = area.ScanRange.X / 2f - 2;
        Send(new EnterArea(Visitor, area.Id, (int)(center * SyncData.Precision), 0));
        game.Run(1);
        AssertIsAt(new(center, 0));
        foreach (var way in (Vector2[])[new(-reach, -1.6f), new(reach, 1.6f), new(-1, 1.5f), new(3, -1.5f)])
        {
            var to = way with { X = center + way.X };
            Send(new PositionData(Visitor, (int)(to.X * SyncData.Precision), (int)(to.Y * SyncData.Precision)));
            game.Run(9);
            AssertIsAt(to);
        }

        void Send(SyncData data) => room.Dispatch(ModuleEnum.Journal, 0, new SyncDiaryRoomP(area.Id, [data]));

        void AssertIsAt(Vector2 place)
        {
            var position = room.Agents[Visitor].Transform.Position.AsVector2();
            Assert.True(Vector2.Distance(position, place) < 0.7f, $"the visitor is at {position} instead of {place}");
        }
    }
}
