/*
 * Gathers the settings of the wish console, such as its texts, its idle dialog and its typing
 * speed. It holds stored values and no logic. The strings start empty, so one that isn't set reads
 * as empty and not as null.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The console of the wish app.</summary>
public sealed partial class WishCfg
{
    [Stored, Slots(2)] public string UpperContent = "";
    [Stored, Graph] public string IdleDialogName = "";
    [Stored] public string RobotName = "";

    /// <summary>Characters a second.</summary>
    [Stored] public float TypeSpeed;
    [Stored, Slots(2)] public string ThemeFmt = "";
    [Stored] public string ChoiceColorHeader = "";
    [Stored] public string ChoiceColorTailer = "";
    [Stored] public string ChoiceZeroHeader = "";
    [Stored] public string ChoiceOneHeader = "";
    [Stored] public string ChoiceWidthRegex = "";
    [Stored] public string AnswerHeaderFmt = "";
    [Stored] public string AnswerFmt = "";
    [Stored] public string OfflineFmt = "";
}
