namespace Kelvarin.Game.NpcChat;

/// <summary>The source format of talks in the chat app, and the checks that keep them from stranding the player.</summary>
sealed class ChatFamily() : DialogueFamily("chat", typeof(INpcChatNode))
{
    public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

    public override bool IsEnd(IDialogueNode node) => node is Idle or SwitchTree or ChatProcessCheck;

    public override bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) =>
        node == typeof(Say) && attributes.GetValueOrDefault(nameof(Say.Type)) == nameof(ContentType.Voice);

    public override IReadOnlyList<Type> Tables =>
        [typeof(NpcCfgs), typeof(WishMissionCfgs), typeof(GiftItemCfg), typeof(ChatProcessCheckCfgs)];

    public override void Validate(IDialogueGraph graph)
    {
        if (graph.Nodes[0] is not Say) graph.Report(graph.Nodes[0], "a chat begins with a line of the character: put one above");
        foreach (var node in graph.Nodes)
            if (FindMistake(graph, node) is { } mistake) graph.Report(node, mistake);
        StoryGraphs.ValidateReplies(graph, StoryGraphs.ButtonLength);
        StoryGraphs.ValidateEntries(graph, NpcType.Chat);
        // The history is rebuilt from the graph and one recorded reply for each choice.
        if (graph.Nodes.OfType<Branch>().LastOrDefault(choice => LeadsBackTo(graph, choice)) is { } repeated)
            graph.Report(repeated, "a reply leads back to this choice, which can be made only once: write a new choice further down");
    }

    static string? FindMistake(IDialogueGraph graph, IDialogueNode node) => node switch
    {
        Say { Content: "" } => "this line is empty: write its text between the tags",
        Say { Type: ContentType.Url } url when WebPage.Parse(url.Content) is null =>
            "this is no web address: begin it with https:// or http://",
        Say { Type: ContentType.Picture } picture when !graph.HasSprite(picture.Content) => $"there is no picture \"{picture.Content}\"",
        Offline { Time: < 1 } => "the character is not away at all: give the node a Time in seconds",
        SwitchTree jump when jump.TreeName == graph.Name => "the talk is already in this graph: lead the node above to its next one",
        SwitchTree jump when !graph.HasNode(jump.TreeName, jump.NodeId) => $"{jump.TreeName} has no node {jump.NodeId}",
        ActivationNpc npc when graph.Table<NpcCfgs>()[npc.NpcId] is not { Type: NpcType.Chat } =>
            $"character {npc.NpcId} has no chat: add a row of type Chat to NpcCfgs",
        ActivationMission { MissionId: var id } when graph.Table<WishMissionCfgs>()[id] is null => NoMission(id),
        CompleteMission { MissonId: var id } when graph.Table<WishMissionCfgs>()[id] is null => NoMission(id),
        NpcSendGift { GiftId: var id } when graph.Table<GiftItemCfg>()[id] is null => $"there is no gift {id} in GiftItemCfg",
        NpcSendGift { GiftId: var id } when graph.Table<GiftItemCfg>()[id]!.ActiveDialog == graph.Name =>
            "this gift would lead back into this graph: set another ActiveDialog in GiftItemCfg",
        CreateUI { Prefab: "" } => "CreateUI needs the name of a template: set Prefab",
        UnlockApp { AppType: NetMsg.App.AppType.Invalid or NetMsg.App.AppType.End } => "UnlockApp needs the AppType of an app",
        CheckGuide { NameEnum: GuideNameEnum.Invalid or GuideNameEnum.End }
            or CompleteGuide { NameEnum: GuideNameEnum.Invalid or GuideNameEnum.End } => "this needs the NameEnum of a guide",
        ChatProcessCheck check => StoryGraphs.FindMistake(graph, check),
        _ => null,
    };

    static string NoMission(int id) => $"there is no mission {id} in WishMissionCfgs";

    static bool LeadsBackTo(IDialogueGraph graph, Branch choice)
    {
        var found = new HashSet<IDialogueNode>();
        var pending = new Stack<IDialogueNode>([choice]);
        while (pending.TryPop(out var node))
            foreach (var next in graph.Successors(node))
                if (found.Add(next)) pending.Push(next);
        return found.Contains(choice);
    }
}

/// <summary>The source format of calls with story characters, whose lines are all spoken.</summary>
sealed class CallFamily() : DialogueFamily("call", typeof(INpcChatNode))
{
    public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

    public override bool Allows(Type node) =>
        node == typeof(Say) || node == typeof(Branch) || node == typeof(ChatProcessCheck) || node == typeof(Idle);

    public override bool IsEnd(IDialogueNode node) => node is Idle or ChatProcessCheck;

    public override bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) => node == typeof(Say);

    public override IReadOnlyList<Type> Tables => [typeof(NpcCfgs), typeof(GiftItemCfg), typeof(ChatProcessCheckCfgs)];

    public override void Validate(IDialogueGraph graph)
    {
        foreach (var line in graph.Nodes.OfType<Say>().Where(line => line.Content == ""))
            graph.Report(line, "this line is empty: write its text between the tags");
        foreach (var check in graph.Nodes.OfType<ChatProcessCheck>())
            if (StoryGraphs.FindMistake(graph, check) is { } mistake) graph.Report(check, mistake);
        StoryGraphs.ValidateReplies(graph, StoryGraphs.ButtonLength);
        StoryGraphs.ValidateEntries(graph, NpcType.Phone);
    }
}

/// <summary>The source format of talks with the wish robot: a line, two replies, a line, and so on.</summary>
sealed class WishFamily() : DialogueFamily("wish", typeof(INpcChatNode))
{
    public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

    /// <summary>A talk always begins at its first node.</summary>
    public override bool HasNumberedEntries => false;

    public override bool Allows(Type node) => node == typeof(Say) || node == typeof(Branch);

    public override bool IsEnd(IDialogueNode node) => node is Say { NextId: 0 };

    public override void Validate(IDialogueGraph graph)
    {
        if (graph.Nodes[0] is not Say) graph.Report(graph.Nodes[0], "a wish begins with a line of the robot: put one above");
        foreach (var node in graph.Nodes)
            if (FindMistake(graph, node) is { } mistake) graph.Report(node, mistake);
        StoryGraphs.ValidateReplies(graph);
    }

    static string? FindMistake(IDialogueGraph graph, IDialogueNode node) => node switch
    {
        Say { Content: "" } => "this line is empty: write its text between the tags",
        Say { Type: not ContentType.Text } => "the robot only writes text: remove Type",
        Say when graph.Successors(node).Any(next => next is Say) =>
            "the robot says one line at a time: put a Branch below this one, or write both as one line",
        Branch when graph.Successors(node).Any(next => next is Branch) => "the robot answers each reply: put a line between these choices",
        _ => null,
    };
}

/// <summary>Checks that hold for every kind of talk.</summary>
static class StoryGraphs
{
    /// <summary>The characters that fit on a reply's button.</summary>
    public const int ButtonLength = 10;

    public static void ValidateReplies(IDialogueGraph graph, int maxLength = int.MaxValue)
    {
        foreach (var choice in graph.Nodes.OfType<Branch>())
        {
            string[] replies = [choice.Branches1.Choise, choice.Branches2.Choise];
            if (replies.Any(string.IsNullOrWhiteSpace))
                graph.Report(choice, "a choice needs two replies: write Branches1 and Branches2");
            if (replies.FirstOrDefault(reply => reply.Length > maxLength) is { } reply)
                graph.Report(choice, $"\"{reply}\" doesn't fit on its button: use at most {maxLength} characters");
        }
    }

    public static string? FindMistake(IDialogueGraph graph, ChatProcessCheck check) =>
        graph.Table<ChatProcessCheckCfgs>()[check.CheckId] is null ? $"there is no row {check.CheckId} in ChatProcessCheckCfgs" : null;

    /// <summary>Checks that the tables use this graph for the right characters, and enter it at nodes that it has.</summary>
    public static void ValidateEntries(IDialogueGraph graph, NpcType speaker)
    {
        var npcs = graph.Table<NpcCfgs>();
        var moves = graph.Table<ChatProcessCheckCfgs>().Table.SelectMany(row => row.Operations.OfType<ModifyProcess>());
        Entry[] entries =
        [
            .. npcs.Npcs.Values.Select(npc => new Entry(nameof(NpcCfgs), npc.Id, npc.Tree, npc.NodeId)),
            .. graph.Table<GiftItemCfg>().Table
                .Select(gift => new Entry(nameof(GiftItemCfg), gift.ReciverId, gift.ActiveDialog, gift.NodeId)),
            .. moves.Select(move => new Entry(nameof(ChatProcessCheckCfgs), move.NpcId, move.Tree, move.NodeId)),
        ];
        foreach (var (table, npcId, _, nodeId) in entries.Where(entry => entry.Tree == graph.Name))
        {
            if (nodeId != 0 && graph.Item(nodeId) is null)
                graph.Report(graph.Nodes[0], $"{table} leads to node {nodeId}, which this graph lacks: give that node the id {nodeId}");
            if (npcs[npcId] is { } npc && npc.Type != speaker)
                graph.Report(graph.Nodes[0], $"{table} uses this graph for {npc.Name}, who is of type {npc.Type}: it needs type {speaker}");
        }
    }

    /// <summary>A table row that puts a character at a node.</summary>
    readonly record struct Entry(string Table, int NpcId, string Tree, int NodeId);
}
