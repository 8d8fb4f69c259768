using Kelvarin.Data;
using NetMsg.Dragon;

namespace Kelvarin.Rules;

public sealed partial class DragonCfg
{
    /// <summary>A card skin that the dragon gives.</summary>
    public sealed partial class Card
    {
        [Stored] public int SkinId;
        [Stored] public string GainDesc = "";
        [Stored] public string ExtraDesc = "";
    }

    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public AppIcon[] AppIcons = [];
    [Stored, Sprite] public string RewardIcon = "";
    [Stored, Sprite] public string MapIcon = "";
    [Stored, Sprite] public string Image = "";
    [Stored] public DragonAttribute AttrType;
    [Stored, Template] public string Model = "";

    /// <summary>Energy a second.</summary>
    [Stored] public float SpRegain;
    [Stored] public float AttackUseSp;

    /// <summary>Seconds.</summary>
    [Stored] public float AttackCoolDown;
    [Stored] public float AttackSpeed;
    [Stored] public int AttackMaxDistance;
    [Stored, Template] public string AttackEffect = "";

    /// <summary>The level from which it can evolve.</summary>
    [Stored] public int EvoLv;

    /// <summary>The kind into which it evolves; 0 for none.</summary>
    [Stored] public int EvoId;

    /// <summary>The level from which it can be fused.</summary>
    [Stored] public int MergeLv;
    [Stored] public Card[] Cards = [];
}

public sealed partial class DragonCfgs : ScriptIdCfg<DragonCfg>;
