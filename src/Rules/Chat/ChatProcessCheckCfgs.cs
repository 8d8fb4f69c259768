using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A condition on how far the player has come.</summary>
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

/// <summary>That character's chat moves to this node.</summary>
public sealed partial class ModifyProcess : IChatCheckOperation
{
    [Stored] public int NpcId;
    [Stored, Graph] public string Tree = "";
    [Stored] public int NodeId;
}

/// <summary>That character calls the player.</summary>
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

/// <summary>The first rows belong to the phone's levels: each is checked when the phone reaches it.</summary>
public sealed partial class ChatProcessCheckCfgs : ScriptIdCfg<ChatProcessCheckCfg>;
