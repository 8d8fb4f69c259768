using NetMsg.Equip;

namespace Kelvarin.Server;

sealed partial class Workshop
{
    [Stored] public int Material;
}

sealed class EquipModule : Module
{
    /// <summary>Far from where sums overflow, whatever a client reports.</summary>
    const int MostMaterial = 999_999_999;

    public GetEquipBagP GetAll(Player player, GetEquipBagQ _) => new(player.Get<Workshop>().Material, []);

    public void ChangeMaterial(Player player, ModifyMaterialQ request)
    {
        var workshop = player.Get<Workshop>();
        workshop.Material = (int)Math.Clamp((long)workshop.Material + request.Inc, 0, MostMaterial);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Material) return false;
        player.Get<Workshop>().Material += reward.Amount;
        return true;
    }
}
