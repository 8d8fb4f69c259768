/*
 * Follows one PlayerHead through changes in the cached data of a player and a room. The test
 * stores small head tables and sprites, joins the component to its label and frame, and then
 * compares what the row shows after each step. Rename changes the player's cache and runs a frame;
 * Shown reads name, picture and frame at once.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Rules;
using NetMsg.Chat;
using NetMsg.Player;

namespace Kelvarin.Game.Tests;

public sealed class PlayerHeadTests : AssetWorld
{
    const long Friend = Player.MiniPlayerId + 5;
    const int Room = 3;

    [Fact]
    public void A_head_follows_its_player_or_room_and_catches_up_when_it_was_hidden()
    {
        foreach (string sprite in (string[])["cat", "fox", "tea", "gold"]) Store($"spr.{sprite}", Picture());
        // A player's head id is a place in this table, so 0 is cat and 1 is fox, while a room's
        // head is found by the Id of its entry.
        Store("cfg.headcfgs", new HeadCfgs { _table = [new() { HeadIcon = "cat" }, new() { HeadIcon = "fox" }] });
        Store("cfg.headframecfgs", new HeadFrameCfgs { _table = ["gold"] });
        Store("cfg.groupheadcfgs", new GroupHeadCfgs { _table = [new() { Id = 1, HeadIcon = "tea" }] });

        var row = new SceneObject("row");
        var name = new SceneObject("name", row).Add<Label>();
        var picture = new SceneObject("head", row).Add<Image>();
        var frame = new SceneObject("frame", picture.Object).Add<Image>();
        var head = picture.Object.Add<PlayerHead>();
        // The row is built by hand and not read from a prefab, so the links are set by their
        // member names.
        var members = StoredType.Of(head);
        members.Member("_name")!.Set(head, name);
        members.Member("_frame")!.Set(head, frame);

        Rename("阿青", headId: 0);
        head.Display(Friend);
        Assert.Equal(("阿青", "spr.cat", true), Shown());
        Rename("小青", headId: 1);
        Assert.Equal(("小青", "spr.fox", true), Shown());

        // A pooled row is outside the tree, and then shows somebody else or the same player again.
        row.IsActive = false;
        Rename("青青", headId: 0);
        row.IsActive = true;
        // No frame has run since the row became active, so the head catches up on activation
        // itself.
        Assert.Equal(("青青", "spr.cat", true), Shown());

        DynamicCaches.UpdateRoomCache(new(new((int)(RoomDynamicTag.Head | RoomDynamicTag.Name)), [new(Room, [1], ["茶馆"])]));
        head.DisplayRoom(Room);
        // The head shows a room now, so news of the player it showed before must not reach it.
        Rename("阿青", headId: 1);
        Assert.Equal(("茶馆", "spr.tea", false), Shown());

        (string, string, bool) Shown() => (name.Text, picture.Sprite!.Name, frame.Object.IsActive);
    }

    void Rename(string name, int headId)
    {
        // The tag tells which fields follow; numbers and texts travel in lists of their own.
        DynamicCaches.UpdatePlayerCache(new(new((int)(PlayerDynamicTag.Head | PlayerDynamicTag.Name)), [new(Friend, [headId], [name])]));
        Frame();
    }
}
