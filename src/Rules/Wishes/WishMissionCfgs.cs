/*
 * Describes wish missions, each with a graph, a node number and rewards, in a table that also
 * holds the tips and start sound they share. Rewards starts as an empty array, not null.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class WishMissionCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Graph] public string Tree = "";
    [Stored] public int NodeId;
    [Stored] public string Describe = "";
    [Stored] public RewardBase[] Rewards = [];
}

public sealed partial class WishMissionCfgs : ScriptIdCfg<WishMissionCfg>
{
    [Stored] public string NewTaskTopTip = "";
    [Stored] public string NewTaskBotTip = "";
    [Stored] public string CompleteTaskTopTip = "";
    [Stored] public string CompleteTaskBotTip = "";
    [Stored, Sound] public string StartAudio = "";
}
