using NetMsg.App;

namespace Kelvarin.Game.NpcChat;

/// <summary>A step in a talk with a story character: a chat, a call or a wish.</summary>
public interface INpcChatNode : IDialogueNode
{
    /// <summary>Returns 0 where the path ends.</summary>
    /// <param name="index">The player's choice; only <see cref="Branch"/> and <see cref="ChatProcessCheck"/> look at it.</param>
    int GetNextId(int index);

    /// <summary>Calls the <c>HandleDialogues</c> overload for the node's own class. The handler decides when to go on.</summary>
    void Execute(INpcChatHandler actor);

    /// <summary>Whether nothing more happens here until the player replies, or does something elsewhere.</summary>
    bool WaitsForPlayer => false;
}

/// <summary>Gives each node its effect.</summary>
public interface INpcChatHandler
{
    void HandleDialogues(ActivationMission node);
    void HandleDialogues(ActivationNpc node);
    void HandleDialogues(CompleteMission node);
    void HandleDialogues(Offline node);
    void HandleDialogues(Say node);
    void HandleDialogues(NpcSendGift node);
    void HandleDialogues(SwitchTree node);
    void HandleDialogues(UnlockApp node);
    void HandleDialogues(Branch node);
    void HandleDialogues(CreateUI node);
    void HandleDialogues(ChatProcessCheck node);
    void HandleDialogues(CheckGuide node);
    void HandleDialogues(CompleteGuide node);
    void HandleDialogues(Idle node);
}

/// <summary>Starts a wish mission and reminds the player of it.</summary>
public sealed partial class ActivationMission : INpcChatNode
{
    [Stored] public int MissionId;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Makes another character a contact.</summary>
public sealed partial class ActivationNpc : INpcChatNode
{
    [Stored] public int NpcId;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Offers two replies.</summary>
[StoredName("ChatBranch")]
public sealed partial class Branch : INpcChatNode
{
    [Stored] public Choises Branches1 = new(), Branches2 = new();

    [StoredName("ChatChoises")]
    public sealed partial class Choises
    {
        [Stored, NodeText] public string Choise = "";
        [Stored, NodeOutput] public int NextId;
    }

    public bool WaitsForPlayer => true;

    public Choises GetChoies(int index) => index != 0 ? Branches2 : Branches1;
    public int GetNextId(int index) => GetChoies(index).NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Ends a call and lets the story go on.</summary>
public sealed partial class ChatProcessCheck : INpcChatNode
{
    /// <summary>The row of <see cref="ChatProcessCheckCfgs"/>.</summary>
    [Stored] public int CheckId;

    public bool WaitsForPlayer => true;

    public int GetNextId(int index) => index;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Starts a guide. The chat goes on when it is opened again.</summary>
public sealed partial class CheckGuide : INpcChatNode
{
    [Stored] public GuideNameEnum NameEnum;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Marks a guide as done.</summary>
public sealed partial class CompleteGuide : INpcChatNode
{
    [Stored] public GuideNameEnum NameEnum;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Completes a wish mission and gives its rewards.</summary>
[StoredName("ChatCompleteMission")]
public sealed partial class CompleteMission : INpcChatNode
{
    [Stored] public int MissonId;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Shows a template over the screen for a moment.</summary>
public sealed partial class CreateUI : INpcChatNode
{
    [Stored] public string Mod = "";
    [Stored, Template] public string Prefab = "";
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>The talk rests here, until the character has something new to tell or gets a present. A call ends.</summary>
[StoredName("ChatIdle")]
public sealed partial class Idle : INpcChatNode
{
    /// <summary>Offers to give the character a present.</summary>
    [Stored] public bool ShowGift;

    public bool WaitsForPlayer => true;

    public int GetNextId(int index) => 0;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>The character gives the player a present.</summary>
public sealed partial class NpcSendGift : INpcChatNode
{
    [Stored] public int GiftId;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>The character is away for a while, also while the game is closed.</summary>
public sealed partial class Offline : INpcChatNode
{
    [Stored] public bool ShowOffline;

    /// <summary>In seconds.</summary>
    [Stored] public float Time;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>One line of the character.</summary>
[StoredName("ChatSay")]
public sealed partial class Say : INpcChatNode
{
    [Stored] public string Actor = "";
    [Stored] public ContentType Type;

    /// <summary>The words, or the name of the sprite or clip. In calls it always names a clip.</summary>
    [Stored, NodeText] public string Content = "";
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

/// <summary>Goes on in another graph, which forgets the choices made in this one.</summary>
public sealed partial class SwitchTree : INpcChatNode
{
    [Stored, Graph] public string TreeName = "";
    [Stored] public int NodeId;

    public int GetNextId(int index) => 0;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}

public sealed partial class UnlockApp : INpcChatNode
{
    [Stored] public AppType AppType;
    [Stored, NodeOutput] public int NextId;

    public int GetNextId(int index) => NextId;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);
}
