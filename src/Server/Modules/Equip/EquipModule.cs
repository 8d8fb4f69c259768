using Kelvarin.Data;
using NetMsg.Equip;
using NetMsg.Player;

namespace Kelvarin.Server;

sealed partial class Workshop
{
    [Stored] public int Material;
}

sealed class EquipModule : Module
{
    public GetEquipBagP GetAll(Player player, GetEquipBagQ _) => new(player.Get<Workshop>().Material, []);

    public void ChangeMaterial(Player player, ModifyMaterialQ request)
    {
        var workshop = player.Get<Workshop>();
        workshop.Material = Math.Max(0, workshop.Material + request.Inc);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Material) return false;
        player.Get<Workshop>().Material += reward.Amount;
        return true;
    }
}
