using NetMsg.Dragon;
using NetMsg.Equip;

namespace Kelvarin.Game;

partial class Player
{
    public Equip Equip { get; } = new();
}

/// <summary>The bag of equipment, and the material for upgrades. A worn piece is not in the bag but in its <see cref="Dragon"/>.</summary>
public sealed class Equip() : ServerModule(ModuleEnum.Equip)
{
    /// <summary>The pieces by id; null until the bag has been loaded.</summary>
    public OrderedDictionary<int, EquipInfo>? Equips { get; private set; }

    /// <summary>Valid once the bag has been loaded.</summary>
    public int Materials { get; private set; }

    /// <summary>The piece to which the latest <see cref="UpgradeP"/> belongs.</summary>
    public int LastUpgradeId { get; private set; }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetEquipBagP bag:
                (Materials, Equips) = (bag.Material, []);
                bag.Equips.ForEach(AddItem);
                break;
            case NoticeNewEquipP notice:
                AddItem(notice.Equip);
                break;
            case UpgradeP reply:
                EndUpgrade(reply, request);
                break;
        }
    }

    /// <summary>Returns this model after the bag has been loaded.</summary>
    public async CoroutineTask<Equip> GetEquip()
    {
        if (Equips is null) await Gate.SendAsync(new GetEquipBagQ());
        return this;
    }

    /// <summary>
    /// Pays for an upgrade of a piece in the bag and requests it. The reply raises the piece or refunds the price, before any screen sees
    /// it. Does nothing if the player can't pay or the piece is being upgraded.
    /// </summary>
    public void UpgradeReq(int equipId)
    {
        if (Equips?.GetValueOrDefault(equipId) is { } piece && BeginUpgrade(piece)) Gate.Send(new UpgradeQ(equipId));
    }

    /// <summary>While true, the piece's level here may be behind the server's, so nothing else should be done with it.</summary>
    public bool IsUpgrading(int equipId) =>
        UIRouter.Unanswered(UpgradeP.Sid).Any(request => PieceOf(request)?.EquipId == equipId);

    /// <summary>The piece that an upgrade request names, in the bag or on a dragon.</summary>
    EquipInfo? PieceOf(IServerCallbackable? request) => request switch
    {
        UpgradeQ bag => Equips?.GetValueOrDefault(bag.EquipId),
        DragonEquipUpgradeQ worn => Player.Current.Dragons.GetDragon(worn.DragonId)?.Equip,
        _ => null,
    };

    /// <summary>Takes the price; false if no request should be sent.</summary>
    internal bool BeginUpgrade(EquipInfo piece)
    {
        var player = Player.Current;
        if (IsUpgrading(piece.EquipId) || player.Cfg<EquipCostCfgs>()[piece.Level] is not { } cost) return false;
        if (player.Gold < cost.UpgradeGold || !CheckDeductMaterial(cost.UpgradeMatCount)) return false;
        player.ModifyGold(-cost.UpgradeGold);
        return true;
    }

    void EndUpgrade(UpgradeP reply, IServerCallbackable? request)
    {
        if (PieceOf(request) is not { } piece) return;
        var player = Player.Current;
        LastUpgradeId = piece.EquipId;
        if (reply is { Result: UpgradeResult.Success, Info: { } gains })
        {
            if (request is DragonEquipUpgradeQ worn) player.Dragons.OnEquipUpgradeMsg(worn.DragonId, gains);
            else Upgrade(piece.EquipId, gains);
            return;
        }
        var cost = player.Cfg<EquipCostCfgs>()[piece.Level]!;
        player.ModifyGold(cost.UpgradeGold);
        ModifyMaterial(cost.UpgradeMatCount, noticeSvr: false);
    }

    public void Upgrade(int equipId, UpgradeIncInfo inc) => Equips?.GetValueOrDefault(equipId)?.Upgrade(inc);

    /// <summary>Destroys a piece in the bag. The caller books its material.</summary>
    public void ResolveReq(int equipId)
    {
        RemoveItem(equipId);
        Gate.Send(new ResolveQ(equipId));
    }

    /// <param name="noticeSvr">False when the server knows already.</param>
    public void ModifyMaterial(int material, bool noticeSvr)
    {
        Materials = Balance.Add(Materials, material);
        if (noticeSvr) Gate.Send(new ModifyMaterialQ(material));
    }

    /// <summary>Spends material if there is enough; sends nothing.</summary>
    public bool CheckDeductMaterial(int val)
    {
        if (Materials < val) return false;
        Materials -= val;
        return true;
    }

    /// <summary>Does nothing before the bag has been loaded, since the load will bring the piece.</summary>
    public void AddItem(EquipInfo piece) => Equips?[piece.EquipId] = piece;

    public void RemoveItem(int id) => Equips?.Remove(id);
}
