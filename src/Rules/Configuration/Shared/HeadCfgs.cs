using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class HeadCfg
{
    public const int InvalidHeadId = 0;

    [Stored] public int Id;
    [Stored, Sprite] public string HeadIcon = "";
    [Stored, Sprite] public string Portrait = "";
}

/// <summary>Unlike other tables this one counts from 0, and row 0 stands for "no head".</summary>
public sealed partial class HeadCfgs : ScriptIdCfg<HeadCfg>
{
    /// <summary>Throws for an unknown id.</summary>
    public override HeadCfg this[int id] => Table[id];
}
