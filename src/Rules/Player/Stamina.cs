using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Stamina with the second from which the next one counts; 0 while none is due.</summary>
[Stored]
public readonly partial record struct Stamina(int Value, int Since)
{
    /// <summary>A new value, whatever changed it. A period that runs is not interrupted.</summary>
    public Stamina Change(int value, int now, PlayerCfg cfg)
    {
        value = Math.Min(value, cfg.StaminaMax);
        return new(value, value >= cfg.StaminRecoverMax ? 0 : Since == 0 ? now : Since);
    }

    /// <summary>With what has come back by itself until now.</summary>
    public Stamina Recover(int now, PlayerCfg cfg)
    {
        if (Since == 0) return this;
        // The clock was set back: the period starts again now.
        if (Since > now) return this with { Since = now };
        var (value, left) = cfg.Recover(Value, now - Since);
        return value == Value ? this : new(value, value >= cfg.StaminRecoverMax ? 0 : now - left);
    }
}
