using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class DragonExpCfg
{
    [Stored] public int Level;

    /// <summary>To leave this level.</summary>
    [Stored] public int NeedExp;
}

public sealed partial class DragonExpCfgs : ScriptIdCfg<DragonExpCfg>;
