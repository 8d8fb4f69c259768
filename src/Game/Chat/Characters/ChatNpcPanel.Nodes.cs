using Kelvarin.Game.NpcChat;

namespace Kelvarin.Game;

// What each node does in a chat.
partial class ChatNpcPanel : INpcChatHandler
{
    public async void HandleDialogues(Say node)
    {
        if (_chatRecords.Count > 0) await this.Delay(ChatCfg.SpeakingInterval, _pause);
        // Stored before the line appears, so that no restart shows it twice.
        if (node.NextId != 0) Talk.NodeId = node.NextId;
        _ = AudioManager.Play(AudioChannelType.Foreground, _receivedSound);
        AddRecord(NpcChatRecord.Of(node, Talk.NpcId, isNew: true));
        // Lines and replies come after a pause anyway. Everything else waits until this line can be read.
        if (_dialogueTree.Item(node.NextId) is not (Say or Branch)) await this.Delay(NpcChatHeadDialogItem.ArrivalSeconds, _pause);
        CurrentNodeId = node.NextId;
    }

    public async void HandleDialogues(Branch node)
    {
        await this.Delay(ChatCfg.SpeakingInterval, _pause);
        for (int i = 0; i < 2; i++) ReplyButton(i).SetText(node.GetChoies(i).Choise);
        _chooseBar.IsActive = true;
        ShowLastLine();
    }

    public async void HandleDialogues(Offline node)
    {
        Talk.OfflineTime = Gate.ServerTime + (int)node.Time;
        AddTip(ChatCfg.Str.OfflieMessage);
        await this.Delay(node.Time, _pause);
        Return(node);
    }

    /// <summary>The character is back.</summary>
    void Return(Offline node)
    {
        AddTip(ChatCfg.Str.LoginMessage);
        Talk.NodeId = node.NextId;
        // Only now: without the time, the same absence would begin again.
        Talk.OfflineTime = 0;
        ActCurrentNode(node.NextId);
    }

    public async void HandleDialogues(ActivationMission node)
    {
        var place = Here;
        var missions = Helper.getCfg<WishMissionCfgs>(AssetRoot);
        await Player.Current.WishMission.AddWishMissionP(node.MissionId);
        if (node.MissionId == ChatCfg.StartBaiWalkTask) PlayerPersistent.Current?.BaiWalk = true;
        await TaskReminder.Instance.ShowMessage(missions.NewTaskTopTip, missions.NewTaskBotTip, null);
        GoOn(place, node.NextId);
    }

    public async void HandleDialogues(CompleteMission node)
    {
        var place = Here;
        var missions = Helper.getCfg<WishMissionCfgs>(AssetRoot);
        var mission = missions[node.MissonId]!;
        // If the game was closed before the rewards were dismissed, this node runs once more, and there is nothing left to show.
        if (await Player.Current.WishMission.CompleteWishMission(node.MissonId, mission))
            await TaskReminder.Instance.ShowMessage(missions.CompleteTaskTopTip, missions.CompleteTaskBotTip, mission);
        GoOn(place, node.NextId);
    }

    public async void HandleDialogues(ActivationNpc node)
    {
        var place = Here;
        await Chat.AddNpcChatInfo(Helper.getCfg<NpcCfgs>(AssetRoot)[node.NpcId]!);
        GoOn(place, node.NextId);
    }

    public void HandleDialogues(NpcSendGift node)
    {
        var place = Here;
        var gift = Helper.getCfg<GiftItemCfg>(AssetRoot)[node.GiftId]!;
        SimpleMsgBox.Instance.DisplayNpcSendGift(gift.Icon.LoadSprite(AssetRoot), gift.Name, () =>
        {
            // The gift first: if the services end in between, the character offers it again.
            Chat.NpcSendGift(node.GiftId);
            GoOn(place, node.NextId);
        });
    }

    public void HandleDialogues(SwitchTree node)
    {
        if (node.TreeName == Talk.Tree) Talk.NodeId = node.NodeId;
        else SwitchToDialog(node.TreeName, node.NodeId);
        ActCurrentNode(Talk.NodeId);
    }

    public async void HandleDialogues(UnlockApp node)
    {
        var place = Here;
        Player.Current.AppSets.UnLockApp(node.AppType);
        var app = Helper.getCfg<AppCfgs>(AssetRoot)[(int)node.AppType]!;
        await SimpleMsgBox.Instance.DisplayUnlockApp(app, ChatCfg.Str.UnlockAppTitle);
        GoOn(place, node.NextId);
    }

    public async void HandleDialogues(CreateUI node)
    {
        var place = Here;
        var shown = node.Prefab.Trim().LoadGameObject(AssetRoot).Copy(CanvasHelper.Instanse!.DisplayArea.Object);
        shown.IsActive = true;
        _ = AudioManager.Play(AudioChannelType.Mutex, ChatCfg.BaiYellAudio);
        // Its own timer, so that it disappears even if the chat app has been closed.
        await shown.Transform.Delay(ChatCfg.BaiYellDuration);
        shown.Destroy();
        GoOn(place, node.NextId);
    }

    public void HandleDialogues(CheckGuide node)
    {
        Talk.NodeId = node.NextId;
        GuideManager.CheckGuide([node.NameEnum]);
    }

    public void HandleDialogues(CompleteGuide node)
    {
        Player.Current.Guides[node.NameEnum] = true;
        CurrentNodeId = node.NextId;
    }

    /// <summary>The talk rests here: this node is for calls.</summary>
    public void HandleDialogues(ChatProcessCheck node) { }

    public void HandleDialogues(Idle node)
    {
        AddOfflineTip();
        if (Chat.BeginStep(Talk))
        {
            AddTip(ChatCfg.Str.LoginMessage);
            SwitchToDialog(Talk.Tree, Talk.NodeId);
            ActCurrentNode(Talk.NodeId);
        }
        else if (node.ShowGift) _sendGiftWidget.DisplayGiftsForNpc(Talk.NpcId);
    }

    /// <summary>A node of a conversation, for steps that go on while the screen is closed or shows another conversation.</summary>
    readonly record struct Place(NpcInfo Talk, string Tree, int NodeId)
    {
        public bool IsCurrent => Talk.Tree == Tree && Talk.NodeId == NodeId;
    }

    Place Here => new(Talk, Talk.Tree, Talk.NodeId);

    /// <summary>Leaves a node, unless the talk has left it meanwhile.</summary>
    void GoOn(Place from, int nextId)
    {
        if (!from.IsCurrent || Player.Instance is null) return;
        if (IsDestroyed || from.Talk != _npcInfo) from.Talk.NodeId = nextId;
        else ActCurrentNode(nextId);
    }
}
