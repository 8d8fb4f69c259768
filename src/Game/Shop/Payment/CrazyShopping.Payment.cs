using System.Text.Json;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

public enum PaymentResult { Paid, Refused, Unreachable }

// Purchases for real money. The gateway is a stand-in: no money moves.
partial class CrazyShopping
{
    const int PaymentAttempts = 3;

    /// <summary>The order numbers that this client has credited: two requests within a second have the same one.</summary>
    readonly HashSet<string> _paidOrders = [];
    ShopServices? _services;

    /// <summary>Returns where the courier and the gateway are, and their keys. Never log them.</summary>
    public async Task<ShopServices> GetServicesAsync()
    {
        string address = await Player.Current.GetPayUrl();
        return _services ??= JsonRecords.Read<ShopServices>(await Web.Get(address)) ?? throw new JsonException();
    }

    /// <summary>Sends a signed request to the gateway, and books the purchase like the server does. Cards arrive as a push.</summary>
    public async Task<PaymentResult> PayAsync(string form, PayCommodityCfg commodity)
    {
        for (int attempt = 1; Player.Instance?.CrazyShopping == this; attempt++)
        {
            try
            {
                var services = await GetServicesAsync();
                var request = new HttpRequestMessage(HttpMethod.Post, services.GatewayUrl) { Content = new StringContent(form) };
                bool isPaid = JsonRecords.Read<PaymentReply>(await Web.Get(request)) is { IsPaid: true };
                return isPaid && Book(form, services, commodity) ? PaymentResult.Paid : PaymentResult.Refused;
            }
            // The same request is never paid twice, so it can be repeated.
            catch (HttpRequestException) when (attempt < PaymentAttempts)
            {
                await Task.Delay(TimeSpan.FromSeconds(attempt));
            }
            catch (Exception e) when (e is HttpRequestException or JsonException)
            {
                Log.Warning($"支付失败:{e.GetType().Name}");
                break;
            }
        }
        return PaymentResult.Unreachable;
    }

    /// <summary>Returns false for an order that was credited before. After a new login, the balances contain it already.</summary>
    bool Book(string form, ShopServices services, PayCommodityCfg commodity)
    {
        if (!_paidOrders.Add(PaymentForm.Read(form, services.MerchantKey)!["mhtOrderNo"])) return false;
        if (Player.Instance?.CrazyShopping != this) return true;
        if (commodity is PayRechargeCommodityCfg recharge) Player.Current.AddReward(recharge.ToReward());
        Player.Current.ModifyPayFlags(commodity.Id);
        return true;
    }
}
