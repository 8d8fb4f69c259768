using System.Globalization;
using System.Text.Json;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Asks how to pay for something that costs real money, and pays for it.</summary>
public sealed partial class PayManager : AssetRootWidget, IKeyLayer
{
    [Stored] Label _goodsName, _price;
    [Stored] Button _wechatBth, _zhifubaoBtn, _closeBtn;

    PayCommodityCfg _commodityCfg = null!;
    Action? _onPaid;

    public static PayManager Instance => CanvasHelper.Popup<PayManager>();

    PayCfg PayCfg => Helper.getCfg<PayCfg>(this);

    protected override void OnCreate()
    {
        _closeBtn.Clicked.Add(() =>
        {
            Hide();
            FlyTip.Show(PayCfg.PayResultCancel);
        });
        _wechatBth.Clicked.Add(() => OnClick(PayChannelType.WeChat));
        _zhifubaoBtn.Clicked.Add(() => OnClick(PayChannelType.ZhiFuBao));
    }

    /// <param name="onPaid">Runs once the payment has been credited.</param>
    public void Display(PayCommodityCfg commodity, Action? onPaid = null)
    {
        (_commodityCfg, _onPaid) = (commodity, onPaid);
        _goodsName.Text = commodity.Name;
        _price.Text = string.Format(Helper.getCfg<StringCfg>(this).MoneySign, commodity.Yuan);
        Object.MoveToFront();
        Show();
    }

    /// <summary>Pays for the current commodity through a channel.</summary>
    async void OnClick(PayChannelType channel)
    {
        var (commodity, onPaid, texts) = (_commodityCfg, _onPaid, PayCfg);
        var shop = Player.Current.CrazyShopping;
        // A second tap must not pay again.
        Hide();
        var result = PaymentResult.Unreachable;
        try
        {
            var services = await shop.GetServicesAsync();
            string form = RequestBuild(commodity, await Player.Current.GetPayUrl(), channel, services, texts);
            result = await shop.PayAsync(form, commodity);
        }
        catch (Exception e) when (e is HttpRequestException or JsonException)
        {
            // The services don't say where the gateway is, so nothing was sent.
        }
        if (result == PaymentResult.Paid) onPaid?.Invoke();
        else FlyTip.Refuse(result == PaymentResult.Refused ? texts.PayResultFailured : texts.PayResultException);
    }

    /// <summary>Builds the gateway's signed form, which must be sent exactly as it is.</summary>
    public static string RequestBuild(
        PayCommodityCfg commodity, string notifyUrl, PayChannelType channel, ShopServices services, PayCfg cfg)
    {
        var now = World.Current.Clock.LocalNow;
        long player = Player.Current.PlayerId;
        string query = PaymentForm.ToQueryString(new Dictionary<string, string>
        {
            ["funcode"] = "WP001",
            ["version"] = "1.0.3",
            ["appId"] = services.MerchantId,
            ["mhtOrderNo"] = $"{player}{now.ToUnixTimeSeconds()}{(int)World.Current.Clock.RealTime}{commodity.Id}",
            ["mhtOrderName"] = commodity.Name,
            ["mhtOrderType"] = "05",
            ["mhtCurrencyType"] = "156",
            ["mhtOrderAmt"] = $"{commodity.Price}",
            ["mhtOrderDetail"] = $"Player-{player}-Buy-{commodity.Id}",
            ["mhtOrderStartTime"] = now.ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture),
            ["notifyUrl"] = notifyUrl,
            ["mhtCharset"] = "UTF-8",
            ["deviceType"] = "01",
            ["payChannelType"] = $"{cfg.ChannelTypeCode[channel]}",
            ["mhtReserved"] = $"{player}-{commodity.Id}",
            ["mhtSignType"] = "MD5",
        });
        return PaymentForm.Sign(query, services.MerchantKey);
    }
}
