using System.Text;
using Kelvarin.Data;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers;

/// <summary>
/// Finds battles between players whose machines have come to different states. Each machine logs its state after every operation that the
/// game server echoes, and the process that reads several of these logs compares them.
/// </summary>
public static class StateComparison
{
    /// <summary>The environment variable that switches this on in a Release build. Processes pass it on to those that they start.</summary>
    public const string Switch = "KELVARIN_COMPARE_STATES";

    const string Title = "State of battle";

    /// <summary>For each battle the first entry that was read for each operation, and how many each machine has written.</summary>
    static readonly Dictionary<string, (List<LogEntry> First, Dictionary<string, int> Counts)> _battles = [];

    public static bool IsOn { get; } =
#if RELEASE
        Environment.GetEnvironmentVariable(Switch) is not null;
#else
        true;
#endif

    /// <summary>Describes the state after an operation. The viewer of the game server's own battle is 0.</summary>
    public static LogEntry Describe(Server server, Operation operation)
    {
        var agent = server.Agent;
        string battle = $"{agent.InitData.BattleId}:{agent.InitData.Seed}";
        string message = $"{Title} {battle} {agent.ViewTargetId} {operation.GetType().Name} {server.StateHash:X16}";
        return new(LogType.Log, message, Describe(server));
    }

    /// <summary>Compares an entry with those of other machines, and logs a battle's first difference. Other entries are ignored.</summary>
    public static void Compare(LogEntry entry)
    {
        if (!entry.Message.StartsWith(Title, StringComparison.Ordinal)) return;
        if (entry.Message[Title.Length..].Split(' ') is not [_, var battle, var viewer, var operation, var hash]) return;
        LogEntry first;
        int number;
        lock (_battles)
        {
            if (!_battles.TryGetValue(battle, out var seen)) _battles[battle] = seen = ([], []);
            number = seen.Counts.GetValueOrDefault(viewer);
            if (number < 0) return;
            seen.Counts[viewer] = number + 1;
            if (number == seen.First.Count) seen.First.Add(entry);
            first = seen.First[number];
            if (first.Message.EndsWith($"{operation} {hash}", StringComparison.Ordinal)) return;
            // Everything after the first difference differs, too.
            seen.Counts[viewer] = -1;
        }
        Log.Write(new(LogType.Error,
            $"Two machines differ after operation {number}.\n{first.Message}\n{first.StackTrace}{entry.Message}\n{entry.StackTrace}", ""));
    }

    /// <summary>The last number of each line also covers what the line doesn't show, such as buffs.</summary>
    static string Describe(Server server)
    {
        var text = new StringBuilder();
        text.AppendLine($"  round {server.Round}, {server.State}, turn of {server.TurnFighter.PlayerId}, lost by {server.LosterId}");
        foreach (var fighter in server.Fighters.Values)
        {
            var hash = new StateHash();
            fighter.AddTo(ref hash);
            text.Append($"  {fighter.PlayerId}: stamina {fighter.Stamina}/{fighter.StaminaUnLocked}, hand {List(fighter.Hands)}, ");
            text.Append($"deck {List(fighter.Decks)}, dead {List(fighter.Graveyard)}, ");
            text.AppendLine($"crystals {List(fighter.Crystals.Select(crystal => crystal.Health))}, {hash.Value:X16}");
        }
        foreach (var field in server.Board)
        {
            if (field is { Card: null, CanPlayCard: true }) continue;
            var hash = new StateHash();
            field.AddTo(ref hash);
            text.AppendLine($"  {field.Position}: {field.Card?.SkinId} {field.Card?.Attack}/{field.Card?.Health}, {hash.Value:X16}");
        }
        return text.ToString();

        static string List(IEnumerable<int> numbers) => string.Join(' ', numbers);
    }
}
