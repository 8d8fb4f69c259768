using Kelvarin.Data;
using NetMsg.Dragon;
using NetMsg.Map;

namespace Kelvarin.Rules;

/// <summary>Seconds between attacks.</summary>
[Stored]
public readonly partial record struct AttackInterval(float Min, float Max);

public sealed partial class MonsterExtraReward : IWeightedRandomItem
{
    [Stored] public MonsterExtraRawardType Type;
    [Stored] public int Param;
    [Stored] public int Number;
    [Stored] public int Weight;

    public int ItemWeight => Weight;
}

public sealed partial class MonsterExtraRewards : WeightedRandom<MonsterExtraReward>;

public sealed partial class MonsterReward
{
    [Stored] public int Gold;
    [Stored] public int Exp;
    [Stored] public MonsterExtraRewards Extras = new();
}

public sealed partial class MonsterCfg
{
    [Stored] public int Id;
    [Stored] public int Level;
    [Stored] public string Name = "";
    [Stored] public DragonAttribute AttrType;
    [Stored, Sprite] public string Icon = "";
    [Stored] public int Health;
    [Stored] public int Magic;
    [Stored] public int Attack;
    [Stored] public int FireDef;
    [Stored] public int IceDef;
    [Stored] public int StormDef;
    [Stored] public int PoisonDef;
    [Stored] public int Skill;
    [Stored, Template] public string Model = "";
    [Stored] public AttackInterval AttackInterval;
    [Stored] public float AttackSpeed;
    [Stored] public int AttackMaxDistance;
    [Stored] public float AttackUseSp;
    [Stored, Template] public string AttackEffect = "";
    [Stored] public float Speed;
    [Stored, Sound] public string BackgroundMusic = "";
    [Stored] public float SpRegain;
    [Stored] public MonsterReward Reward = new();
}

public sealed partial class MonsterCfgs : ScriptIdCfg<MonsterCfg>
{
    /// <summary>A new instance each time, because the caller may change it.</summary>
    public static MonsterExtraReward NoneExtra => new();
}
