/*
 * Gifts, each meant for one character. ChatChecks looks ReciverId up in NpcCfgs, and IdChecks
 * wants ids to match row places from 1.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class GiftItem
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sprite] public string Icon = "";

    /// <summary>The character who is glad of it.</summary>
    [Stored] public int ReciverId;
    [Stored, Graph] public string ActiveDialog = "";
    [Stored] public int NodeId;
}

public sealed partial class GiftItemCfg : ScriptIdCfg<GiftItem>;
