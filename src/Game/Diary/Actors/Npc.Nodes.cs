/*
 * Carries out the steps of a character's talk. ExecuteDialogue looks up the node at the saved id,
 * and the node calls back the HandleDialogue overload for its class. An overload that needn't wait
 * does its work and calls ExecuteDialogue with the next id, so a chain of nodes runs as nested
 * calls until a line, a blocking effect, a game or an end. StartDialogue has to load _dialogueTree
 * before the first call.
 */
using Script.UI.Diary.Dialogue;

namespace Script.UI.Diary;

partial class Npc : IDialogueActor
{
    /// <summary>Runs a node. 0 ends the run, but not the talk.</summary>
    /// <param name="update">Makes it the node at which the talk resumes.</param>
    public void ExecuteDialogue(int nodeId, bool update)
    {
        State = DialogueState.Talking;
        if (nodeId == 0) return;
        if (update) _npc.DialogueNodeId = nodeId;
        // The saved id decides what runs. Without update, nodeId only serves for the test for 0,
        // so callers pass the saved id itself.
        int current = _npc.DialogueNodeId;
        try
        {
            if (_dialogueTree!.Item(current) is not Dialogue.IDialogueNode node)
                throw new InvalidOperationException($"{_npc.DialogueTree} has no node {current}");
            node.ExecuteDialogue(this);
        }
        catch (Exception e)
        {
            // Otherwise the player could never move again, and would meet the same fault at each visit.
            Log.Exception(e, $"The talk of {Name} at node {current}");
            _npc.DialogueNodeId = _dialogueTree!.InitialId;
            StopDialogue();
        }
    }

    public void HandleDialogue(ActivationMission node)
    {
        DiaryPersistent.Instance.ActivationMission(node.MissionId, DiaryScene.Current.GetTaskCfg(node.MissionId)!);
        ExecuteDialogue(node.NextId, true);
    }

    /// <summary>
    /// MissionId is here a key among this character's finished branches, the one that a
    /// DialogueDone check asks for.
    /// </summary>
    public void HandleDialogue(BranchEnd node)
    {
        _npc.BranchCompleted(node.MissionId);
        ExecuteDialogue(node.NextId, true);
    }

    /// <summary>
    /// The first check that holds wins, even with a NextId of 0: ?? only replaces a missing check,
    /// so the run then ends and DefaultNextId isn't used.
    /// </summary>
    public void HandleDialogue(CheckMissionEnter node) =>
        ExecuteDialogue(node.Checks.Find(Holds)?.NextId ?? node.DefaultNextId, true);

    bool Holds(CheckMissionEnter.Check check)
    {
        var status = DiaryPersistent.Instance.GetTaskStatus(check.MissionId);
        return check.Type switch
        {
            CheckMissionEnter.CheckType.None => status == NetMsg.Journal.MissionStatus.None,
            CheckMissionEnter.CheckType.Running => status == NetMsg.Journal.MissionStatus.Running,
            CheckMissionEnter.CheckType.MissionDone => status == NetMsg.Journal.MissionStatus.Done,
            CheckMissionEnter.CheckType.DialogueDone => _npc.CheckBranchCompleted(check.MissionId),
            _ => false,
        };
    }

    public void HandleDialogue(CompleteMission node)
    {
        DiaryScene.Current.CompleteMission(node.MissionId);
        ExecuteDialogue(node.NextId, true);
    }

    public void HandleDialogue(DiaryEnd node)
    {
        // Whoever comes back later is greeted, instead of seeing the end once more.
        _npc.DialogueNodeId = _dialogueTree!.InitialId;
        DiaryScene.Current.DiaryEnd();
    }

    public void HandleDialogue(OpenBabelTower node)
    {
        var onGameEnd = HandOver(node.NextId, node.Success, node.Failure, node.ForceAutoDialogue);
        Script.UI.BabelTowers.BabelTower.Open(node.TowerID, onGameEnd);
    }

    public void HandleDialogue(OpenPinball node)
    {
        Kelvarin.Game.Pinball.Manager.BossId = node.BossId;
        Kelvarin.Game.Pinball.Manager.OnGameEnd = HandOver(node.NextId, node.Success, node.Failure, node.ForceAutoDialogue);
        LoadScene.Load(LoadScene.Pinball);
    }

    /// <summary>Prepares the talk for a game. Returns what the game calls at its end.</summary>
    Action<bool> HandOver(int nextId, int success, int failure, bool forceAutoDialogue)
    {
        var back = DiaryScene.Current.GetBackRececord();
        var npc = _npc;
        // Set before the game opens, so a player who quits resumes at NextId. With NextId 5,
        // Success 8 and Failure 0, a win moves the id to 8 and a loss leaves it at 5.
        npc.DialogueNodeId = nextId;
        // Lets OnContactBegin start the talk without the action key. StartDialogue clears it, so
        // it works once.
        npc.AutoDialogue = forceAutoDialogue;
        return isWin =>
        {
            int next = isWin ? success : failure;
            if (next != 0) npc.DialogueNodeId = next;
            npc.SyncDirty();
            DiaryScene.OpenInfo = back;
            LoadScene.Load(back.DiaryCfg.Scene);
        };
    }

    public void HandleDialogue(PlayAnimation node)
    {
        DiaryScene.Current.GetActor(node.Actor)?.PlayAnimation(node.Parameter, node.Trigger, node.Value);
        ExecuteDialogue(node.NextId, true);
    }

    public async void HandleDialogue(PlayEffect node)
    {
        var actor = DiaryScene.Current.GetActor(node.Actor);
        if (actor is not null) await actor.PlayEffect(node.Effect, node.Duration, node.Block).While(this);
        // The player may have left meanwhile.
        if (State == DialogueState.Talking) ExecuteDialogue(node.NextId, true);
    }

    public void HandleDialogue(Say node)
    {
        // Reset before the line is shown: afterwards, it could wipe out a SayCompleted that has
        // already come, and the action key would no longer lead on. The saved id stays at this
        // line until that key is pressed, so a player who leaves sees the line again.
        _isSayCompleted = false;
        State = DialogueState.WaitSayComplete;
        _nextId = node.NextId;
        // A character who has just left still has its line.
        (DiaryScene.Current.GetActor(node.Actor) ?? this).Say(this, node);
    }

    public void HandleDialogue(Jump node) => ExecuteDialogue(node.NodeId, true);

    public void HandleDialogue(Transport node)
    {
        // With PreTaskId 7, a mission 7 that is still running leads to Failure, and the player
        // isn't moved.
        bool isAllowed = node.PreTaskId == 0
            || DiaryPersistent.Instance.GetTaskStatus(node.PreTaskId) == NetMsg.Journal.MissionStatus.Done;
        if (isAllowed)
        {
            DiaryScene.Current.Transport(node.Name, node.Position.X, node.Position.Y, node.ActivePointId);
            if (!string.IsNullOrWhiteSpace(node.BGM)) DiaryScene.Current.PlayMusic(node.BGM);
        }
        ExecuteDialogue(isAllowed ? node.Success : node.Failure, true);
    }

    public void HandleDialogue(StopDialogue node)
    {
        // ExecuteDialogue has already saved this node's own id. With a NextId of 0 it would stay,
        // and the next talk would stop at once; DiaryFamily refuses that in the build.
        if (node.NextId != 0) _npc.DialogueNodeId = node.NextId;
        StopDialogue();
    }
}
