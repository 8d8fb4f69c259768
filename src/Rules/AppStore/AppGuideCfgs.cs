/*
 * Holds the introductory pages of each app, with the button texts, timing, pictures and sounds
 * that all guides share. AppChecks looks a guide up by its app's number and compares the app it
 * names.
 */
using Kelvarin.Data;
using NetMsg.App;

namespace Kelvarin.Rules;

public enum AppGuideType { Function, Reward, Relevance }

public sealed partial class AppGuidePage
{
    [Stored] public AppGuideType GuideType;
    [Stored, Sprite] public string PageImage = "";
    [Stored] public string Content = "";
}

public sealed partial class AppGuideCfg
{
    /// <summary>
    /// Must agree with the row's id: the row numbered 5 has to name the app whose value is 5.
    /// </summary>
    [Stored] public AppType GuideAppType;
    [Stored] public string Title = "";
    /// <summary>
    /// A guide has at least one page.
    /// </summary>
    [Stored, AtLeast(1)] public AppGuidePage[] AppGuidePages = [];

    public AppType ID => GuideAppType;
}

/// <summary>What an app says at its first start.</summary>
public sealed partial class AppGuideCfgs : ScriptIdCfg<AppGuideCfg>
{
    [Stored] public string AppNextPage = "下一页";
    [Stored] public string AppCompleted = "完成引导";

    /// <summary>Seconds before a page can be left.</summary>
    [Stored] public float AppCountTime = 3;

    /// <summary>Seconds of one step of the count-down.</summary>
    [Stored] public float AppCountInterval = 1;
    [Stored, Sprite] public string AppBarFunc = "";
    [Stored, Sprite] public string AppBarReward = "";
    [Stored, Sprite] public string AppBarAssociated = "";
    [Stored, Sound] public string StartAudio = "";
    [Stored, Sound] public string OverAudio = "";
}
