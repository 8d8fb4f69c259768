using System.Runtime.Versioning;
using Kelvarin.Data;
using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Server;
using Kelvarin.Tests;
using NetMsg.Equip;
using NetMsg.Gate;

namespace Kelvarin.Desktop.Tests;

/// <summary>The services run as the game starts them, and are killed while they work.</summary>
public sealed class KilledServicesTests : IDisposable
{
    const string Account = "survivor";

    readonly ServicesProcess _services = new();

    [Fact, Trait("soak", "killed")]
    public void Nothing_that_was_answered_is_lost()
    {
        _services.Register(Account);
        var dice = new Random(Soak.Seed);
        int answered = int.MaxValue;
        bool hasAccount = false;
        for (int i = 0; i < Soak.Count(3, 300); i++)
        {
            int material = Play(TimeSpan.FromMilliseconds(dice.Next(5, 250)));
            Assert.True(material <= answered, $"{answered} were left at the last answer, now {material} are");
            answered = Math.Min(answered, _last);
            _services.Kill();
            if (hasAccount && IsCopied && dice.Next(3) == 0)
            {
                // The copy is as old as this session.
                Damage("store.db", (FileDamage)dice.Next(5));
                answered = material;
            }
            else if (dice.Next(3) == 0) Damage("settings.json", (FileDamage)dice.Next(5));
            Start();
            hasAccount = true;
        }
    }

    [Fact]
    public void A_damaged_file_costs_the_last_session_at_most()
    {
        _services.Register(Account);
        Play(TimeSpan.FromMilliseconds(50));
        (int least, int most, string before) = (0, _last, "a first session");
        foreach (string file in (string[])["store.db", "settings.json", ""])
        {
            foreach (var damage in Enum.GetValues<FileDamage>())
            {
                Start();
                SpinWait.SpinUntil(() => IsCopied, 20_000);
                int material = Play(TimeSpan.FromMilliseconds(50));
                Assert.True(material >= least && material <= most, $"{material} instead of {least} to {most} after {before}");
                if (file == "") return;
                Damage(file, damage);
                // The database's journal may have kept more than the copy.
                (least, most, before) = (_last - 1, file == "store.db" ? material : _last, $"{file} {damage}");
            }
        }
    }

    string Folder => ServicesProgram.FolderIn(_services.Folder);

    /// <summary>Whether the running services have copied their data since they started.</summary>
    bool IsCopied => File.GetLastWriteTimeUtc(Path.Combine(Folder, "store.backup1.db")) > _started;

    DateTime _started;

    void Start()
    {
        _started = DateTime.UtcNow;
        _services.Restart();
    }

    void Damage(string file, FileDamage damage) => damage.Damage(Path.Combine(Folder, file));

    [Fact]
    public void Services_that_never_print_their_address_are_given_up()
    {
        if (OperatingSystem.IsWindows()) return;
        string program = WriteProgram("exec sleep 60");
        using var hanging = new LocalServices(_services.Folder, program: program) { StartTimeout = TimeSpan.FromMilliseconds(100) };
        Assert.Throws<HttpRequestException>(hanging.Address);
        Assert.False(hanging.IsRunning);
    }

    [Fact]
    public void What_the_services_log_and_how_they_crash_is_in_the_games_log()
    {
        if (OperatingSystem.IsWindows()) return;
        string program = WriteProgram("""
            cat >&2 <<'END'
            {"Type":0,"Message":"the egg is gone","StackTrace":"at the nest"}
            Unhandled exception. Out of memory

               at the top
            END
            """);
        // Other tests start services too, and only a game's own messages reach it.
        using var world = new World();
        var logged = new List<LogEntry>();
        Log.MessageLogged += Note;
        using var crashing = new LocalServices(_services.Folder, program: program, waits: true);
        var error = Assert.Throws<HttpRequestException>(crashing.Address);
        Log.MessageLogged -= Note;
        Assert.EndsWith("Unhandled exception. Out of memory", error.Message);
        Assert.Equal(
            [
                new(LogType.Error, "Services: the egg is gone", "at the nest"),
                new(LogType.Error, "Services: Unhandled exception. Out of memory", "Unhandled exception. Out of memory\n   at the top\n"),
            ], logged);

        void Note(LogEntry entry)
        {
            if (entry.Message.StartsWith("Services: ", StringComparison.Ordinal)) logged.Add(entry);
        }
    }

    [Fact]
    public void Services_that_cannot_start_tell_the_game_why()
    {
        _services.Kill();
        if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
        Directory.CreateDirectory(Path.Combine(Folder, "store.lock"));
        var error = Assert.Throws<HttpRequestException>(() => _services.SignIn(Account));
        Assert.Equal(StoreError.ReadOnly, Assert.IsType<StoreException>(error.InnerException).Error);
    }

    [UnsupportedOSPlatform("windows")]
    string WriteProgram(string script)
    {
        string program = Path.Combine(_services.Folder, "program");
        File.WriteAllText(program, $"#!/bin/sh\n{script}\n");
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        return program;
    }

    int _last;

    /// <summary>Spends material until the services die, and returns how much there was at the login.</summary>
    int Play(TimeSpan life)
    {
        var ticket = _services.SignIn(Account);
        using var line = new RawClient(ticket.Server!);
        if (line.LogIn(Account, ticket) == LoginResult.NotExists)
        {
            line.Request(new CreateQ(Account, Account, Sex.Female));
            _services.Command($"give {Account} Material 10000000 0");
        }
        int first = line.Request(new GetEquipBagQ()).Material;
        _last = first;
        using var killer = new Timer(_ => _services.Kill(), null, life, Timeout.InfiniteTimeSpan);
        try
        {
            while (true)
            {
                line.Send(new ModifyMaterialQ(-1));
                _last = line.Request(new GetEquipBagQ()).Material;
            }
        }
        catch (IOException)
        {
            return first;
        }
    }

    public void Dispose() => _services.Dispose();
}
