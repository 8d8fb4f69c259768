using System.Diagnostics;
using Kelvarin.Tests;

namespace Kelvarin.Data.Tests;

public sealed class StoreTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("store").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    static void Put(KeyValueStore store, string table, params ReadOnlySpan<StoreKey> keys)
    {
        using var transaction = store.Begin();
        foreach (var key in keys) transaction.Put(table, key, [(byte)key.ToString().Length]);
        transaction.Commit();
    }

    [Fact]
    public void Rows_are_found_by_typed_keys_in_their_order()
    {
        using (var store = new KeyValueStore(_folder))
        {
            Put(store, "a", 10, 9, -1, "10", "b", 100);
            Put(store, "b'; DROP TABLE rows", 5);
            Assert.Equal([-1, 9, 10, 100, "10", "b"], store.Keys("a"));
            Assert.Equal([9, 10], store.Range("a", 9, 100).Select(r => r.Key));
            Assert.Equal(["10", 100, 10], store.Newest("a", 1, 3).Select(r => r.Key));
            Assert.Equal((null, 5), (store.LargestKey("none"), store.LargestKey("b'; DROP TABLE rows")));
            using var transaction = store.Begin();
            transaction.Drop("a");
            Assert.Null(transaction.Get("a", 9));
            transaction.Commit();
        }
        using var again = new KeyValueStore(_folder);
        Assert.Empty(again.Keys("a"));
        Assert.Equal([1], again.Get("b'; DROP TABLE rows", 5));
        Assert.Null(again.Get("b'; DROP TABLE rows", "5"));
    }

    [Fact]
    public void A_transaction_is_written_whole_or_not_at_all()
    {
        using var store = new KeyValueStore(_folder);
        using (var dropped = store.Begin())
        {
            dropped.Put("t", 1, [1]);
            dropped.PutBlob("x", [1]);
            Assert.Equal([1], dropped.Get("t", 1));
            Assert.Equal(1, dropped.NextNumber("t"));
        }
        Assert.Null(store.Get("t", 1));
        Assert.Null(store.GetBlob("x"));

        using var kept = store.Begin();
        Assert.Equal((1, 2), (kept.NextNumber("t"), kept.NextNumber("t")));
        kept.Put("t", "x", [7]);
        kept.PutBlob("x", [8]);
        kept.Commit();
        Assert.Equal([7], store.GetWithBlob("t", "x")!.Value.Row);
        Assert.Equal(3, store.Begin().NextNumber("t"));
        kept.Drop("t");
        kept.Commit();
        Assert.Equal(1, store.Begin().NextNumber("t"));
    }

    [Fact]
    public void A_full_disk_loses_nothing_that_was_written()
    {
        using var store = new KeyValueStore(_folder, maxBytes: 1 << 20);
        int written = 0;
        var error = Assert.Throws<StoreException>(() =>
        {
            for (; written < 100; written++)
            {
                using var transaction = store.Begin();
                transaction.Put("t", written, [1]);
                transaction.PutBlob($"{written}", new byte[50_000]);
                transaction.Commit();
            }
        });
        Assert.Contains("disk is full", error.Message);
        Assert.InRange(written, 5, 20);
        Assert.Equal(written, store.Keys("t").Count);
        Assert.All(store.Keys("t"), key => Assert.Equal(50_000, store.GetBlob(key.ToString())!.Length));
        using var room = store.Begin();
        room.DeleteBlob("0");
        room.PutBlob("new", new byte[40_000]);
        room.Commit();
    }

    [Fact]
    public void A_second_game_and_a_damaged_file_get_a_clear_error()
    {
        using (new KeyValueStore(_folder))
            Assert.Contains("another running game", Assert.Throws<StoreException>(() => new KeyValueStore(_folder)).Message);
        File.WriteAllText(Path.Combine(_folder, "store.db"), new string('x', 5000));
        Assert.Contains("damaged", Assert.Throws<StoreException>(() => new KeyValueStore(_folder)).Message);
    }

    [Fact]
    public async Task A_store_can_wait_until_another_process_has_closed_it()
    {
        var former = new KeyValueStore(_folder);
        var token = TestContext.Current.CancellationToken;
        var waiting = Task.Run(() => new KeyValueStore(_folder, lockTimeout: TimeSpan.FromMinutes(1)), token);
        await Task.Delay(100, token);
        former.Dispose();
        using var store = await waiting;
        Assert.Empty(store.Tables());
    }

    /// <summary>The game was once started by another user, and killed.</summary>
    [Fact]
    public void Journals_that_cannot_be_written_are_found_when_the_store_opens()
    {
        if (OperatingSystem.IsWindows()) return;
        string killed = Directory.CreateDirectory(Path.Combine(_folder, "killed")).FullName;
        const UnixFileMode readable = UnixFileMode.UserRead | UnixFileMode.GroupRead | UnixFileMode.OtherRead;
        const UnixFileMode writable = readable | UnixFileMode.UserWrite | UnixFileMode.GroupWrite | UnixFileMode.OtherWrite;
        const UnixFileMode open = writable | UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;
        using (var store = new KeyValueStore(_folder))
        {
            Put(store, "t", 1);
            foreach (string file in Directory.GetFiles(_folder))
            {
                string copy = Path.Combine(killed, Path.GetFileName(file));
                if (!file.EndsWith(".lock", StringComparison.Ordinal)) File.Copy(file, copy);
                else File.Create(copy).Dispose();
                File.SetUnixFileMode(copy, file.Contains(".db-", StringComparison.Ordinal) ? readable : writable);
            }
        }
        File.SetUnixFileMode(_folder, open);
        File.SetUnixFileMode(killed, open);
        var error = PlainUser.Catch(() => new KeyValueStore(killed, isBackedUp: true).Dispose());
        Assert.Equal(StoreError.ReadOnly, Assert.IsType<StoreException>(error).Error);
        Assert.Empty(Repair.FindNew(killed));
    }

    [Fact]
    public void An_archive_is_complete_before_it_is_closed()
    {
        string copy = Path.Combine(_folder, "copy");
        using (var store = new KeyValueStore(_folder, isArchive: true))
        {
            Put(store, "t", 1);
            Directory.CreateDirectory(copy);
            File.Copy(Path.Combine(_folder, "store.db"), Path.Combine(copy, "store.db"));
        }
        Assert.Equal(["store.db"], Directory.GetFiles(_folder).Select(Path.GetFileName));
        using var copied = new KeyValueStore(copy);
        Assert.Equal(["t"], copied.Tables());
    }

    [Fact]
    public async Task Many_threads_write_and_read_at_once()
    {
        using var store = new KeyValueStore(_folder);
        var token = TestContext.Current.CancellationToken;
        await Task.WhenAll(Enumerable.Range(0, 16).Select(thread => Task.Run(() =>
        {
            for (int i = 0; i < 20; i++)
            {
                using var transaction = store.Begin();
                long number = transaction.NextNumber("t");
                transaction.Put("t", number, [1]);
                transaction.Put("t", $"{thread}", [(byte)i]);
                transaction.PutBlob($"{thread}", [(byte)i]);
                transaction.Commit();
                var (row, blob) = store.GetWithBlob("t", $"{thread}")!.Value;
                Assert.Equal((i, i), (row[0], blob[0]));
            }
        }, token)));
        Assert.Equal(320, store.Range("t", 1, 321).Count);
    }

    /// <summary>Run in a process of its own, which is then killed.</summary>
    [Fact(Explicit = true)]
    public void Writes_until_killed()
    {
        using var store = new KeyValueStore(Environment.GetEnvironmentVariable("KELVARIN_STORE")!);
        for (int i = (int)(store.LargestKey("t")?.Number ?? 0) + 1; ; i++)
        {
            using var transaction = store.Begin();
            transaction.Put("t", i, BitConverter.GetBytes(i));
            transaction.PutBlob($"{i}", new byte[i % 50 * 1000]);
            transaction.Commit();
            Console.WriteLine($"written {i}");
        }
    }

    [Fact, Trait("soak", "stores")]
    public void A_killed_process_has_lost_nothing_that_was_committed()
    {
        var random = new Random(Soak.Seed);
        for (int round = 0; round < Soak.Count(2, 100); round++)
        {
            var start = new ProcessStartInfo(Environment.ProcessPath!, ["-explicit", "only", "-method", "*.Writes_until_killed"])
            {
                RedirectStandardOutput = true,
            };
            start.Environment["KELVARIN_STORE"] = _folder;
            using var process = Process.Start(start)!;
            int last = 0, target = -1;
            while (process.StandardOutput.ReadLine() is { } line)
            {
                if (line.Split("written ") is not [_, var number]) continue;
                last = int.Parse(number);
                if (target < 0) target = last + random.Next(300);
                if (last == target) process.Kill();
            }
            process.WaitForExit();
            Assert.True(last > 0);

            using var store = new KeyValueStore(_folder);
            Assert.InRange(store.LargestKey("t")!.Value.Number, last, last + 1);
            foreach (var (key, value) in store.Range("t", 1, int.MaxValue))
            {
                Assert.Equal(key.Number, BitConverter.ToInt32(value));
                Assert.Equal(key.Number % 50 * 1000, store.GetBlob(key.ToString())!.Length);
            }
        }
    }

    [Fact]
    public void Packed_bytes_come_back_and_damaged_ones_are_refused()
    {
        byte[] content = [.. Enumerable.Range(0, 40_000).Select(i => (byte)(i / 100))];
        byte[] packed = Lz4.Compress(content);
        Assert.True(packed.Length < 2000);
        Assert.Equal(content, Lz4.Decompress(packed));
        Assert.Empty(Lz4.Decompress(Lz4.Compress([])));
        foreach (byte[] damaged in (byte[][])[[], packed[..10], [255, 255, 255, 127, .. packed[4..]], [.. packed[..4], .. new byte[20]]])
            Assert.Throws<InvalidDataException>(() => Lz4.Decompress(damaged));
    }
}
