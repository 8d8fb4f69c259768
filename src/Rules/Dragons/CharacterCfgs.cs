using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum CharacterCheckTime { Enter, HpChange, End }

public enum CharacterApplyCondition { NoSupport, InBrunt, InSupport, HPBelow, HPEql, Win }

public enum CharacterApplyType { GoldGain, ExpGain, RewardGain, Attack, FightTime, ExpGainBaseCurr }

public enum CharacterExpTarget { Self, Other }

public enum CharacterFighterPos { Brunt, Support }

/// <summary>What is special about a dragon. It acts in fights, when all its conditions hold.</summary>
public sealed partial class CharacterCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sprite] public string Icon = "";
    [Stored] public string Describe = "";
    [Stored] public CharacterCheckTime[] CheckTime = [];
    [Stored] public CharacterApplyCondition[] Conditions = [];
    [Stored] public CharacterApplyType ApplyType;
    [Stored] public int[] Parameters = [];

    /// <summary>What it adds to an amount of gold, experience or attack.</summary>
    public int GetShare(int amount) => (int)((long)amount * Parameters[0] / 100);
}

[AtLeast(1)]
public sealed partial class CharacterCfgs : ScriptIdCfg<CharacterCfg>;
