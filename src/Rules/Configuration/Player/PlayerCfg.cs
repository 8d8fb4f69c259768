using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>How stamina comes back.</summary>
public sealed partial class PlayerCfg
{
    /// <summary>Seconds.</summary>
    [Stored] public int StaminaRecoveryInterval;
    [Stored] public int StaminaRecoveryValue;
    [Stored] public string StaminaRecoveryFmt = "";
    [Stored] public int StaminaMax;

    /// <summary>Stamina comes back by itself only below this.</summary>
    [Stored] public int StaminRecoverMax;
}
