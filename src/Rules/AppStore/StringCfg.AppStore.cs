/*
 * Holds the app store's texts for installing, upgrading and rating an app; only the install label
 * starts with a text, the others start empty.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string InstallApp = "安装";
    [Stored] public string UpgradeApp = "";
    /// <summary>
    /// This text and the next are declared with one slot each, so keep it when editing.
    /// </summary>
    [Stored, Slots(1)] public string AppInstallRunning = "";
    [Stored, Slots(1)] public string AppInstallOver = "";
    [Stored] public string InstallAgain = "";
    [Stored] public string InstallNeedMoreGold = "";
    [Stored] public string SystemLevelLimit = "";
    [Stored] public string AppMaxLevel = "";
    [Stored] public string CommentFailedReasonNull = "";
    [Stored] public string Comments = "";
    [Stored] public string EvaluateNormal = "";
    [Stored] public string EvaluateAgain = "";
    [Stored] public string EvaluateNotInstall = "";
}
