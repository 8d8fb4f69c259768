using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Stamina, with the time in seconds at which the current recovery period began; 0 while no period is running.</summary>
[Stored]
public readonly partial record struct Stamina(int Value, int Since)
{
    /// <summary>Sets a new value without interrupting a running recovery period.</summary>
    public Stamina Change(int value, int now, PlayerCfg cfg)
    {
        value = Math.Min(value, cfg.StaminaMax);
        return new(value, value >= cfg.StaminRecoverMax ? 0 : Since == 0 ? now : Since);
    }

    /// <summary>Returns the stamina including recovery up to now.</summary>
    public Stamina Recover(int now, PlayerCfg cfg)
    {
        if (Since == 0) return this;
        // The clock was set back: the period starts again now.
        if (Since > now) return this with { Since = now };
        var (value, left) = cfg.Recover(Value, now - Since);
        return value == Value ? this : new(value, value >= cfg.StaminRecoverMax ? 0 : now - left);
    }
}
