using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;

namespace Kelvarin.Desktop.Tests;

/// <summary>Talks with the story's characters on the real screens: chats, calls, gifts and wishes.</summary>
sealed class StoryRobot(Phone phone, Random dice)
{
    /// <summary>The longest frame that the game's time doesn't cut short. It still shows each step on the screen.</summary>
    const double FrameSeconds = 1 / 3.0;

    const int LongestTalk = 2000;

    readonly Dictionary<string, DialogueTree> _trees = [];

    /// <summary>All replies chosen so far. New ones are preferred, so that some plays take every branch.</summary>
    public HashSet<(string Tree, int NodeId, int Reply)> Taken { get; init; } = [];

    /// <summary>The graphs of the calls that were heard to their end, and of the chats.</summary>
    public HashSet<string> Told { get; } = [];

    /// <summary>It misses calls, closes screens in the middle of a line, and loses the connection now and then.</summary>
    public bool IsRestless { get; init; }

    static NpcCfgs Npcs => Cfg<NpcCfgs>();
    static Player Player => Player.Current;

    static T Cfg<T>() where T : class => Helper.getCfg<T>(Phone.Home.AssetRoot);

    /// <summary>What there is to do with a character now; null for nothing.</summary>
    public Action? StepWith(NpcConfig npc)
    {
        if (npc.Type is not (NpcType.Chat or NpcType.Phone) || TalkWith(npc.Id) is not { } talk) return null;
        bool hasStep = Player.Chat.HasStep(npc.Id);
        if (npc.Type == NpcType.Phone) return talk.Tree == npc.Tree && !hasStep ? null : () => Dial(talk);
        if (NodeOf(talk) is Offline && talk.OfflineTime > Gate.ServerTime) return null;
        if (NodeOf(talk) is not Idle rest || hasStep) return () => Chat(talk);
        var gifts = phone.Wait(Player.WishMission.GetGiftsAsync).Select(id => Cfg<GiftItemCfg>()[id]!);
        var gift = gifts.FirstOrDefault(gift => gift.ReciverId == npc.Id);
        return rest.ShowGift && gift is not null ? () => Give(talk, gift) : null;
    }

    public void Chat(NpcInfo talk)
    {
        OpenChat(talk);
        var panel = ChatManager.Current.ChatNpcPanel;
        for (int frames = IsRestless ? dice.Next(1, 60) : LongestTalk; frames > 0 && panel.IsVisible; frames--)
        {
            Told.Add(talk.Tree);
            if (NodeOf(talk) is Idle or Offline && !IsRestless) break;
            Answer(talk, index => Button(panel, $"reply{index + 1}"));
            Confirm();
            phone.Frame(FrameSeconds);
        }
        GoHome();
    }

    void OpenChat(NpcInfo talk)
    {
        WindowManager.Show(AppType.Chat);
        phone.Until(() => ChatManager.Instance is { IsVisible: true });
        ChatManager.Current.ChatNpcPanel.Display(talk.NpcId);
        phone.Until(() => ChatManager.Current.ChatNpcPanel.IsVisible);
    }

    void Give(NpcInfo talk, GiftItem gift)
    {
        OpenChat(talk);
        var panel = ChatManager.Current.ChatNpcPanel;
        phone.Until(() => Tap(Button(panel, "_boxBtn")));
        phone.Until(() => panel.Object.GetInChildren<NpcGiftItem>() is not null);
        panel.Object.GetInChildren<NpcGiftItem>()!.Get<Toggle>()!.IsOn = true;
        Assert.True(Tap(Button(panel, "_sendBtn")));
        Assert.Equal(gift.ActiveDialog, talk.Tree);
        GoHome();
    }

    /// <summary>Raises the phone's level, or several in one sitting, and takes the calls that this brings.</summary>
    public void LevelUp(int dataCost)
    {
        do Player.AppSets.UpgradeSystemLevel(dataCost);
        while (IsRestless && Player.AppSets.SystemLevel <= Cfg<UpgradeCfg>().Length && dice.Next(3) == 0);
        // The server answers in order, so it has queued all calls by then.
        phone.Wait(() => Player.Chat.GetInviteInfoAsync(isRefresh: true));
        TakeCalls();
    }

    void TakeCalls()
    {
        while (Player.Chat.NextCaller is { } caller)
        {
            var ringing = AwaitCall(caller);
            if (IsRestless && dice.Next(2) == 0) GoHome();
            else
            {
                Tap(ringing.PickUpButton);
                Talk(TalkWith(caller)!);
            }
        }
    }

    /// <summary>Refuses the other players who ring first.</summary>
    PhoneCallInPanel AwaitCall(int caller)
    {
        PhoneCallInPanel? ringing = null;
        phone.Until(() =>
        {
            phone.Frame(FrameSeconds);
            ringing = CanvasHelper.Instanse!.Object.GetInChildren<PhoneCallInPanel>();
            if (ringing is not { IsVisible: true }) return false;
            if (ringing.PhoneNumber.Text == $"{caller}") return true;
            Tap(ringing.HangUpButton);
            return false;
        });
        return ringing!;
    }

    public void Dial(NpcInfo talk)
    {
        WindowManager.Show(AppType.Phone);
        phone.Until(() => PhoneManager.Instance is { IsVisible: true });
        PhoneManager.Current.OnThePhonePanel.Call(talk.NpcId);
        Talk(talk);
        TakeCalls();
    }

    void Talk(NpcInfo talk)
    {
        phone.Until(() => FrameStack.Top is CallFrame);
        for (int frames = IsRestless ? dice.Next(10, 400) : LongestTalk; frames > 0 && FrameStack.Top is CallFrame; frames--)
        {
            var panel = PhoneManager.Current.OnThePhonePanel.NpcPanel;
            Answer(talk, index => (index == 0 ? panel.LeftChose : panel.RightChose).Get<Button>()!);
            string call = talk.Tree;
            phone.Frame(FrameSeconds);
            if (talk.Tree != call) Told.Add(call);
        }
        GoHome();
    }

    /// <summary>Talks with the wish machine about its next mission, or about nothing in particular.</summary>
    public void Wish()
    {
        var missions = phone.Wait(Player.WishMission.GetTasksAsync).Select(id => Cfg<WishMissionCfgs>()[id]!.Tree);
        string tree = missions.FirstOrDefault(name => name != "", Cfg<WishCfg>().IdleDialogName);
        int id = ((Say)TreeOf(tree).Item(TreeOf(tree).InitialId)!).NextId;
        WindowManager.Show(AppType.WishMission);
        phone.Until(() => FrameStack.Top is WishManager);
        while (id != 0)
        {
            int reply = Prefer(tree, id);
            if (Tap(Button(FrameStack.Top!, $"answer{reply}")))
            {
                Taken.Add((tree, id, reply));
                id = ((Say)TreeOf(tree).Item(((Branch)TreeOf(tree).Item(id)!).GetNextId(reply))!).NextId;
            }
            phone.Frame(FrameSeconds);
        }
        GoHome();
    }

    /// <summary>
    /// Chooses a reply if the talk has come to a choice, and if the screen already offers it. In a call, the talk still stands at the line
    /// before the choice.
    /// </summary>
    void Answer(NpcInfo talk, Func<int, Button?> buttonOf)
    {
        var (tree, place) = (talk.Tree, talk.NodeId);
        int choice = NodeOf(talk) is Say line ? line.NextId : place;
        if (TreeOf(tree).Item(choice) is not Branch) return;
        int reply = Prefer(tree, choice);
        if (Tap(buttonOf(reply)) && talk.NodeId != place) Taken.Add((tree, choice, reply));
    }

    int Prefer(string tree, int nodeId)
    {
        int reply = dice.Next(2);
        return Taken.Contains((tree, nodeId, reply)) && !Taken.Contains((tree, nodeId, 1 - reply)) ? 1 - reply : reply;
    }

    /// <summary>Closes message boxes and takes rewards.</summary>
    static void Confirm()
    {
        var popups = CanvasHelper.Instanse!.DisplayArea.Object;
        if (popups.GetInChildren<SimpleMsgBox>() is { } box) Tap(Button(box, "confirm"));
        if (popups.GetInChildren<TaskReminder>() is { } banner) Tap(banner.RewardBox.Object.GetInChildren<Button>());
    }

    public void GoHome()
    {
        // Now and then the whole scene goes, as when the connection is lost.
        if (IsRestless && dice.Next(12) == 0)
        {
            phone.LoadAnew();
            phone.AwaitIcons();
        }
        phone.Until(() =>
        {
            Confirm();
            if (!Phone.Home.IsVisible) FrameStack.Backrack();
            return Phone.Home.IsVisible;
        });
    }

    public NpcInfo? TalkWith(int npcId) => phone.Wait(() => Player.Chat.GetNpcChatInfos(npcId));

    public IDialogueNode? NodeOf(NpcInfo talk) => TreeOf(talk.Tree).Item(talk.NodeId == 0 ? TreeOf(talk.Tree).InitialId : talk.NodeId);

    public DialogueTree TreeOf(string name)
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
