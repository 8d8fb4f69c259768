/*
 * Keeps a player's equipment and upgrade material. A piece is either a StoredPiece in the bag or
 * an EquipInfo worn by a dragon, and Take and TakeOff convert it as it moves between the two.
 * Upgrading and resolving come in two forms, for the bag and for worn pieces, which share
 * PayForUpgrade and GiveMaterialOf. Rewards of material and equipment arrive through Grant.
 */
using NetMsg.Dragon;
using NetMsg.Equip;

namespace Kelvarin.Server;

[StoredName("PlayerEquipment", Aliases = ["Workshop"])]
sealed partial class PlayerEquipment
{
    [Stored] public int Material;

    /// <summary>The pieces that no dragon wears.</summary>
    [Stored] public List<StoredPiece> Bag = [];
    [Stored] public int NextId = 1;

    /// <summary>Removes a piece from the bag; null if it isn't there.</summary>
    public EquipInfo? Take(int equipId)
    {
        int index = Bag.FindIndex(piece => piece.Id == equipId);
        if (index < 0) return null;
        var taken = Bag[index].ToMessage();
        Bag.RemoveAt(index);
        return taken;
    }

    /// <summary>Moves the dragon's piece, if it wears one, into the bag.</summary>
    public void TakeOff(Dragon dragon)
    {
        if (dragon.TakeOffEquip() is { } piece) Bag.Add(StoredPiece.Of(piece));
    }
}

/// <summary>Equipment, in the bag or worn, and the material for upgrades.</summary>
sealed class EquipModule : Module
{
    const int StartingMaterial = 30;

    Dragon? FindDragon(Player player, int dragonId) => World.Module<DragonModule>().Find(player, dragonId);

    /// <summary>Gives some material and the ordinary pieces of an element.</summary>
    public void GiveStartingGoods(Player player, DragonAttribute element)
    {
        AddMaterial(player, StartingMaterial);
        foreach (var cfg in Table<EquipCfgs>()._table.Where(cfg => cfg.ElementType == element && !cfg.IsDragonBall)) Add(player, cfg, 1);
    }

    static EquipInfo Add(Player player, EquipCfg cfg, int level)
    {
        var equipment = player.Get<PlayerEquipment>();
        var piece = new EquipInfo { EquipId = equipment.NextId++, CfgId = cfg.Id };
        while (piece.Level < level) piece.Upgrade(cfg.GetIncrease());
        // The bag gets a StoredPiece made from the piece as it is now, so the upgrades have to
        // come before.
        equipment.Bag.Add(StoredPiece.Of(piece));
        return piece;
    }

    static void AddMaterial(Player player, int amount)
    {
        var equipment = player.Get<PlayerEquipment>();
        equipment.Material = Balance.Add(equipment.Material, amount);
    }

    /// <summary>
    /// True means the reward's type belongs here, even if GrantPieces then drops a bad one.
    /// </summary>
    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type == RewardType.Material) AddMaterial(player, reward.Amount);
        else if (reward.Type == RewardType.Equip) GrantPieces(player, reward);
        else return false;
        return true;
    }

    void GrantPieces(Player player, CompoundReward reward)
    {
        var equips = Table<EquipCfgs>();
        // Kinds count from 1 to the table's length; another id, or no arguments, gives nothing.
        if (reward.Args is not [var id, ..] || id < 1 || id > equips.Length) return;
        // A missing level reads as 0 and becomes 1; one above FullLevel becomes FullLevel.
        int level = Math.Clamp(reward.Args.ElementAtOrDefault(1), 1, equips.FullLevel);
        for (int i = 0; i < reward.Amount; i++) player.Push(new NoticeNewEquipP(Add(player, equips[id], level)));
    }

    [Command("gives a piece of equipment of a kind and level")]
    public void AddPiece(Player player, int kind, int level) => GrantPieces(player, new(RewardType.Equip, [kind, level], 1));

    public GetEquipBagP GetAll(Player player, GetEquipBagQ _)
    {
        var equipment = player.Get<PlayerEquipment>();
        return new(equipment.Material, [.. equipment.Bag.Select(piece => piece.ToMessage())]);
    }

    public void PutOn(Player player, PutEquipOnQ request)
    {
        var equipment = player.Get<PlayerEquipment>();
        // The dragon is looked up first because Take already removes the piece from the bag; with
        // an unknown dragon the piece would be lost.
        if (FindDragon(player, request.DragonId) is not { } dragon || equipment.Take(request.EquipId) is not { } piece) return;
        // The old piece returns to the bag before the new one takes its place.
        equipment.TakeOff(dragon);
        dragon.PutOnEquip(piece);
    }

    public void TakeOff(Player player, UnwieldEquipQ request)
    {
        if (FindDragon(player, request.DragonId) is { } dragon) player.Get<PlayerEquipment>().TakeOff(dragon);
    }

    public UpgradeP Upgrade(Player player, UpgradeQ request)
    {
        var bag = player.Get<PlayerEquipment>().Bag;
        int index = bag.FindIndex(stored => stored.Id == request.EquipId);
        // Works on a message made from the stored piece, so the result has to be written back
        // below.
        var piece = index < 0 ? null : bag[index].ToMessage();
        var reply = PayForUpgrade(player, piece);
        if (piece is null || reply.Info is not { } gains) return reply;
        piece.Upgrade(gains);
        // PayForUpgrade leaves the bag alone, so the index still holds.
        bag[index] = StoredPiece.Of(piece);
        return reply;
    }

    public UpgradeP UpgradeWorn(Player player, DragonEquipUpgradeQ request)
    {
        var dragon = FindDragon(player, request.DragonId);
        var reply = PayForUpgrade(player, dragon?.Equip);
        // Gains are returned only for an existing piece, so the dragon can't be null here.
        if (reply.Info is { } gains) dragon!.OnEquipUpgradeMsg(gains);
        return reply;
    }

    /// <summary>Takes the price of the piece's next level and returns its gains. A missing piece counts as fully upgraded.</summary>
    UpgradeP PayForUpgrade(Player player, EquipInfo? piece)
    {
        var equips = Table<EquipCfgs>();
        if (piece is null || piece.Level >= equips.FullLevel) return new(UpgradeResult.MaxLevel, null);
        // The row of the current level prices the next one. Gold and material are both checked
        // before either is taken, so a refusal costs nothing.
        var cost = Table<EquipCostCfgs>()[piece.Level]!;
        if (player.Role.Gold < cost.UpgradeGold) return new(UpgradeResult.NoGold, null);
        if (player.Get<PlayerEquipment>().Material < cost.UpgradeMatCount) return new(UpgradeResult.NoMaterial, null);
        player.Role.Gold -= cost.UpgradeGold;
        AddMaterial(player, -cost.UpgradeMatCount);
        return new(UpgradeResult.Success, equips[piece.CfgId].GetIncrease());
    }

    /// <summary>
    /// Take removes the piece as it returns it, so a repeated request gives no second material.
    /// </summary>
    public void Resolve(Player player, ResolveQ request) => GiveMaterialOf(player, player.Get<PlayerEquipment>().Take(request.EquipId));

    /// <summary>
    /// The piece comes straight off the dragon and doesn't pass through the bag.
    /// </summary>
    public void ResolveWorn(Player player, DragonEquipResolveQ request) =>
        GiveMaterialOf(player, FindDragon(player, request.DragonId)?.TakeOffEquip());

    void GiveMaterialOf(Player player, EquipInfo? piece)
    {
        // The amount depends on the piece's level alone, not on its kind.
        if (piece is not null) AddMaterial(player, Table<EquipCostCfgs>()[piece.Level]!.ResolveCount);
    }
}
