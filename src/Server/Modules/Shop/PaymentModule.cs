using System.Collections;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>A payment that the gateway has accepted, stored by player and the gateway's order number.</summary>
sealed partial class Payment
{
    /// <summary>The row of <see cref="PayCfg"/>; 0 if there is no such payment.</summary>
    [Stored] public int CommodityId;
}

/// <summary>Credits what was bought for real money. The payment and its credit are one transaction, so neither can be lost.</summary>
sealed class PaymentModule : Module
{
    /// <summary>Returns the address that confirms this player's payments. Nobody else learns it, so it also proves who pays.</summary>
    public GetPayNotifyUrlP GetPayUrl(Player player, GetPayNotifyUrlQ _) => new(ConfirmationUrl(player.Id));

    string ConfirmationUrl(long playerId)
    {
        byte[] key = Encoding.UTF8.GetBytes(World.Settings.PlayerKey), id = Encoding.UTF8.GetBytes($"{playerId}");
        return $"{World.Address}{WebServices.GatewayPath}/{playerId}/{Convert.ToHexStringLower(HMACSHA256.HashData(key, id))}";
    }

    /// <summary>Whether this is the address that <see cref="GetPayUrl"/> gave the player.</summary>
    public bool IsConfirmationUrl(long playerId, string url) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(url), Encoding.UTF8.GetBytes(ConfirmationUrl(playerId)));

    public GetPayFlagsP GetPaid(Player player, GetPayFlagsQ _)
    {
        var flags = new BitArray(Table<PayCfg>().Length + 1);
        foreach (int id in player.Role.Paid) flags[id] = true;
        return new(flags);
    }

    /// <summary>Takes a payment request. A repeated one is answered like the first, and changes nothing.</summary>
    public bool Pay(string form)
    {
        if (PaymentForm.Read(form, World.Settings.MerchantKey) is not { } fields) return false;
        if (fields.GetValueOrDefault("appId") != World.Settings.MerchantId || FindPayer(fields) is not { } player) return false;
        string order = fields.GetValueOrDefault("mhtOrderNo", "");
        if (order.Length is 0 or > 64 || FindCommodity(fields) is not { } commodity) return false;

        var payment = World.State.Get<Payment>($"{player.Id}/{order}");
        if (payment.CommodityId != 0) return payment.CommodityId == commodity.Id;
        if (!Credit(player, commodity)) return false;
        payment.CommodityId = commodity.Id;
        return true;
    }

    /// <summary>Returns the player whose confirmation address is in the form.</summary>
    Player? FindPayer(Dictionary<string, string> fields)
    {
        string payer = fields.GetValueOrDefault("mhtReserved", "").Split('-')[0];
        bool isProven = long.TryParse(payer, CultureInfo.InvariantCulture, out long id)
            && IsConfirmationUrl(id, fields.GetValueOrDefault("notifyUrl", ""));
        return isProven ? World.FindPlayer(id) : null;
    }

    /// <summary>Returns what the form pays for; null if the price is wrong.</summary>
    PayCommodityCfg? FindCommodity(Dictionary<string, string> fields)
    {
        string commodity = fields.GetValueOrDefault("mhtReserved", "").Split('-')[^1];
        if (!int.TryParse(commodity, CultureInfo.InvariantCulture, out int id) || Table<PayCfg>()[id] is not { } cfg) return null;
        return fields.GetValueOrDefault("mhtOrderAmt") == $"{cfg.Price}" ? cfg : null;
    }

    /// <summary>Returns false for what isn't sold through the gateway.</summary>
    bool Credit(Player player, PayCommodityCfg commodity)
    {
        bool isFirst = !player.Role.Paid.Contains(commodity.Id);
        switch (commodity)
        {
            case PayRechargeCommodityCfg recharge:
                World.Grant(player, recharge.ToReward());
                if (isFirst) World.Grant(player, new(RewardType.MailableCard, [DrawSkin()], 1));
                break;
            case PayPickSkinCommodityCfg pick:
                PickCards(player, pick, isFirst);
                break;
            default:
                return false;
        }
        if (isFirst) player.Role.Paid.Add(commodity.Id);
        return true;
    }

    int DrawSkin()
    {
        int[] skins = [.. Table<MailableCardCfgs>().Mailables.Where(row => row.Value.Type == MailableCardType.Skin).Select(row => row.Key)];
        return skins[World.Random.Next(skins.Length)];
    }

    /// <summary>The first purchase from a pool contains the card that the pool promises.</summary>
    void PickCards(Player player, PayPickSkinCommodityCfg pick, bool isFirst)
    {
        var pool = Table<BuyCfg>().PickCardCfg.CardPools.Find(pool => pool.PayCfgId == pick.Id)!;
        var mailables = World.Module<MailableCardModule>();
        PoolCard[] drawn = [.. Enumerable.Range(0, pick.Number).Select(_ => mailables.DrawFrom(pool.Cards))];
        if (isFirst) drawn[World.Random.Next(drawn.Length)] = pool.CertainCard;
        player.Push(new PayPickSkinP([.. drawn.Select(card => mailables.Add(player, card.Id))]));
        World.Grant(player, new(RewardType.Ticket, [], pool.RewardNum));
    }
}
