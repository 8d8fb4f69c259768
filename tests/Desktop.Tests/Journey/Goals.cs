/*
 * Checks after each evening which goals the player has reached, and remembers the first day of
 * each. Update reads all goals afresh through Read, enters new ones in the dictionary of days, and
 * derives the missing ones from it. The test plays on until none is missing or its days run out.
 */
using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.App;
using NetMsg.Setting;

namespace Kelvarin.Desktop.Tests;

/// <summary>What a player can reach, and the day on which this one has.</summary>
sealed class Goals(Journey journey)
{
    const string LastCall = "call_10";

    readonly Dictionary<string, int> _days = [];

    /// <summary>The goals that are still ahead.</summary>
    public List<string> Missing { get; private set; } = [];

    /// <summary>The day of each goal, in the order in which they were reached.</summary>
    public IReadOnlyDictionary<string, int> Days => _days;

    /// <summary>Call it after each evening.</summary>
    public void Update()
    {
        var goals = Read();
        // TryAdd keeps the first day when a goal is read as reached again on later evenings.
        foreach (var (goal, isReached) in goals)
            if (isReached) _days.TryAdd(goal, journey.Day);
        // Goes by the remembered days and not by today's reading, so a goal once reached stays
        // reached.
        Missing = [.. goals.Select(goal => goal.Name).Where(name => !_days.ContainsKey(name))];
    }

    /// <summary>
    /// The top phone level is the one without a row for a next step. Folder states are keyed by a
    /// bit, so folder 3 is found under 8, and folders that start unlocked count as solved.
    /// </summary>
    List<(string Name, bool IsReached)> Read()
    {
        var (player, phone) = (Player.Current, journey.Phone);
        var folders = phone.Wait(player.PrisonBreak.GetFolderStateAsync);
        var achievements = phone.Wait(player.Setting.GetAchievementAsync);
        // Has to come before IsFrameUnlock is asked for each frame below.
        phone.Wait(player.Setting.SynchronizedFrames);
        return
        [
            ("the highest phone level", Tables.All.Get<UpgradeCfg>()[player.AppSets.SystemLevel] is null),
            ("the last call", journey.Story.Taken.Any(reply => reply.Tree == LastCall)),
            ("the end of the diary", DiaryPersistent.Instance.IsCompleted()),
            ("an evolved dragon", achievements[AchievementType.DragonEvolutionTimes] > 0),
            ("a mailed card", player.AppSets.GetAppByCfgId((int)AppType.PrisonBreak) is not null),
            ("all folders", Tables.All.Get<PrisonFolderCfgs>().Table.All(folder => folder.Unlock || folders[1 << folder.Id])),
            .. Tables.All.Get<SetCfg>().UsableFrames
                .Where(frame => frame.RequireAchiType != AchievementType.None)
                .Select(frame => ($"{frame.RequireAchiType} {frame.RequireAchiTimes}", player.Setting.IsFrameUnlock(frame.FrameId))),
        ];
    }
}
