namespace Script.UI.Diary.Dialogue;

/// <summary>A step of a character's talk.</summary>
public interface IDialogueNode : Kelvarin.Game.IDialogueNode
{
    /// <summary>Calls the <c>HandleDialogue</c> overload for the node's own class.</summary>
    void ExecuteDialogue(IDialogueActor actor);
}

/// <summary>Gives each node of a talk its effect.</summary>
public interface IDialogueActor
{
    void HandleDialogue(ActivationMission node);
    void HandleDialogue(BranchEnd node);
    void HandleDialogue(CheckMissionEnter node);
    void HandleDialogue(CompleteMission node);
    void HandleDialogue(DiaryEnd node);
    void HandleDialogue(OpenBabelTower node);
    void HandleDialogue(OpenPinball node);
    void HandleDialogue(PlayAnimation node);
    void HandleDialogue(PlayEffect node);
    void HandleDialogue(Say node);
    void HandleDialogue(Jump node);
    void HandleDialogue(Transport node);
    void HandleDialogue(StopDialogue node);
}

/// <summary>Starts a mission; one that has been started before stays as it is.</summary>
[StoredName("DiaryActivationMission")]
public sealed partial class ActivationMission : IDialogueNode
{
    [Stored] public int MissionId;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Remembers, for this character only, that a part of its talk is over.</summary>
[StoredName("DiaryBranchEnd")]
public sealed partial class BranchEnd : IDialogueNode
{
    [Stored] public int MissionId;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Leads on by the state of the missions; the first check that holds counts.</summary>
[StoredName("DiaryCheckMissionEnter")]
public sealed partial class CheckMissionEnter : IDialogueNode
{
    /// <summary>The state of the mission, or for <see cref="DialogueDone"/> a <see cref="BranchEnd"/> of this character.</summary>
    public enum CheckType { None, Running, MissionDone, DialogueDone }

    [StoredName("DiaryMissionCheck")]
    public sealed partial class Check
    {
        [Stored] public int MissionId;
        [Stored] public CheckType Type;
        [Stored, NodeOutput] public int NextId;
    }

    [Stored] public List<Check> Checks = [];
    [Stored, NodeOutput] public int DefaultNextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Completes a mission: characters come and go, and the next mission starts.</summary>
[StoredName("DiaryCompleteMission")]
public sealed partial class CompleteMission : IDialogueNode
{
    [Stored] public int MissionId;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>The diary has been read to its end.</summary>
[Stored, StoredName("DiaryEnd")]
public sealed partial class DiaryEnd : IDialogueNode
{
    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Opens the tower. The talk goes on at <see cref="NextId"/> if the player quits the game in there.</summary>
[StoredName("DiaryOpenBabelTower")]
public sealed partial class OpenBabelTower : IDialogueNode
{
    /// <summary>The character speaks by itself when the player is back.</summary>
    [Stored] public bool ForceAutoDialogue = true;
    [Stored] public int TowerID;
    [Stored, NodeOutput] public int Success;
    [Stored, NodeOutput] public int Failure;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Opens a round of pinball, like <see cref="OpenBabelTower"/>.</summary>
[StoredName("DiaryOpenPinball")]
public sealed partial class OpenPinball : IDialogueNode
{
    [Stored] public int BossId;

    /// <inheritdoc cref="OpenBabelTower.ForceAutoDialogue"/>
    [Stored] public bool ForceAutoDialogue = true;
    [Stored, NodeOutput] public int Success;
    [Stored, NodeOutput] public int Failure;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Fires an animator's trigger, or sets its bool.</summary>
[StoredName("DiaryPlayAnimation")]
public sealed partial class PlayAnimation : IDialogueNode
{
    [Stored] public string Actor = "";
    [Stored] public string Parameter = "";
    [Stored] public bool Trigger;
    [Stored] public bool Value;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Shows one of an actor's effects.</summary>
[StoredName("DiaryPlayEffect")]
public sealed partial class PlayEffect : IDialogueNode
{
    [Stored] public string Actor = "";
    [Stored] public string Effect = "";

    /// <summary>In seconds.</summary>
    [Stored] public float Duration;

    /// <summary>The talk waits for the end of the effect.</summary>
    [Stored] public bool Block;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>A line, which is typed out and waits for the action key.</summary>
[StoredName("DiarySay")]
public sealed partial class Say : IDialogueNode
{
    [Stored] public string Actor = "";
    [Stored, Sprite] public string Head = "";
    [Stored, NodeText] public string Content = "";
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

[StoredName("DiaryJump")]
public sealed partial class Jump : IDialogueNode
{
    [Stored, NodeOutput] public int NodeId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Takes the player to a place, unless a mission that must be done first isn't.</summary>
[StoredName("DiaryTransport")]
public sealed partial class Transport : IDialogueNode
{
    [StoredName("DiaryTransportTarget")]
    public sealed partial class Point
    {
        [Stored] public float X;
        [Stored] public float Y;
    }

    /// <summary>0 for none.</summary>
    [Stored] public int PreTaskId;
    [Stored] public Point Position = new();

    /// <summary>Empty to let the music play on.</summary>
    [Stored, Sound] public string BGM = "";

    /// <summary>The name of an area.</summary>
    [Stored] public string Name = "";

    /// <summary>The transport point that can be entered from now on; 0 for none.</summary>
    [Stored] public int ActivePointId;
    [Stored, NodeOutput] public int Success;
    [Stored, NodeOutput] public int Failure;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}

/// <summary>Ends the talk. The next one begins at <see cref="NextId"/>.</summary>
[StoredName("DiaryStopDialogue")]
public sealed partial class StopDialogue : IDialogueNode
{
    [Stored, NodeOutput] public int NextId;

    public void ExecuteDialogue(IDialogueActor actor) => actor.HandleDialogue(this);
}
