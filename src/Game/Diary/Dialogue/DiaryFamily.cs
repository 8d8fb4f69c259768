/*
 * Checks the diary's talks while the content is built, so that mistakes fail there and not in
 * front of the player. Validate looks at the first node, then at each node by itself through
 * FindMistake, and last at loops. Loops and the lines after a Transport are found with Follow,
 * which walks the graph up to the nodes where Waits holds. Ends, Speaks and Waits have to agree
 * with what the handlers in Npc do.
 */
using INode = Kelvarin.Game.IDialogueNode;

namespace Script.UI.Diary.Dialogue;

/// <summary>The source format of the diary's talks, and the checks that keep a talk from freezing the player.</summary>
sealed class DiaryFamily() : DialogueFamily("diary", typeof(IDialogueNode))
{
    /// <summary>What fits into the talk frame.</summary>
    const int MaxLineLength = 26;

    public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

    public override bool IsEnd(INode node) => Ends(node);

    /// <summary>
    /// FindMistake reads these five. A check that reads another table needs it here too, or a
    /// change of that table wouldn't compile the talks again.
    /// </summary>
    public override IReadOnlyList<Type> Tables =>
    [
        typeof(BabelTowerCfgs), typeof(PinballBossCfgs), typeof(DiaryAreaCfgs), typeof(DiaryActorCfgs), typeof(DiaryTaskCfgs),
    ];

    public override void Validate(IDialogueGraph graph)
    {
        // Npc goes back to the initial node after DiaryEnd, after a fault and when a saved id is
        // gone, so that node has to choose by the state of the missions.
        if (graph.Nodes[0] is not CheckMissionEnter)
            graph.Report(graph.Nodes[0], "a graph begins with <CheckMissionEnter>, to which its talks return: put one above this line");
        foreach (var node in graph.Nodes)
            if (FindMistake(graph, node) is { } mistake) graph.Report(node, mistake);
        // A node that reaches itself without a wait would make ExecuteDialogue call itself without
        // end. Only the last such node in the source is reported: where a Jump leads back to the
        // hub at the top, both are in the loop, and the Jump is named.
        if (graph.Nodes.LastOrDefault(node => Follow(graph, node, Waits).Contains(node)) is { } looping)
            graph.Report(looping, "this loop never waits for the player: put a line into it");
    }

    /// <summary>
    /// The first arm that matches wins, so a node gets one message at a time and the order counts:
    /// an id is looked up before a later arm relies on it. A line of 26 characters passes, one of
    /// 27 doesn't.
    /// </summary>
    static string? FindMistake(IDialogueGraph graph, INode node) => node switch
    {
        StopDialogue { NextId: 0 } => "the character would never speak again: name the node where the next talk begins, as NextId",
        OpenBabelTower tower when graph.Table<BabelTowerCfgs>()[tower.TowerID] is null => $"there is no tower {tower.TowerID}",
        OpenPinball pinball when graph.Table<PinballBossCfgs>()[pinball.BossId] is null => $"there is no boss {pinball.BossId}",
        OpenBabelTower { Success: 0 } or OpenBabelTower { Failure: 0 } or OpenBabelTower { NextId: 0 }
            or OpenPinball { Success: 0 } or OpenPinball { Failure: 0 } or OpenPinball { NextId: 0 } =>
            "a game needs Success, Failure and, for a player who quits in there, NextId",
        OpenBabelTower { ForceAutoDialogue: false } or OpenPinball { ForceAutoDialogue: false } =>
            "the player comes back and nobody speaks: leave ForceAutoDialogue on",
        Say { Content: "" } => "this line is empty",
        Say say when say.Content.Length > MaxLineLength => $"this line is longer than {MaxLineLength} characters: split it",
        Say say when !IsActor(graph, say.Actor) => NoActor(say.Actor),
        PlayEffect effect when !IsActor(graph, effect.Actor) => NoActor(effect.Actor),
        PlayAnimation animation when !IsActor(graph, animation.Actor) => NoActor(animation.Actor),
        ActivationMission { MissionId: var id } when !IsMission(graph, id) => NoMission(id),
        CompleteMission { MissionId: var id } when !IsMission(graph, id) => NoMission(id),
        CheckMissionEnter hub when hub.Checks.Find(check => !IsKnown(graph, check)) is { } check => NoMission(check.MissionId),
        ActivationMission { MissionId: var id } when StartedBy(graph, id) is { } former =>
            $"mission {id} starts when {former.Id} is done, and two main missions can't run at once: remove this node",
        Transport transport when !Array.Exists(graph.Table<DiaryAreaCfgs>().Table, area => area.Name == transport.Name) =>
            $"there is no area \"{transport.Name}\"",
        Transport { PreTaskId: > 0 and var id } when !IsMission(graph, id) => NoMission(id),
        Transport { PreTaskId: > 0, Failure: 0 } => "before that mission is done, this leads nowhere: give it a Failure",
        Transport { Success: > 0 and var next } when SpeaksFrom(graph, next) =>
            "the player has left by then, which ends the talk: move the lines after this node above it",
        _ => null,
    };

    static string NoActor(string name) => $"there is no actor \"{name}\": use {DiaryScene.PlayerName} or a name from DiaryActorCfgs";
    static string NoMission(int id) => $"there is no mission {id} in DiaryTaskCfgs";

    /// <summary>
    /// Needed in the build because Npc tolerates a missing actor: it speaks the line itself, and
    /// skips the effect or animation.
    /// </summary>
    static bool IsActor(IDialogueGraph graph, string name) =>
        name == DiaryScene.PlayerName || Array.Exists(graph.Table<DiaryActorCfgs>().Table, actor => actor.Name == name);

    /// <summary>
    /// For DialogueDone the id belongs to a BranchEnd, so it needs no entry in the table.
    /// </summary>
    static bool IsKnown(IDialogueGraph graph, CheckMissionEnter.Check check) =>
        check.Type == CheckMissionEnter.CheckType.DialogueDone || IsMission(graph, check.MissionId);

    static bool IsMission(IDialogueGraph graph, int id) => graph.Table<DiaryTaskCfgs>()[id] is not null;

    /// <summary>
    /// If task 4 has NextId 5, this returns task 4 for mission 5, and null for a mission that no
    /// task leads to.
    /// </summary>
    static DiaryTaskCfg? StartedBy(IDialogueGraph graph, int missionId) =>
        Array.Find(graph.Table<DiaryTaskCfgs>().Table, task => task.NextId == missionId);

    /// <summary>
    /// Follow leaves out its start, so the first node is tested separately. Transport, BranchEnd,
    /// Say gives true. Transport, StopDialogue gives false, even if a line follows the stop, since
    /// that belongs to the next talk.
    /// </summary>
    static bool SpeaksFrom(IDialogueGraph graph, int id) =>
        graph.Item(id) is { } first && (Speaks(first) || (!Waits(first) && Follow(graph, first, Waits).Any(Speaks)));

    static bool Ends(INode node) => node is StopDialogue or DiaryEnd or OpenBabelTower or OpenPinball;

    /// <summary>Whether the talk shows something here and goes on after it.</summary>
    static bool Speaks(INode node) => node is Say or PlayEffect { Block: true };

    /// <summary>Whether the walk through the graph rests here until the player or the time moves it on.</summary>
    static bool Waits(INode node) => Speaks(node) || Ends(node);

    /// <summary>All nodes that are reached from the start without passing one of the barriers, and those barriers.</summary>
    static HashSet<INode> Follow(IDialogueGraph graph, INode start, Predicate<INode> isBarrier)
    {
        var found = new HashSet<INode>();
        if (isBarrier(start)) return found;
        var pending = new Stack<INode>([start]);
        // Add refuses a node that was found before, so the walk ends even in a loop. Barriers are
        // added but not pushed. The start is in the result only if a path leads back to it, which
        // is how Validate recognizes a loop.
        while (pending.TryPop(out var node))
            foreach (var next in graph.Successors(node))
                if (found.Add(next) && !isBarrier(next)) pending.Push(next);
        return found;
    }
}
