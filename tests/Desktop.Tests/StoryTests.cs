using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using Kelvarin.Rules;
using Kelvarin.Tests;
using Logics.Gates;

namespace Kelvarin.Desktop.Tests;

/// <summary>
/// Plays the whole story on the real screens. Chats, gifts, wishes, calls and phone levels come in a random order, and screens are closed
/// in the middle of a line.
/// </summary>
public sealed class StoryTests
{
    readonly Random _dice = new(Soak.Seed);
    readonly HashSet<(string Tree, int NodeId, int Reply)> _taken = [];
    Phone _phone = null!;
    StoryRobot _robot = null!;

    static NpcCfgs Npcs => Cfg<NpcCfgs>();
    static Player Player => Player.Current;

    static IEnumerable<ModifyProcess> Steps => Cfg<ChatProcessCheckCfgs>().Table.SelectMany(row => row.Operations.OfType<ModifyProcess>());

    static T Cfg<T>() where T : class => Helper.getCfg<T>(Phone.Home.AssetRoot);

    [Fact, Trait("soak", "story")]
    public void Every_order_reaches_the_end()
    {
        int missing;
        int plays = 0;
        do
        {
            using (_phone = new())
            {
                _robot = new(_phone, _dice) { IsRestless = true, Taken = _taken };
                PlayToTheEnd();
                missing = StoryTrees().Sum(name => Replies(name).Count(reply => !_taken.Contains(reply)));
            }
            plays++;
            if (Soak.IsLong) Console.WriteLine($"{_taken.Count} replies taken, {missing} missing");
        }
        while (missing > 0 && plays < Soak.Count(1, 30));
        if (Soak.IsLong) Assert.Equal(0, missing);
    }

    /// <summary>The character left while the clock was a year ahead.</summary>
    [Fact]
    public void Nobody_stays_away_for_longer_than_the_story_says()
    {
        using var phone = new Phone();
        var robot = new StoryRobot(phone, _dice);
        var talk = Player.Chat.BeginNpcChat(Npcs[3]!);
        var tree = robot.TreeOf(talk.Tree);
        talk.NodeId = Enumerable.Range(1, DialogueTree.MaxId).Last(id => tree.Item(id) is Offline);
        talk.OfflineTime = Gate.ServerTime + 365 * 86400;
        robot.Chat(talk);
        Assert.InRange(talk.OfflineTime - Gate.ServerTime, 1, (int)((Offline)tree.Item(talk.NodeId)!).Time);
    }

    void PlayToTheEnd()
    {
        var steps = new List<Action>();
        _phone.Command("give 小灯 DataExp 1000000 0");
        for (int round = 0; ; round++)
        {
            Assert.True(round < 500, "the story goes round in circles");
            foreach (var npc in Npcs.Npcs.Values.Where(npc => npc.Type == NpcType.Chat)) EndAbsence(npc.Id);
            steps.Clear();
            steps.AddRange(Npcs.Npcs.Values.Select(_robot.StepWith).OfType<Action>());
            if (Player.AppSets.SystemLevel <= Cfg<UpgradeCfg>().Length) steps.Add(() => _robot.LevelUp(dataCost: 0));
            if (steps.Count == 0) break;
            steps[_dice.Next(steps.Count)]();
            if (_dice.Next(6) == 0) _robot.Wish();
            if (_dice.Next(6) == 0) _robot.Dial(AnyCaller());
        }
        Assert.Empty(_phone.Wait(Player.WishMission.GetGiftsAsync));
        Assert.All(Npcs.Npcs.Values.Where(npc => npc.Type == NpcType.Chat), npc => Assert.NotNull(_robot.TalkWith(npc.Id)));
        Assert.All(Steps, step => Assert.Contains(step.Tree, _robot.Told));
    }

    /// <summary>The hours for which a character goes offline pass at once.</summary>
    void EndAbsence(int npcId)
    {
        if (_robot.TalkWith(npcId) is { OfflineTime: > 0 } talk && _robot.NodeOf(talk) is Offline) talk.OfflineTime = Gate.ServerTime;
    }

    /// <summary>The graphs that the tables lead to.</summary>
    static IEnumerable<string> StoryTrees() =>
        Npcs.Npcs.Values.Select(npc => npc.Tree)
            .Concat(Cfg<GiftItemCfg>().Table.Select(gift => gift.ActiveDialog))
            .Concat(Steps.Select(step => step.Tree))
            .Concat(Cfg<WishMissionCfgs>().Table.Select(mission => mission.Tree))
            .Append(Cfg<WishCfg>().IdleDialogName)
            .Where(name => name != "")
            .Distinct();

    IEnumerable<(string Tree, int NodeId, int Reply)> Replies(string tree) =>
        from id in Enumerable.Range(1, DialogueTree.MaxId)
        where _robot.TreeOf(tree).Item(id) is Branch
        from reply in Enumerable.Range(0, 2)
        select (tree, id, reply);

    NpcInfo AnyCaller()
    {
        var callers = Npcs.Npcs.Values.Where(npc => npc.Type == NpcType.Phone).ToList();
        return _robot.TalkWith(callers[_dice.Next(callers.Count)].Id)!;
    }
}
