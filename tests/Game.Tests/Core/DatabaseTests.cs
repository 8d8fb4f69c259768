/*
 * Checks that the tables of Database give back what was written: chats, settings, single values,
 * caches, logs, parcels and diary data. Database is static, so each test works on a FreshData of
 * its own, disposed after it, and the shared xUnit collection keeps these tests from running
 * beside others that use it. Chats and settings belong to the player in Database.PlayerId, which
 * is 7 at the start. Where FreshData.Restart stands between writing and reading, the values must
 * outlast it.
 */
using System.Text;
using Kelvarin.Data;
using NetMsg.Chat;
using NetMsg.Journal;
using Script.AOT.Jsons;

namespace Kelvarin.Game.Tests;

[Collection(FreshData.Name)]
public sealed partial class DatabaseTests : IDisposable
{
    readonly FreshData _data = new();

    public void Dispose() => _data.Dispose();

    [Fact]
    public void Chats_are_read_in_pages_backward_from_the_newest_line()
    {
        for (int i = 1; i <= 10; i++)
            Database.SaveFriendChatInfos(new FriendChatData(5, new FriendChatInfo { Info = $"line {i}", Time = i }));
        FreshData.Restart();
        // The second argument is the number of newest lines to skip, not an id: skipping 8 of the
        // 10 lines leaves 2 and 1, though 3 were asked for.
        Assert.Equal([10, 9, 8], Database.GetFriendChatInfos(5, 0, 3).Select(l => l.Id));
        Assert.Equal(["line 2", "line 1"], Database.GetFriendChatInfos(5, 8, 3).Select(l => l.Content));
        Assert.Empty(Database.GetFriendChatInfos(6, 0, 3));
        Database.PlayerId = 8;
        Assert.Empty(Database.GetFriendChatInfos(5, 0, 3));
        Database.PlayerId = 7;
        Database.DeleteFriendChatInfos(5);
        var first = new FriendChatData { FriendId = 5 };
        Database.SaveFriendChatInfos(first);
        // Saving writes the id into the object that was passed, and after a friend's lines are
        // deleted it counts from 1 again.
        Assert.Equal(1, first.Id);

        Assert.Equal(0, Database.GetRoomChatInfoLastId(3));
        using (var together = Database.Instance.Begin())
        {
            foreach (int number in (int[])[1, 2, 4, 5])
                Database.SaveRoomChatInfos(together, new RoomChatData(3, new RoomChatInfo { Number = number, Content = "" }));
            together.Commit();
        }
        Assert.Equal(5, Database.GetRoomChatInfoLastId(3));
        // For rooms the second argument is a line number, from which the page goes down, and the
        // third is a span of numbers: 4, 3 and 2. As 3 was never stored, two lines come back, and
        // 1 isn't drawn in to fill the page.
        Assert.Equal([4, 2], Database.GetRoomChatInfos(3, 4, 3).Select(l => l.Number));
    }

    [Fact]
    public void Settings_are_stored_when_changed_and_each_player_has_their_own()
    {
        Assert.Null(Database.GetPersistent());
        var settings = new PlayerPersistent { Theme = 3 };
        // A new object isn't stored until its first Save.
        Assert.Null(Database.GetPersistent());
        settings.Save();
        Assert.Equal(
            (3, 16, true, 7L), Database.GetPersistent() is { } p ? (p.Theme, p.MapZoomLevel, p.RankedFirstIn, p.PlayerId) : default);
        // After that Save, setting a property stores it without another call.
        settings.Theme = 4;
        settings.BaiWalk = true;
        Assert.Equal((4, true), (Database.GetPersistent()!.Theme, Database.GetPersistent()!.BaiWalk));

        Database.PlayerId = 8;
        Assert.Null(Database.GetPersistent());
    }

    [Stored]
    internal partial record Login(string Account, string Digest);

    [Fact]
    public void Single_values_have_defaults_and_the_login_is_never_kept_in_the_clear()
    {
        Assert.Equal(0L, Database.GetGameUtils(GameUtils.Version, 0L));
        Database.UpdateGameUtils(GameUtils.Version, 5L);
        Database.UpdateGameUtils(GameUtils.LastLogin, new Login("player", "digest of a password"));
        FreshData.Restart();
        Assert.Equal(5L, Database.GetGameUtils(GameUtils.Version, 0L));
        Assert.Equal(new Login("player", "digest of a password"), Database.GetGameUtils<Login?>(GameUtils.LastLogin, null));
        // Asking for a stored long as a bool throws and doesn't fall back to the default.
        Assert.Throws<StoredException>(() => Database.GetGameUtils(GameUtils.Version, false));

        byte[] digest = Encoding.UTF8.GetBytes("digest");
        // The pattern also takes in files that the database keeps beside store.db, where a value
        // could turn up as well.
        foreach (string file in Directory.EnumerateFiles(Database.Instance.Folder, "store.db*"))
        {
            // The database still has its files open, so they can only be opened by sharing both
            // reading and writing.
            using var open = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
            using var bytes = new MemoryStream();
            open.CopyTo(bytes);
            Assert.Equal(-1, bytes.ToArray().AsSpan().IndexOf(digest));
        }
        File.Delete(Path.Combine(GameFolder.Root, "protection.key"));
        // Without the key file the stored login can't be read, and that gives the default, not an
        // exception.
        Assert.Null(Database.GetGameUtils<Login?>(GameUtils.LastLogin, null));
        Database.DeleteGameUtils(GameUtils.LastLogin);
        // Looks at the row itself, because GetGameUtils gives null for an unreadable login as well
        // as for a missing one.
        Assert.Null(Database.Instance.Get("GameUtils", GameUtils.LastLogin));
    }

    [Fact]
    public void The_other_tables_give_back_what_was_stored()
    {
        using (var trans = Database.Instance.Begin())
        {
            Database.UpdatePlayerCache(trans, new PlayerCache { PlayerId = 3, Name = "龙", IsDirty = true });
            Database.UpdateRoomCache(trans, new RoomCache { RoomId = 4 });
            trans.Commit();
        }
        // IsDirty went in as true and comes back false. If no row were found, the default pair
        // would fail the comparison.
        Assert.Equal(("龙", false), Database.GetPlayerCache(3) is { } cache ? (cache.Name, cache.IsDirty) : default);
        Assert.Null(Database.GetRoomCache(3));

        Assert.Equal(0, Database.FindMaxUpdateLogId());
        Database.InsertUpdateLog(new AssetUpdateLog(99, new UpdateInfo { Id = 12, Title = "t", Pictures = ["a", "b"] }));
        // Pictures are kept as one text joined by semicolons, and the version comes from the first
        // argument, 99, not from the Id 12.
        Assert.Equal((99, "a;b"), Database.FindUpdateLog(Database.FindMaxUpdateLogId()) is { } log ? (log.Version, log.Pictures) : default);

        var parcel = Database.FindKdiQueryRecord("SF1");
        // A parcel that was never stored gives a new record with the number asked for and no
        // items, not null.
        Assert.Equal(("SF1", new DateTime(1899, 12, 30), 0), (parcel.OrderId, parcel.LastQuery, parcel.Items.Count));
        parcel.Items.Add(new KdiQueryItem(new DeliveryItem { Time = "2026-12-26 05:00:00", Status = "sent" }));
        Database.UpdateKdiQueryRecord(parcel);
        Assert.Equal(5, Database.FindKdiQueryRecord("SF1").Items[0].Time.Hour);
        // The time is parsed in the constructor, so a bad one fails before anything can be stored.
        Assert.Throws<FormatException>(() => new KdiQueryItem(new DeliveryItem { Time = "today" }));

        var diary = new DiaryData(new() { InitActors = [4, 5] }) { Missions = { [2] = MissionStatus.Running } };
        Database.UpdateDiaryData(diary);
        var npc = new NpcData(new() { Id = 4, Dialogue = "tree" }) { DialogueNodeId = 9 };
        npc.BranchCompleted(2);
        // No Database call stores the npc here; SyncDirty does.
        npc.SyncDirty();
        Assert.Equal((true, 2, MissionStatus.Running),
            Database.GetDiaryData() is { } d ? (d.TransportOpened[1], d.ActiveNpcs.Count, d.Missions[2]) : default);
        // The completed branch and the tree come back, but the dialogue node is 0 and not the 9 it
        // was given.
        Assert.Equal(
            (0, true, "tree"), Database.GetNpcData(4) is { } n ? (n.DialogueNodeId, n.CheckBranchCompleted(2), n.DialogueTree) : default);
        // Removes the diary and the npcs together.
        Database.ClearGameData();
        Assert.Null(Database.GetDiaryData());
        Assert.Null(Database.GetNpcData(4));
    }
}
