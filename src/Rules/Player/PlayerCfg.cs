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

    /// <summary>Stamina after so many seconds, and the seconds that already count for the next time it grows.</summary>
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
