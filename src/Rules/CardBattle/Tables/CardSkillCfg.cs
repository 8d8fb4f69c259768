using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>An effect object and how long it plays, in seconds; 0 lasts until it is taken away.</summary>
public sealed partial class SkillEffect
{
    [Stored, Template] public string PrefabName = "";
    [Stored] public float Duration;
    [Stored] public bool PointingEnemy;
    [Stored] public bool TopEffect;
}

/// <summary>When and how a card's skill acts; its row has the card's id. What it does is the class of that number.</summary>
public sealed partial class CardSkillCfg
{
    public enum SkillUseType { PassiveSkill, ActiveSkill }

    public enum UseTimeDesc { Admission, EachRound, SelfRound, WhenDeath }

    public enum TriggerTimeType
    {
        WhenEnter,
        WhenTurnBegin,
        WhenEnterSelfTurn,
        WhenDeath,
        BeforeAttack,
        AfterAttack,
        AfterChoseTarget,
        BeforeBeAttacked,
        AfterBeAttacked,
        BeforeBeHurt,
        AfterBeHurt,
        WhenHasCardEnter,
        WhenHasCardExit,
        WhenHasCardDeath,
        WhenDurationEnd,
    }

    [Stored] public int Id;
    [Stored] public SkillUseType UseType;

    /// <summary>The tag that the player sees on the card.</summary>
    [Stored] public UseTimeDesc UseTime;
    [Stored] public TriggerTimeType TriggerTime;

    /// <summary>The skill leaves a lasting mark, so a card that bears one cannot be chosen.</summary>
    [Stored] public bool IsMarkCard;
    [Stored] public string Describe = "";
    [Stored] public SkillEffect ReleaseEffect = new();
    [Stored] public SkillEffect ApplySkillEffect = new();
}

public sealed partial class CardSkillCfgs : ScriptIdCfg<CardSkillCfg>;
