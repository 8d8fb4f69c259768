using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Kelvarin.Desktop.Drive;

namespace Kelvarin.Data.Tests;

public sealed class BackedUpFileTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-backup-").FullName;

    string Database => Path.Combine(_folder, "store.db");

    public static TheoryData<FileDamage> Damages => [.. Enum.GetValues<FileDamage>()];

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>Each session writes its number everywhere.</summary>
    void Play(byte session)
    {
        using var store = new KeyValueStore(_folder, isBackedUp: true);
        var copied = new ManualResetEventSlim();
        store.StartBackups(copied.Set);
        copied.Wait(TestContext.Current.CancellationToken);
        using var transaction = store.Begin();
        for (int i = 0; i < 100; i++) transaction.Put("t", i, [.. Enumerable.Repeat(session, 20_000)]);
        transaction.Commit();
    }

    /// <summary>Returns the session whose numbers are everywhere.</summary>
    int SessionFound()
    {
        using var store = new KeyValueStore(_folder, isBackedUp: true);
        var rows = store.Range("t", 0, 100);
        Assert.Equal(100, rows.Count);
        return Assert.Single(rows.Select(row => row.Value[^1]).Distinct());
    }

    [Theory, MemberData(nameof(Damages))]
    public void A_damaged_store_costs_the_last_session(FileDamage damage)
    {
        for (byte session = 1; session <= 3; session++) Play(session);
        damage.Damage(Database);
        Assert.Equal(2, SessionFound());

        var repair = Assert.Single(Repair.FindNew(_folder));
        Assert.Equal((Database, damage != FileDamage.Missing), (repair.File, File.Exists(repair.SetAside)));
        Assert.InRange(DateTime.UtcNow - repair.Copied!.Value, TimeSpan.Zero, TimeSpan.FromMinutes(1));
        repair.Forget();
        Assert.Empty(Repair.FindNew(_folder));

        // The newest copy may be damaged too. Nothing is ever overwritten.
        damage.Damage(Database);
        damage.Damage(Path.Combine(_folder, "store.backup1.db"));
        Assert.Equal(1, SessionFound());
        if (damage != FileDamage.Missing) Assert.Equal(2, Directory.GetFiles(_folder, "store.broken*.db").Length);

        // The damaged copy must not replace the good one.
        Play(4);
        damage.Damage(Database);
        damage.Damage(Path.Combine(_folder, "store.backup1.db"));
        Assert.Equal(1, SessionFound());
    }

    /// <summary>SQLite can't do without the name of a column, but ignores the case of an entry's type.</summary>
    [Theory]
    [InlineData("value BLOB", "vaxue BLOB", 1)]
    [InlineData("tablerowsrows", "Tablerowsrows", 2)]
    public void A_changed_letter_in_the_schema_locks_nobody_out(string text, string changed, int session)
    {
        Play(1);
        Play(2);
        byte[] content = File.ReadAllBytes(Database);
        Encoding.ASCII.GetBytes(changed, content.AsSpan(content.AsSpan().IndexOf(Encoding.ASCII.GetBytes(text))));
        File.WriteAllBytes(Database, content);
        Assert.Equal(session, SessionFound());
    }

    [Fact]
    public void A_read_that_failed_only_once_costs_nothing()
    {
        string file = Path.Combine(_folder, "note.txt");
        var backedUp = new BackedUpFile(file);
        File.WriteAllText(file, "old");
        backedUp.BackUp(check: _ => { });
        File.WriteAllText(file, "new");
        int reads = 0;
        Assert.Equal("new", backedUp.Open(() =>
            reads++ == 0 ? throw new StoreException("a bad moment", problem: StoreError.Damaged) : File.ReadAllText(file)));
        Assert.Empty(Repair.FindNew(_folder));
    }

    [Fact]
    public void A_repair_without_room_on_the_disk_waits_for_the_next_start()
    {
        Play(1);
        Play(2);
        FileDamage.Half.Damage(Database);
        byte[] damaged = File.ReadAllBytes(Database);
        string obstacle = Directory.CreateDirectory(Database + ".new").FullName;
        Assert.Throws<StoreException>(() => new KeyValueStore(_folder, isBackedUp: true));
        Assert.Equal(damaged, File.ReadAllBytes(Database));
        Assert.Empty(Repair.FindNew(_folder));

        Directory.Delete(obstacle);
        Assert.Equal(1, SessionFound());
        Assert.Equal(damaged, File.ReadAllBytes(Assert.Single(Repair.FindNew(_folder)).SetAside!));
    }

    [Theory, MemberData(nameof(Damages))]
    public void Settings_and_keys_come_back_from_their_copies(FileDamage damage)
    {
        string file = Path.Combine(_folder, "settings.json");
        var type = (JsonTypeInfo<string[]>)new JsonSerializerOptions { TypeInfoResolver = new DefaultJsonTypeInfoResolver() }
            .GetTypeInfo(typeof(string[]));
        var settings = new SettingsFile<string[]>(file, type);
        settings.Save(["good", "still good"]);
        settings.BackUp();
        byte[] secret = ProtectedData.Protect([1, 2, 3], _folder);
        ProtectedData.BackUp(_folder);

        damage.Damage(file);
        damage.Damage(Path.Combine(_folder, "protection.key"));
        Assert.Equal(["good", "still good"], settings.Load(() => []));
        Assert.Equal([1, 2, 3], ProtectedData.Unprotect(secret, _folder));
        Assert.Equal(2, Repair.FindNew(_folder).Count(repair => repair.Copied is not null));
        Assert.Equal(damage != FileDamage.Missing, File.Exists(Path.Combine(_folder, "settings.broken.json")));
    }

    [Fact]
    public void Without_a_copy_a_new_file_takes_the_place()
    {
        File.WriteAllText(Database, new string('x', 5000));
        using (var store = new KeyValueStore(_folder, isBackedUp: true)) Assert.Empty(store.Tables());
        var repair = Assert.Single(Repair.FindNew(_folder));
        Assert.Equal((5000, null), (new FileInfo(repair.SetAside!).Length, repair.Copied));
    }
}
