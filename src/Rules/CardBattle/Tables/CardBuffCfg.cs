using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class CardBuffCfg
{
    [Stored] public string Describe = "";
    [Stored, Sprite] public string Icon = "";
    [Stored] public CardSkillCfg.TriggerTimeType TriggerTime;
    [Stored] public SkillEffect ReleaseEffect = new();
    [Stored] public SkillEffect ApplyEffect = new();
    [Stored] public SkillEffect StateEffect = new();
    [Stored] public SkillEffect TriggerEffect = new();
    [Stored] public SkillEffect UnApplyEffect = new();
}

public sealed partial class CardBuffCfgs
{
    [Stored] public CardBuffCfg BloodModifier = new();
    [Stored] public CardBuffCfg DeadthLink = new();
    [Stored] public CardBuffCfg DeathTrigger = new();
    [Stored] public CardBuffCfg DamageDeduction = new();
    [Stored] public CardBuffCfg Disarm = new();
    [Stored] public CardBuffCfg HurtHook = new();
    [Stored] public CardBuffCfg HurtTransfer = new();
    [Stored] public CardBuffCfg Imprisonment = new();
    [Stored] public CardBuffCfg LockField = new();
    [Stored] public CardBuffCfg Silent = new();
}
