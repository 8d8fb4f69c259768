using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>What the step to the next level costs and needs.</summary>
public sealed partial class AppUpgradeReq
{
    [Stored] public int Level;
    [Stored] public string NewInfo = "";
    [Stored] public int SystemLevel;
    [Stored] public int Gold;
}

public sealed partial class AppStoreCfg
{
    [Stored] public int Id;
    [Stored] public int AppCfgId;
    [Stored] public int Gold;
    [Stored] public int SystemLevel;
    [Stored] public string NewInfo = "";
    [Stored, Sprite] public string[] Preview = [];
    [Stored] public string Info = "";
    [Stored] public List<AppUpgradeReq> _installReq = [];

    /// <summary>What an app of that level needs for the next one; null for one that is not installed or at its top.</summary>
    public AppUpgradeReq? GetInstallReq(int level) => level < 1 || level == _installReq.Count + 1 ? null : _installReq[level - 1];

    public int TopLevel => _installReq.Count + 1;
}

public sealed partial class AppStoreCfgs : ScriptIdCfg<AppStoreCfg>
{
    /// <summary>The empty star, then the full one.</summary>
    [Stored, Sprite, AtLeast(2)] public string[] StarSprites = [];
    [Stored] public Color FixedLayerColor;

    /// <summary>Seconds.</summary>
    [Stored] public float RefreshInterval;

    /// <summary>Gold for a rating.</summary>
    [Stored] public int CommentGoldRwd;
}
