using NetMsg.Equip;

namespace Kelvarin.Game;

public sealed class Equip : ServerModule
{
    /// <summary>What upgrades are made of; null before it was asked for.</summary>
    public int? Materials { get; private set; }

    public override void Dispatch(IUnPackable msg)
    {
        if (msg is GetEquipBagP bag) Materials = bag.Material;
    }

    /// <param name="noticeSvr">False when the server knows already.</param>
    public void ModifyMaterial(int material, bool noticeSvr)
    {
        Materials = Balance.Add(Materials, material);
        if (noticeSvr) Gate.Send(new ModifyMaterialQ(material));
    }
}
