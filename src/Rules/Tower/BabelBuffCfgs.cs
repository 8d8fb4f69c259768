/*
 * Describes buffs by a type and a list of whole numbers whose meaning depends on that type;
 * TowerChecks.CheckBuff holds the rules for both.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>
/// A new type needs its own case in CheckBuff, or it is checked like AmmoAmplify.
/// </summary>
public enum BuffType { AddSpeed, AddAttack, AddWeaponLimit, DefenseDamage, AmmoAmplify, BlastAmplify, AutoAttack }

public sealed partial class BabelBuffCfg
{
    public enum TriggerTimeType { None, MoveStateChange, BeforeShoot, BeforeHurt }

    [Stored] public int Id;
    [Stored] public BuffType Type;
    [Stored] public int[] Parameters = [];
    [Stored, Template] public string BuffPrefab = "";
    [Stored] public TriggerTimeType TriggerTime;
}

[AtLeast(7)]
public sealed partial class BabelBuffCfgs : ScriptIdCfg<BabelBuffCfg>;
