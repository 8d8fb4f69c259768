using Kelvarin.Game;
using Kelvarin.Game.Fight;
using Kelvarin.Game.Pinball;
using Kelvarin.Rules;
using Kelvarin.Tests;
using Logics.Gates;
using NetMsg.Map;
using NetMsg.Player;

namespace Kelvarin.Desktop.Tests;

/// <summary>A new player's days with the phone. Only the clock is moved: all money, waiting and luck are the game's own.</summary>
sealed class Journey : IDisposable
{
    /// <summary>Long frames would skip heartbeats.</summary>
    const double LongestFrame = 5;

    /// <summary>In the order of their urgency: after each piece of work, the player looks at the first ones again.</summary>
    readonly DayWork[] _works;
    readonly TimeSpan _evening;
    readonly bool _hasPlan;
    DateTimeOffset _bedtime;

    /// <summary>What the player has done this evening, for <see cref="Describe"/>.</summary>
    readonly SortedDictionary<string, int> _today = [];

    /// <param name="evening">How long the player plays each day.</param>
    /// <param name="hasPlan">False for somebody who does everything in another order every evening.</param>
    public Journey(int seed, TimeSpan evening, bool hasPlan = true)
    {
        (_evening, _hasPlan) = (evening, hasPlan);
        Dice = new(seed);
        Phone.World.Random.Seed(seed);
        Story = new(Phone, Dice);
        _works =
        [
            new ReadMails(this), new RaisePhoneLevel(this), new ClaimFrames(this), new BuyApps(this), new Talk(this),
            new TendEggs(this), new TendDragons(this), new EvolveDragon(this), new SendBottles(this), new MakeFriends(this),
            new MailCards(this), new RateApps(this), new FightOnMap(this), new SolveFolders(this), new LearnDuels(this),
            new ReadDiary(this), new PlayDuels(this), new PlayPinball(this),
        ];
    }

    public Phone Phone { get; } = new(sharesClock: true);
    public Random Dice { get; }
    public StoryRobot Story { get; }

    /// <summary>From 1; 0 before the first evening.</summary>
    public int Day { get; private set; }

    public bool HasTime => Now < _bedtime;

    /// <summary>People whom the player has met, and who may become friends.</summary>
    public Queue<long> Strangers { get; } = [];

    DateTimeOffset Now => Phone.World.Clock.LocalNow;

    /// <summary>Plays until bedtime, or until there is nothing left to do.</summary>
    public void PlayEvening()
    {
        Day++;
        Phone.Command($"seed {Dice.Next()}");
        _today.Clear();
        _bedtime = Now + _evening;
        if (!_hasPlan) Dice.Shuffle(_works);
        while (HasTime && Array.Exists(_works, work => work.TryNext())) { }
    }

    /// <summary>Lets the player's time pass on the home page, and the server's with it.</summary>
    public void Spend(double seconds)
    {
        for (; seconds > 0; seconds -= LongestFrame) Phone.Frame(Math.Min(seconds, LongestFrame));
        Sync();
    }

    /// <summary>Waits until the phone is back after a game in a scene of its own.</summary>
    public void AwaitHome()
    {
        Phone.Until(() => HomePage.Instance is { IsVisible: true } && Loader.Instance is null && Manager.Instance is null);
        Phone.AwaitIcons();
    }

    /// <summary>Returns when the server has done what is due and its pushes have arrived.</summary>
    public void Sync()
    {
        Phone.Tick();
        Phone.Wait(async CoroutineTask () => await Gate.SendAsync(new GetPayFlagsQ()));
    }

    /// <summary>Until the same time of the next day.</summary>
    public void Sleep() => Phone.Sleep(_bedtime - _evening + TimeSpan.FromDays(1) - Now);

    /// <summary>Logs in again, and expects everything as it was. A point of stamina may come in between.</summary>
    public void CompareWithNewLogin()
    {
        string[] seen = Snapshot();
        int stamina = Player.Current.Stamina;
        Phone.Sleep(TimeSpan.Zero);
        Assert.Equal(seen, Snapshot());
        Assert.InRange(Player.Current.Stamina, stamina, stamina + 1);
    }

    string[] Snapshot()
    {
        Sync();
        return [.. Phone.Wait(PlayerSnapshot.Read).Where(line => !line.StartsWith(PlayerSnapshot.Stamina, StringComparison.Ordinal))];
    }

    public void Count(string deed) => _today[deed] = _today.GetValueOrDefault(deed) + 1;

    /// <summary>The evening in one line.</summary>
    public string Describe()
    {
        var player = Player.Current;
        var fighter = player.Map.GetFighter((int)FighterPos.Centre)!;
        double minutes = (Now - _bedtime + _evening).TotalMinutes;
        return $"day {Day,2}, {minutes,2:0} min | phone {player.AppSets.SystemLevel,2} | gold {player.Gold,5} diamonds {player.Diamond,4} "
            + $"data {player.DataExp,4} stamina {player.Stamina,3} material {player.Equip.Materials,3} | dragon {fighter.Level,2} "
            + $"piece {fighter.Equip?.Level,2} of {player.Dragons.DragonDict.Count} | "
            + string.Join(", ", _today.Select(deed => deed.Value > 1 ? $"{deed.Key} {deed.Value}" : deed.Key));
    }

    public void Dispose() => Phone.Dispose();
}
