using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>The source format of guides, and the checks that keep a guide from stranding the player.</summary>
sealed class GuideFamily() : DialogueFamily("guide", typeof(IGuideNode))
{
    /// <summary>The focus name that the chat app gives the button of a friend request from <see cref="AddNpc"/>.</summary>
    const string AgreeFocus = "GuideAgree";

    /// <summary>A line of text is typed out and stays until the player taps.</summary>
    public override IReadOnlyList<Type> LineNodes => [typeof(ShowSay), typeof(WaitClick)];

    /// <summary>After the tap on the answer button, the call itself leads on.</summary>
    public override bool IsEnd(IDialogueNode node) => node is GuideStopNode || IsAnswerWait(node);

    public override bool HasNumberedEntries => false;

    public override bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) => node == typeof(GetCall);

    public override void SetDefaults(IDialogueNode node, string text)
    {
        if (node is ShowSay say && text != "") say.Time = DialogueMessageBox.TypingTime(text);
    }

    public override IReadOnlyList<Type> Tables => [typeof(NpcCfgs), typeof(CardCfgs), typeof(FoodCfgs)];

    public override void Validate(IDialogueGraph graph)
    {
        if (graph.Nodes[0] is not GuideStart) graph.Report(graph.Nodes[0], "a guide begins with <GuideStart/>: put it above this line");
        foreach (var node in graph.Nodes)
        {
            if (FindMistake(graph, node) is { } mistake) graph.Report(node, mistake);
            foreach (string name in FocusNames(node).Where(name => !IsKnownFocus(graph, name)))
                graph.Report(node, $"nothing has the focus name \"{name}\": use a GuideFoucsAble, an app icon such as App1, or a card");
        }
        if (graph.Nodes.LastOrDefault(node => Follow(graph, node, next => !Waits(next)).Contains(node)) is { } looping)
            graph.Report(looping, "this loop never waits for the player: add a wait node");
    }

    static string? FindMistake(IDialogueGraph graph, IDialogueNode node) => node switch
    {
        GetCall { AudioName: "" } => "a call needs its first line: write it between the tags",
        GetCall { AnswerId: 0 } => "a call needs an AnswerId: name the node that follows it",
        GetCall call when !LeadsToAnswerWait(graph, call) =>
            $"the first wait after a call must be a WaitClick with ClickFocus on {GuideCallIn.AnswerFocus} and InputId=\"end\"",
        GetCall call when !Follow(graph, call, _ => true).Any(next => next is GuideStopNode) =>
            "the guide never ends after this call: lead its AnswerId on to a node that ends it",
        WaitClick when IsAnswerWait(node) && !graph.Nodes.OfType<GetCall>().Any(call => FirstWait(graph, call) == node) =>
            "no call is ringing here: put a GetCall above",
        ShowSay { NextId: 0 } say when string.IsNullOrWhiteSpace(say.Branch1.ButtonName + say.Branch2.ButtonName) =>
            "this message has neither a next node nor a reply: give it one",
        ShowSay { NextId: > 0 } say when say.Branch1.ButtonName + say.Branch2.ButtonName != "" =>
            "a message with a next node shows no replies: remove NextId, and begin with Branch1",
        ShowSay say when LacksButton(say.Branch1) || LacksButton(say.Branch2) => "a reply without a text has no button: give it one",
        ShowFocus { FocusTargets.Count: > GuideSpotlight.MaxTargets } => $"at most {GuideSpotlight.MaxTargets} targets can be highlighted",
        TargetWaitNode { ClickType: InputType.DropFocus } => "only WaitEndDrag can wait for DropFocus: use ClickFocus or DragFocus",
        IWaitingInput { InputType: InputType.ClickAnyWhere, FocusName: not "" } =>
            "this target is ignored: say how to use it, with ClickType",
        IWaitingInput { InputType: not InputType.ClickFocus, CallBackNodeId: not 0 } =>
            "only ClickFocus holds a tap back: remove CallBackNode",
        IWaitingInput { CallBackNodeId: not 0 and var id } when !ComesAfter(graph, node, graph.Item(id)!) =>
            "the held-back tap is never delivered: name a CallBackNode that comes after this node",
        WaitClick { ClickType: InputType.ClickFocus } click when IsAppIcon(click.TargetName) =>
            "app icons open on release and ignore a click: use WaitPointerUp",
        WaitBeginDrag { ClickType: InputType.DragFocus } drag when FirstWait(graph, drag) is not WaitEndDrag =>
            "this drag never ends: the next wait must be a WaitEndDrag",
        WaitEndDrag { ClickType: InputType.DropFocus, BackId: 0 } =>
            "a drop in the wrong place leads nowhere: give it a BackId that leads to the WaitBeginDrag",
        RunScene { SceneName: "" } => "RunScene needs a SceneName",
        FinishGuide { GuideName: GuideNameEnum.Invalid or GuideNameEnum.End } => "FinishGuide needs the GuideName of a guide",
        CardOpWaitNode { WaitType: WaitingOpType.Invalid } or CardOpWaitNode { WaitCount: < 1 } =>
            "this waits for nothing: give it a WaitType and a WaitCount of at least 1",
        AddNpc npc when graph.Table<NpcCfgs>()[npc.NpcId] is null => $"there is no character {npc.NpcId} in NpcCfgs",
        _ => null,
    };

    static IEnumerable<string> FocusNames(IDialogueNode node) => node switch
    {
        ShowFocus { Show: true } show => show.FocusTargets,
        ShowDragOrClick { Show: true } hand => hand.Target2 == "" ? [hand.Target1] : [hand.Target1, hand.Target2],
        ShowOrHideFocus toggle => [toggle.Focus],
        WaitEndDrag { ClickType: InputType.DropFocus } drop => [drop.FieldTarget, drop.DragTarget],
        IWaitingInput { InputType: not InputType.ClickAnyWhere } wait => [wait.FocusName],
        _ => [],
    };

    static bool IsKnownFocus(IDialogueGraph graph, string name) =>
        graph.FocusMarkers.Contains(name)
        || IsAppIcon(name)
        || name == AgreeFocus && graph.Nodes.Any(node => node is AddNpc)
        || graph.Nodes.Any(node => node is ShowSystemNotice { Show: true } notice && notice.FocusName == name)
        || graph.Table<NpcCfgs>().Npcs.Keys.Any(id => name == $"Npc{id}")
        || graph.Table<FoodCfgs>().Table.Any(food => name == $"Food{food.Id}")
        || graph.Table<CardCfgs>().Table.Any(card => !card.IsFiller && card.Name == name.Split(CardFocusAble.Separator)[0]);

    static bool IsAppIcon(string name) => Enumerable.Range((int)AppType.Map, AppType.End - AppType.Map).Any(app => name == $"App{app}");

    static bool LacksButton(SayBranch reply) => reply.NextId != 0 && string.IsNullOrWhiteSpace(reply.ButtonName);

    static bool IsAnswerWait(IDialogueNode? node) =>
        node is WaitClick { ClickType: InputType.ClickFocus, TargetName: GuideCallIn.AnswerFocus, CallBackNode: 0, InputId: 0 };

    static bool LeadsToAnswerWait(IDialogueGraph graph, GetCall call) => IsAnswerWait(FirstWait(graph, call));

    static IDialogueNode? FirstWait(IDialogueGraph graph, IDialogueNode after)
    {
        var node = graph.Successors(after).FirstOrDefault();
        for (int steps = 0; node is not null && !Waits(node) && steps < graph.Nodes.Count; steps++)
            node = graph.Successors(node).FirstOrDefault();
        return node;
    }

    static bool ComesAfter(IDialogueGraph graph, IDialogueNode node, IDialogueNode later) =>
        later == node || Follow(graph, node, _ => true).Contains(later);

    static bool Waits(IDialogueNode node) => node is IWaitingInput or CardOpWaitNode or GetCall or ShowSay { NextId: 0 };

    /// <summary>All nodes that follow the start on paths through nodes that pass the filter.</summary>
    static HashSet<IDialogueNode> Follow(IDialogueGraph graph, IDialogueNode start, Func<IDialogueNode, bool> passes)
    {
        var found = new HashSet<IDialogueNode>();
        var pending = new Stack<IDialogueNode>([start]);
        while (pending.TryPop(out var node))
            foreach (var next in graph.Successors(node))
                if (passes(next) && found.Add(next)) pending.Push(next);
        return found;
    }
}
