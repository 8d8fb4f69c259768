/*
 * Lists the pictures for chat rooms by ids from 1; LengthChecks reports an empty table.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class GroupHeadCfg
{
    [Stored] public int Id;
    [Stored, Sprite] public string HeadIcon = "";
}

/// <summary>Heads for chat rooms.</summary>
[AtLeast(1)]
public sealed partial class GroupHeadCfgs : ScriptIdCfg<GroupHeadCfg>;
