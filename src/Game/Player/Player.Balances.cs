using NetMsg.Player;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

// Changes to the balances, on the client only: the accompanying request makes the server apply the same change.
partial class Player
{
    /// <summary>Deducts the amount, or returns false and changes nothing if the balance is too low.</summary>
    public bool CheckDeductGold(int gold)
    {
        if (Gold < gold) return false;
        Gold -= gold;
        return true;
    }

    /// <inheritdoc cref="CheckDeductGold"/>
    public bool CheckDeductDiamond(int diamond)
    {
        if (Diamond < diamond) return false;
        Diamond -= diamond;
        return true;
    }

    /// <inheritdoc cref="CheckDeductGold"/>
    public bool CheckDeductStamina(int stamina)
    {
        if (Stamina < stamina) return false;
        Stamina -= stamina;
        return true;
    }

    /// <inheritdoc cref="CheckDeductGold"/>
    public bool CheckDeductDataExp(int dataExp)
    {
        if (DataExp < dataExp) return false;
        DataExp -= dataExp;
        return true;
    }

    public void ModifyGold(int gold) => Gold = Balance.Add(Gold, gold);
    public void ModifyDiamond(int diamond) => Diamond = Balance.Add(Diamond, diamond);
    public void ModifyStamina(int stamina) => Stamina = Balance.Add(Stamina, stamina);
    public void ModifyDataExp(int dataExp) => DataExp = Balance.Add(DataExp, dataExp);

    /// <summary>Whether the player can take in the whole reward now. Ask it before taking a payment.</summary>
    public bool HasRoomFor(CompoundReward reward) => reward.FitsWhole(Stamina, Cfg<PlayerCfg>());

    public void AddReward(CompoundReward reward) => AddReward(new Reward(reward.Type, [.. reward.Args]), reward.Amount);

    public void AddReward(CompoundRewardWrapper reward) => AddReward(new Reward(reward.Type, reward.Args ?? []), reward.Amount);

    public void AddReward(Reward reward, int amount) => AddReward(reward.Type, amount, reward.Args);

    /// <summary>Applies a reward that the server granted. Kinds that arrive in messages of their own are ignored here.</summary>
    public void AddReward(RewardType type, int amount, int[] args)
    {
        switch (type)
        {
            case RewardType.Gold: ModifyGold(amount); break;
            case RewardType.Diamond: ModifyDiamond(amount); break;
            case RewardType.Stamina: ModifyStamina(amount); break;
            case RewardType.Material: Equip.ModifyMaterial(amount, noticeSvr: false); break;
            case RewardType.DuelGold: Card.ModifyDuelCoin(amount); break;
            case RewardType.Postage: CrazyShopping.PostMoney.Modify(amount); break;
            case RewardType.Ticket: CrazyShopping.Ticket.Modify(amount); break;
            case RewardType.DataExp: ModifyDataExp(amount); break;
            case RewardType.Head when args is [var head, ..]: _ = Setting.UnlockHead(head); break;
            case RewardType.Gift when args is [var gift, ..]: _ = WishMission.AddGift(gift); break;
            case RewardType.Skin when args is [var skin, ..]: Card.AddSkin(skin); break;
            case RewardType.PickSkin: Card.ModifyDrawSkinTimes(amount); break;
            case RewardType.Food or RewardType.Egg or RewardType.Equip or RewardType.MailableCard: break;
            default: Log.Warning($"nothing applies a reward of type {type} with {args.Length} arguments"); break;
        }
    }
}
