using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A condition on how far the player has come. Without any, a row always applies.</summary>
public interface IChatCheck;

/// <summary>What happens when the conditions hold.</summary>
public interface IChatCheckOperation;

public sealed partial class CheckSystemLevel : IChatCheck
{
    [Stored] public int SystemLevel;
}

/// <summary>That character's chat stands at this node.</summary>
public sealed partial class CheckProcess : IChatCheck
{
    [Stored] public int NpcId;
    [Stored, Graph] public string Tree = "";
    [Stored] public int NodeId;
}

/// <summary>
/// Queues a talk of that character, chat or call. It begins at this node once the present one and all earlier ones in the queue are over.
/// </summary>
public sealed partial class ModifyProcess : IChatCheckOperation
{
    [Stored] public int NpcId;
    [Stored, Graph] public string Tree = "";
    [Stored] public int NodeId;
}

/// <summary>That character calls because of the row's talk, which otherwise waits until the player dials the number.</summary>
public sealed partial class CallPhone : IChatCheckOperation
{
    [Stored] public int NpcId;
}

public sealed partial class ChatProcessCheckCfg
{
    [Stored] public int CheckId;
    [Stored] public List<IChatCheck> Checks = [];
    [Stored] public List<IChatCheckOperation> Operations = [];
}

/// <summary>
/// What comes next in the story. The first rows belong to the phone's levels: each applies when the phone reaches it. The others apply at
/// the end of the calls that name them.
/// </summary>
public sealed partial class ChatProcessCheckCfgs : ScriptIdCfg<ChatProcessCheckCfg>;
