using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum FighterType { Offensive, Defensive }

/// <summary>A card that stands on the board when the battle starts.</summary>
public sealed partial class FieldInitData : ICardModifiableValueSource
{
    [Stored] public int FieldId;
    [Stored] public int SkinId;

    /// <summary>The card starts with the values below in place of its own.</summary>
    [Stored] public bool ModifiyInit;
    [Stored] public int Health;
    [Stored] public int Attack;

    public int HealthValue => Health;
    public int AttackValue => Attack;
}

public sealed partial class FighterInitData
{
    [Stored] public bool RealPlayer;
    [Stored] public long PlayerId;
    [Stored] public string Name = "";
    [Stored] public int Head;
    [Stored] public FighterType Type;

    /// <summary>Against the computer the player's fighter plays the player's own deck.</summary>
    [Stored] public bool UseOwner;
    [Stored] public List<int> Hands = [];
    [Stored] public List<int> Decks = [];
    [Stored] public List<int> Crystals = [3, 3, 3];
    [Stored] public List<int> CrytalsMaxHp = [3, 3, 3];
    [Stored] public int InitStamina;
    [Stored] public int StaminaUnLocked;
    [Stored] public int StaminaLimit;
    [Stored] public int StaminaUnLockUnit;

    internal FighterInitData Copy()
    {
        var copy = (FighterInitData)MemberwiseClone();
        copy.Hands = [.. Hands];
        copy.Decks = [.. Decks];
        copy.Crystals = [.. Crystals];
        copy.CrytalsMaxHp = [.. CrytalsMaxHp];
        return copy;
    }
}

/// <summary>
/// Everything that two copies of the rules need to play the same battle. Rows of tables are copied before they are filled in.
/// </summary>
public sealed partial class BattleInitData
{
    [Stored] public int Id;
    [Stored] public int BattleId;
    [Stored] public int Seed;
    [Stored] public int Round;
    [Stored] public bool RandomOffensive;

    /// <summary>The player who moves first; 0 is the player of this device.</summary>
    [Stored] public long Offensive;
    [Stored] public string LostHint = "";

    /// <summary>Skins that the side which plays round 1 gets in place of a draw.</summary>
    [Stored] public List<int> Compensation = [];
    [Stored] public List<FighterInitData> Fighters = [];
    [Stored] public List<FieldInitData> Fields = [];

    /// <summary>Seconds.</summary>
    [Stored] public int PickDuration = 30;

    /// <summary>Seconds.</summary>
    [Stored] public int TurnDuration = 60;
    [Stored] public int RoundLimit = 35;
    [Stored] public bool NoPickState;

    /// <summary>With this many empty crystals a side has lost.</summary>
    [Stored] public int EmptyCrystalLimit = 2;
    [Stored] public List<int> Rewards = [];

    /// <summary>A set-up that can be filled and used up without touching this one.</summary>
    public BattleInitData Copy()
    {
        var copy = (BattleInitData)MemberwiseClone();
        copy.Compensation = [.. Compensation];
        copy.Fighters = Fighters.ConvertAll(f => f.Copy());
        copy.Fields = [.. Fields];
        copy.Rewards = [.. Rewards];
        return copy;
    }
}
