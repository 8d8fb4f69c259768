using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using Kelvarin.Rules;
using Kelvarin.Tests;
using Logics.Gates;
using NetMsg.App;

namespace Kelvarin.Desktop.Tests;

/// <summary>
/// Plays the whole story on the real screens. Chats, gifts, wishes, calls and phone levels come in a random order, and screens are closed
/// in the middle of a line.
/// </summary>
[Collection("phone")]
public sealed class StoryTests
{
    /// <summary>A frame this long still shows each step on the screen.</summary>
    const double FrameSeconds = 0.8;

    readonly Random _dice = new(Soak.Seed);

    /// <summary>All replies chosen so far. New ones are preferred, so that some rounds take every branch.</summary>
    readonly HashSet<(string Tree, int NodeId, int Reply)> _taken = [];
    readonly Dictionary<string, DialogueTree> _trees = [];
    Phone _phone = null!;

    static NpcCfgs Npcs => Cfg<NpcCfgs>();
    static Player Player => Player.Current;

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
                PlayToTheEnd();
                missing = StoryTrees().Sum(name => Replies(name).Count(reply => !_taken.Contains(reply)));
            }
            _trees.Clear();
            plays++;
            if (Soak.IsLong) Console.WriteLine($"{_taken.Count} replies taken, {missing} missing");
        }
        while (missing > 0 && plays < Soak.Count(1, 30));
        if (Soak.IsLong) Assert.Equal(0, missing);
    }

    void PlayToTheEnd()
    {
        var steps = new List<Action>();
        for (int round = 0; ; round++)
        {
            Assert.True(round < 500, "the story goes round in circles");
            steps.Clear();
            steps.AddRange(Npcs.Npcs.Values.Select(StepWith).OfType<Action>());
            if (Player.AppSets.SystemLevel <= Cfg<UpgradeCfg>().Length) steps.Add(LevelUp);
            if (steps.Count == 0) break;
            steps[_dice.Next(steps.Count)]();
            if (_dice.Next(6) == 0) Wish();
            if (_dice.Next(6) == 0) Dial(AnyCaller());
        }
        Assert.Empty(_phone.Wait(Player.WishMission.GetGiftsAsync));
        Assert.All(Npcs.Npcs.Values.Where(npc => npc.Type == NpcType.Chat), npc => Assert.NotNull(TalkWith(npc.Id)));
        Assert.Contains(_taken, taken => taken.Tree == "bai_dawn");
    }

    /// <summary>The graphs that the tables lead to.</summary>
    static IEnumerable<string> StoryTrees() =>
        Npcs.Npcs.Values.Select(npc => npc.Tree)
            .Concat(Cfg<GiftItemCfg>().Table.Select(gift => gift.ActiveDialog))
            .Concat(Cfg<ChatProcessCheckCfgs>().Table.SelectMany(row => row.Operations.OfType<ModifyProcess>()).Select(move => move.Tree))
            .Concat(Cfg<WishMissionCfgs>().Table.Select(mission => mission.Tree))
            .Append(Cfg<WishCfg>().IdleDialogName)
            .Where(name => name != "")
            .Distinct();

    IEnumerable<(string Tree, int NodeId, int Reply)> Replies(string tree) =>
        from id in Enumerable.Range(1, DialogueTree.MaxId)
        where TreeOf(tree).Item(id) is Branch
        from reply in Enumerable.Range(0, 2)
        select (tree, id, reply);

    /// <summary>What there is to do with a character now; null for nothing.</summary>
    Action? StepWith(NpcConfig npc)
    {
        if (npc.Type is not (NpcType.Chat or NpcType.Phone) || TalkWith(npc.Id) is not { } talk) return null;
        if (npc.Type == NpcType.Phone) return talk.Tree == npc.Tree ? null : () => Dial(talk);
        if (NodeOf(talk) is not Idle rest) return () => Chat(talk);
        var gifts = _phone.Wait(Player.WishMission.GetGiftsAsync).Select(id => Cfg<GiftItemCfg>()[id]!);
        var gift = gifts.FirstOrDefault(gift => gift.ReciverId == npc.Id);
        return rest.ShowGift && gift is not null ? () => Give(talk, gift) : null;
    }

    void Chat(NpcInfo talk)
    {
        // Time passes while the chat is closed.
        if (NodeOf(talk) is Offline && talk.OfflineTime > 0) talk.OfflineTime = Gate.ServerTime;
        OpenChat(talk);
        var panel = ChatManager.Current.ChatNpcPanel;
        for (int frames = _dice.Next(1, 60); frames > 0 && panel.IsVisible; frames--)
        {
            Answer(talk, index => Button(panel, $"reply{index + 1}"));
            Confirm();
            _phone.Frame(FrameSeconds);
        }
        GoHome();
    }

    void OpenChat(NpcInfo talk)
    {
        WindowManager.Show(AppType.Chat);
        _phone.Until(() => ChatManager.Instance is { IsVisible: true });
        ChatManager.Current.ChatNpcPanel.Display(talk.NpcId);
        _phone.Until(() => ChatManager.Current.ChatNpcPanel.IsVisible);
    }

    void Give(NpcInfo talk, GiftItem gift)
    {
        OpenChat(talk);
        var panel = ChatManager.Current.ChatNpcPanel;
        _phone.Until(() => Tap(Button(panel, "_boxBtn")));
        _phone.Until(() => panel.Object.GetInChildren<NpcGiftItem>() is not null);
        panel.Object.GetInChildren<NpcGiftItem>()!.Get<Toggle>()!.IsOn = true;
        Assert.True(Tap(Button(panel, "_sendBtn")));
        Assert.Equal(gift.ActiveDialog, talk.Tree);
        GoHome();
    }

    void LevelUp()
    {
        var apps = Player.AppSets;
        apps.UpgradeSystemLevel(0);
        var story = Cfg<ChatProcessCheckCfgs>()[apps.SystemLevel]!;
        if (!_phone.Wait(() => UpgradeInfoPanel.PredicateUnlockDialogAsync(story, apps.SystemLevel))) return;
        _ = UpgradeInfoPanel.ActOnPredicateSuccess(story);
        var caller = TalkWith(story.Operations.OfType<CallPhone>().First().NpcId)!;
        PhoneCallInPanel? ringing = null;
        _phone.Until(() => (ringing = CanvasHelper.Instanse!.Object.GetInChildren<PhoneCallInPanel>()) is { IsVisible: true });
        // Half of the calls are missed.
        if (_dice.Next(2) == 0) GoHome();
        else
        {
            Tap(ringing!.PickUpButton);
            Talk(caller);
        }
    }

    NpcInfo AnyCaller()
    {
        var callers = Npcs.Npcs.Values.Where(npc => npc.Type == NpcType.Phone).ToList();
        return TalkWith(callers[_dice.Next(callers.Count)].Id)!;
    }

    void Dial(NpcInfo talk)
    {
        WindowManager.Show(AppType.Phone);
        _phone.Until(() => PhoneManager.Instance is { IsVisible: true });
        PhoneManager.Current.OnThePhonePanel.Call(talk.NpcId);
        Talk(talk);
    }

    void Talk(NpcInfo talk)
    {
        _phone.Until(() => PhoneManager.Instance is { IsVisible: true });
        for (int frames = _dice.Next(10, 400); frames > 0 && FrameStack.Top is CallFrame; frames--)
        {
            var panel = PhoneManager.Current.OnThePhonePanel.NpcPanel;
            Answer(talk, index => (index == 0 ? panel.LeftChose : panel.RightChose).Get<Button>()!);
            _phone.Frame(FrameSeconds);
        }
        GoHome();
    }

    void Wish()
    {
        var missions = _phone.Wait(Player.WishMission.GetTasksAsync).Select(id => Cfg<WishMissionCfgs>()[id]!.Tree);
        string tree = missions.FirstOrDefault(name => name != "", Cfg<WishCfg>().IdleDialogName);
        int id = ((Say)TreeOf(tree).Item(TreeOf(tree).InitialId)!).NextId;
        WindowManager.Show(AppType.WishMission);
        _phone.Until(() => FrameStack.Top is WishManager);
        while (id != 0)
        {
            int reply = Prefer(tree, id);
            if (Tap(Button(FrameStack.Top!, $"answer{reply}")))
            {
                _taken.Add((tree, id, reply));
                id = ((Say)TreeOf(tree).Item(((Branch)TreeOf(tree).Item(id)!).GetNextId(reply))!).NextId;
            }
            _phone.Frame(FrameSeconds);
        }
        GoHome();
    }

    /// <summary>Chooses a reply if the talk has come to a choice, and if the screen already offers it.</summary>
    void Answer(NpcInfo talk, Func<int, Button?> buttonOf)
    {
        if (NodeOf(talk) is not Branch) return;
        var (tree, node) = (talk.Tree, talk.NodeId);
        int reply = Prefer(tree, node);
        if (Tap(buttonOf(reply)) && talk.NodeId != node) _taken.Add((tree, node, reply));
    }

    int Prefer(string tree, int nodeId)
    {
        int reply = _dice.Next(2);
        return _taken.Contains((tree, nodeId, reply)) && !_taken.Contains((tree, nodeId, 1 - reply)) ? 1 - reply : reply;
    }

    /// <summary>Closes message boxes and takes rewards.</summary>
    void Confirm()
    {
        var popups = CanvasHelper.Instanse!.DisplayArea.Object;
        if (popups.GetInChildren<SimpleMsgBox>() is { } box) Tap(Button(box, "confirm"));
        if (popups.GetInChildren<TaskReminder>() is { } banner) Tap(banner.RewardBox.Object.GetInChildren<Button>());
    }

    void GoHome()
    {
        // Now and then the whole scene goes, as when the connection is lost.
        if (_dice.Next(12) == 0)
        {
            _phone.LoadAnew();
            _phone.AwaitIcons();
        }
        _phone.Until(() =>
        {
            Confirm();
            if (!Phone.Home.IsVisible) FrameStack.Backrack();
            return Phone.Home.IsVisible;
        });
    }

    NpcInfo? TalkWith(int npcId) => _phone.Wait(() => Player.Chat.GetNpcChatInfos(npcId));

    IDialogueNode? NodeOf(NpcInfo talk) => TreeOf(talk.Tree).Item(talk.NodeId == 0 ? TreeOf(talk.Tree).InitialId : talk.NodeId);

    DialogueTree TreeOf(string name)
    {
        if (!_trees.TryGetValue(name, out var tree)) tree = _trees[name] = DialogueTree.Load(name, Phone.Home.AssetRoot);
        return tree;
    }

    static Button? Button(Component screen, string name) =>
        screen.Object.GetAllInChildren<Button>().Find(button => button.Object.Name == name);

    static bool Tap(Button? button)
    {
        if (button is not { IsInteractable: true } || !button.Object.IsActiveInTree) return false;
        button.Clicked.Invoke();
        return true;
    }
}
