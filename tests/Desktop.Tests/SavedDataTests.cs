using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>
/// Players keep their data when they get a new version. "Saves" has what earlier versions stored: a zip of the data folder without its
/// assets, and a text file with the beginnings of the lines that <see cref="PlayerSnapshot"/> must read from it.
/// </summary>
public sealed class SavedDataTests
{
    static readonly string _saves = Path.Combine(AppContext.BaseDirectory, "Saves");

    /// <summary>Stored members that were given up on purpose, as "Type.Member".</summary>
    static readonly string[] _abandoned = ["InboxLine.DeliveryNumber", "PlayerMap.GuideWins"];

    public static TheoryData<string> Saves =>
        [.. Directory.GetFiles(_saves, "*.zip").Select(file => Path.GetFileNameWithoutExtension(file))];

    [Theory, MemberData(nameof(Saves))]
    public void An_earlier_players_progress_is_all_there(string save)
    {
        using var phone = new Phone(save: Path.Combine(_saves, $"{save}.zip"));
        string[] lines = phone.Wait(PlayerSnapshot.Read);
        foreach (string expected in File.ReadLines(Path.Combine(_saves, $"{save}.txt")))
        {
            bool isThere = lines.Any(line => line.StartsWith(expected, StringComparison.Ordinal));
            Assert.True(isThere, $"{expected}\n\n{string.Join('\n', lines)}");
        }
    }

    /// <summary>A member that was renamed without an alias would silently start at its default.</summary>
    [Theory, MemberData(nameof(Saves))]
    public void Everything_that_was_stored_is_still_read(string save)
    {
        string folder = Directory.CreateTempSubdirectory("kelvarin-save-").FullName;
        ZipFile.ExtractToDirectory(Path.Combine(_saves, $"{save}.zip"), folder);
        var lost = new SortedSet<string>(StringComparer.Ordinal);
        foreach (string half in Directory.GetDirectories(folder))
        {
            using var store = new KeyValueStore(half);
            foreach (string table in store.Tables())
            {
                // The remembered login is encrypted.
                foreach (var key in store.Keys(table).Where(key => key != GameUtils.LastLogin))
                    lost.UnionWith(Serializer.FindLost(store.Get(table, key)));
            }
        }
        Directory.Delete(folder, recursive: true);
        Assert.Empty(lost.Except(_abandoned));
    }
}
