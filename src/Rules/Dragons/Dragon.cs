using Kelvarin.Data;
using NetMsg.Dragon;
using NetMsg.Equip;

namespace Kelvarin.Rules;

/// <summary>
/// One of a player's dragons. Client and server each hold a copy and apply the same operations to it. While a piece of equipment is worn,
/// its bonuses are included in the dragon's health, attack and defences.
/// </summary>
public sealed partial class Dragon
{
    /// <summary>The upper bound of happiness and friendship, and the growth from which friendship is active.</summary>
    public const int MaxPropertyValue = 100;

    /// <summary>The number of rows of <see cref="DragonExpCfgs"/>; set by whoever loads the dragon.</summary>
    public int MaxLevel;

    [Stored] public int Id;

    /// <summary>The row of <see cref="CharacterCfgs"/>.</summary>
    [Stored] public int CharacterId;

    /// <summary>Empty until the player names it.</summary>
    [Stored] public string Name = "";

    /// <summary>Whether its friendship break, which happens once, has been done.</summary>
    [Stored] public bool IsBreaked;

    /// <summary>The row of <see cref="DragonCfgs"/>; changes when it evolves.</summary>
    [Stored] public int CfgId;
    [Stored] public int Level = 1;

    /// <summary>Experience that has not been spent on levels yet.</summary>
    [Stored] public int NowExp;
    [Stored] public int NowHp, HpMax, HpBase;
    [Stored] public int NowSp, SpMax;
    [Stored] public int Attack, AttackBase;
    [Stored] public int FireDef, IceDef, StormDef, PoisonDef;
    [Stored] public int HappyExp;

    /// <summary>Fixed at birth; scales what each level adds.</summary>
    [Stored] public int GrowthExp;
    [Stored] public int FriendExp;

    /// <summary>The worn piece.</summary>
    public EquipInfo? Equip;

    [Stored]
    StoredPiece? WornPiece
    {
        get => Equip is null ? null : StoredPiece.Of(Equip);
        set => Equip = value?.ToMessage();
    }

    public Dragon() { }

    public Dragon(DragonInfo info, int maxLevel)
    {
        MaxLevel = maxLevel;
        Load(info);
    }

    /// <summary>Takes all values from the server's record.</summary>
    public void Load(DragonInfo info)
    {
        (Id, CharacterId, Name, IsBreaked, CfgId) = (info.DragonId, info.CharacterId, info.Name, info.IsBreaked, info.CfgId);
        (Level, NowExp, NowHp, HpMax, HpBase) = (info.Level, info.Exp, info.Hp, info.HpMax, info.HpBase);
        (NowSp, SpMax, Attack, AttackBase) = (info.Sp, info.SpMax, info.Attack, info.AttackBase);
        (FireDef, IceDef, StormDef, PoisonDef) = (info.FireDef, info.IceDef, info.StormDef, info.PoisonDef);
        (HappyExp, GrowthExp, FriendExp, Equip) = (info.HappyExp, info.GrowthExp, info.FriendExp, info.Equip);
    }

    public DragonInfo ToMessage() => new(
        Name, IsBreaked, Id, CfgId, CharacterId, Level, NowExp, NowHp, HpMax, HpBase, NowSp, SpMax, Attack, AttackBase,
        FireDef, IceDef, StormDef, PoisonDef, HappyExp, GrowthExp, FriendExp, Equip);

    public void ModifyName(string name) => Name = name;

    public void Upgrade(int costExp)
    {
        ModifyExp(-costExp);
        ModifyLevel(1);
    }

    /// <summary>
    /// Raises the level, never beyond <see cref="MaxLevel"/>, and recomputes health and attack even if the level stays the same.
    /// </summary>
    public void ModifyLevel(int val)
    {
        var piece = TakeOffEquip();
        Level = Math.Max(Level, Math.Min(Level + val, MaxLevel));
        int oldMax = HpMax;
        HpMax = DragonGrowth.GetMaxHealth(Level, GrowthExp, HpBase);
        NowHp = oldMax > 0 ? Math.Max(1, DragonGrowth.ScaleHealth(NowHp, oldMax, HpMax)) : 0;
        Attack = DragonGrowth.GetAttack(Level, GrowthExp, AttackBase);
        if (piece is not null) PutOnEquip(piece);
    }

    /// <summary>Changes the kind and consumes the worn piece, whose bonuses become the dragon's own.</summary>
    public void Evolve(int evolvedCfgId)
    {
        HpBase += Equip?.Health ?? 0;
        AttackBase += Equip?.Attack ?? 0;
        (CfgId, Equip) = (evolvedCfgId, null);
    }

    /// <summary>
    /// Repairs a dragon of an older save: the bonuses of the piece that its evolution consumed weren't part of its bases, and it may have
    /// lost all its health.
    /// </summary>
    public void Repair()
    {
        int health = HpMax - (Equip?.Health ?? 0), attack = Attack - (Equip?.Attack ?? 0);
        HpBase += Math.Max(0, health - DragonGrowth.GetMaxHealth(Level, GrowthExp, HpBase));
        AttackBase += Math.Max(0, attack - DragonGrowth.GetAttack(Level, GrowthExp, AttackBase));
        NowHp = Math.Max(1, NowHp);
    }

    public bool IsActiveFriendShip() => GrowthExp >= MaxPropertyValue;

    public void Break() => IsBreaked = true;

    public void ModifyExp(int val) => NowExp = Balance.Add(NowExp, val);

    public void ModifyHealth(int val) => NowHp = Math.Min(NowHp + val, HpMax);

    public void ModifyHappy(int val) => HappyExp = Math.Min(Balance.Add(HappyExp, val), MaxPropertyValue);

    public void ModifyFriendship(int val) => FriendExp = Math.Min(Balance.Add(FriendExp, val), MaxPropertyValue);

    /// <summary>Applies a food. A fruit of another element doesn't heal, but still pleases.</summary>
    /// <param name="element">The element of the dragon's kind.</param>
    /// <param name="levels">What the dragon's level needs decides how much experience a food gives.</param>
    public void Eat(FoodConfig food, DragonAttribute element, DragonExpCfgs levels)
    {
        food.GetGain(element)?.Apply(this, levels[Level]!.NeedExp);
        ModifyHappy(food.HappyInc);
        if (IsActiveFriendShip()) ModifyFriendship(food.FriendInc);
    }

    /// <summary>Applies a wallpaper's hourly bonus, which only dragons of its element get.</summary>
    public void Enjoy(WallpaperCfg wallpaper, int hours, DragonAttribute element)
    {
        if (wallpaper.Attribute == element) ModifyHappy(wallpaper.HappyInc * hours);
    }

    public bool IsEquiped() => Equip is { EquipId: not 0 };

    /// <summary>Removes the worn piece with its bonuses and returns it; null if none is worn.</summary>
    public EquipInfo? TakeOffEquip()
    {
        if (Equip is not { EquipId: not 0 } piece) return null;
        AddBonuses(piece.Bonuses, -1);
        Equip = null;
        return piece;
    }

    /// <summary>Take the worn piece off first.</summary>
    public void PutOnEquip(EquipInfo piece)
    {
        Equip = piece;
        AddBonuses(piece.Bonuses, 1);
    }

    /// <summary>Destroys the worn piece; its bonuses go with it.</summary>
    public void ResolveEquip() => TakeOffEquip();

    /// <summary>Raises the worn piece by one level, and the dragon by the same gains.</summary>
    public void OnEquipUpgradeMsg(UpgradeIncInfo inc)
    {
        if (!IsEquiped()) return;
        Equip!.Upgrade(inc);
        AddBonuses(inc, 1);
    }

    /// <summary>At least 1 health remains when a piece is taken off.</summary>
    void AddBonuses(UpgradeIncInfo bonuses, int sign)
    {
        NowHp = Math.Max(1, NowHp + sign * bonuses.Health);
        HpMax = Math.Max(0, HpMax + sign * bonuses.Health);
        Attack += sign * bonuses.Attack;
        IceDef += sign * bonuses.IceDef;
        FireDef += sign * bonuses.FireDef;
        StormDef += sign * bonuses.StormDef;
        PoisonDef += sign * bonuses.PoisonDef;
    }
}
