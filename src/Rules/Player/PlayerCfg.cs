using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>How stamina recovers.</summary>
public sealed partial class PlayerCfg
{
    /// <summary>Seconds.</summary>
    [Stored] public int StaminaRecoveryInterval;
    [Stored] public int StaminaRecoveryValue;
    [Stored] public string StaminaRecoveryFmt = "";
    [Stored] public int StaminaMax;

    /// <summary>Stamina recovers only below this value.</summary>
    [Stored] public int StaminRecoverMax;

    /// <summary>Returns the stamina after the given seconds, and the seconds left over towards the next recovery.</summary>
    public (int Stamina, int Left) Recover(int stamina, int seconds)
    {
        while (stamina < StaminRecoverMax && seconds >= StaminaRecoveryInterval)
        {
            stamina = Math.Min(stamina + StaminaRecoveryValue, StaminaMax);
            seconds -= StaminaRecoveryInterval;
        }
        return (stamina, stamina < StaminRecoverMax ? seconds : 0);
    }
}
