using NetMsg.Equip;

namespace Kelvarin.Server;

[StoredName("PlayerEquipment", Aliases = ["Workshop"])]
sealed partial class PlayerEquipment
{
    [Stored] public int Material;
}

sealed class EquipModule : Module
{
    /// <summary>A cap that keeps sums from overflowing, whatever a client reports.</summary>
    const int MaxMaterial = 999_999_999;

    public GetEquipBagP GetAll(Player player, GetEquipBagQ _) => new(player.Get<PlayerEquipment>().Material, []);

    public void ChangeMaterial(Player player, ModifyMaterialQ request)
    {
        var workshop = player.Get<PlayerEquipment>();
        workshop.Material = (int)Math.Clamp((long)workshop.Material + request.Inc, 0, MaxMaterial);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Material) return false;
        var equipment = player.Get<PlayerEquipment>();
        equipment.Material = Balance.Add(equipment.Material, reward.Amount);
        return true;
    }
}
