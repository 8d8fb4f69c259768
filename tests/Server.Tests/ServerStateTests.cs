using System.Text;
using Kelvarin.Data;
using Kelvarin.Server;
using NetMsg.Setting;

namespace Kelvarin.Tests;

/// <summary>What <see cref="PlayerSettings"/> stored when it was called Wardrobe.</summary>
sealed partial class WardrobX
{
    [Stored] public int Head = 7;
    [Stored] public Dictionary<AchievementType, int> Deeds = new() { [AchievementType.FriendNumbers] = 3 };
}

public sealed class ServerStateTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-state-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_renamed_class_reads_its_old_rows_until_they_change()
    {
        // No class can have the former name, which is an alias now, so patch it into the header.
        string row = Encoding.Latin1.GetString(Serializer.Write(new WardrobX()));
        byte[] oldRow = Encoding.Latin1.GetBytes(row.Replace(nameof(WardrobX), "Wardrobe"));
        using var store = new KeyValueStore(_folder);
        using (var transaction = store.Begin())
        {
            transaction.Put("Wardrobe", 1, oldRow);
            transaction.Commit();
        }

        var state = new ServerState(store);
        var settings = state.Get<PlayerSettings>(1);
        Assert.Equal((7, 3), (settings.Head, settings.Achievements.Values.Single()));

        settings.Head = 8;
        state.Accept();
        state.Commit(_ => false);
        Assert.Equal(8, new ServerState(store).Get<PlayerSettings>(1).Head);
    }
}
