using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum CardType { Vanguard, Guard }

public enum CardProperty { Ice, Fire, Thunder, Poison }

public sealed partial class CardCfg : ICardModifiableValueSource
{
    [Stored] public int Id;
    [Stored] public string Name = "";

    /// <summary>The row only keeps the ids after it in place: it has no skill, and is never owned, shown or played.</summary>
    [Stored] public bool IsFiller;
    [Stored, Sprite] public string ExpIcon = "";
    [Stored] public int[] Skins = [];

    /// <summary>Action points to play the card, and again at each of its owner's turns while it stands on the board.</summary>
    [Stored] public int Price;
    [Stored] public CardType Type;
    [Stored] public CardProperty Property;
    [Stored] public int Attack;
    [Stored] public int Hp;

    /// <summary>How often, in percent, the computer puts the card in the front row when both rows are free.</summary>
    [Stored] public float FrontProbability;
    [Stored] public float PlayPriority;
    [Stored] public float UseSkillProbability;

    public int AttackValue => Attack;
    public int HealthValue => Hp;
}

public sealed partial class CardCfgs : ScriptIdCfg<CardCfg>;
