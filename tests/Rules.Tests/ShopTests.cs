using Kelvarin.Rules;
using NetMsg.CrazyShopping;

namespace Kelvarin.Tests;

public sealed class ShopTests
{
    [Fact]
    public void A_payment_form_is_sorted_unescaped_and_signed()
    {
        string query = PaymentForm.ToQueryString(new Dictionary<string, string>
        {
            ["version"] = "1.0.3",
            ["notifyUrl"] = "http://a/b?c",
            ["funcode"] = "WP001",
            ["mhtOrderDetail"] = " ",
            ["appId"] = "shop",
            ["mhtOrderName"] = "60钻石",
        });
        Assert.Equal("appId=shop&funcode=WP001&mhtOrderName=60钻石&notifyUrl=http://a/b?c&version=1.0.3", query);
        string form = PaymentForm.Sign(query, "secret");
        Assert.Equal(query + "&mhtSignature=1b3fd6edc15524ec8e5b502deb6e0460", form);

        Assert.Equal("http://a/b?c", PaymentForm.Read(form, "secret")!["notifyUrl"]);
        foreach (string forged in (string[])["", query, form + "0", "a=1&" + form, form.Replace("60", "99"), form[..^1]])
            Assert.Null(PaymentForm.Read(forged, "secret"));
        Assert.Null(PaymentForm.Read(PaymentForm.Sign("a=1&a=2", "secret"), "secret"));
    }

    [Theory]
    [InlineData("阿青", "阿青")]
    [InlineData("  阿\n青 ", "阿青")]
    [InlineData("", null)]
    [InlineData(" \t\u200b", null)]
    [InlineData("一二三四五六七八九十一二三四五六七八九十一", null)]
    public void An_address_needs_something_visible_in_every_field(string name, string? kept) =>
        Assert.Equal(kept, AddressRules.Clean(new AddressInfo(name, "1", "路", "2"))?.Name);
}
