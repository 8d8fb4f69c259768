/*
 * Declares the messages for posting cards to a delivery address, along with the related orders,
 * shop, sign-in, advert and gift package calls. Each reply is named by one of the requests, so
 * none arrives as a bare push; requests such as SignQ and DelAddressQ declare no reply at all. An
 * order has two identifiers: the long one is what GetOrderInfoQ and ConfirmOrderQ take, and the
 * string is for display. Orders, cards and commodities are structs, so an element read from a list
 * is a copy, and changing it leaves the list as it was.
 */
namespace NetMsg.CrazyShopping;

[Request<GetCrazyShoppingP>(171)] public partial class GetCrazyShoppingQ;
[Request(172)] public partial class ConfirmOrderQ(long OrderId);
[Request<GetOrderInfoP>(173)] public partial class GetOrderInfoQ(long OrderId);
[Request<GetOrderRecordsP>(174)] public partial class GetOrderRecordsQ(int Start, int Number);
[Request<GetStoreInfoP>(175)] public partial class GetStoreInfoQ;
[Request<BuyCommodityP>(176)] public partial class BuyCommodityQ(int CfgId);
[Request<RefreshStoreP>(177)] public partial class RefreshStoreQ;
[Request<GetPostInfoP>(178)] public partial class GetPostInfoQ;
[Request(179)] public partial class SignQ;
[Request(180)] public partial class AdSignQ;
[Request(181)] public partial class WatchAdQ;
[Request(182)] public partial class WatchAdStaminaQ;
[Request<GetAddressInfosP>(183)] public partial class GetAddressInfosQ;
[Request<AddAddressP>(184)] public partial class AddAddressQ(AddressInfo Address);
/// <summary>Addresses go by their place in the list.</summary>
[Request(185)] public partial class DelAddressQ(int Index);
[Request(186)] public partial class ModifyAddressQ(int Index, AddressInfo Address);
/// <summary>Sends cards to the address at that place in the list.</summary>
[Request<MakeOrderP>(187)] public partial class MakeOrderQ(List<long> Cards, int Address, PostCostType Cost);
[Request<GetGiftPackageInfoP>(188)] public partial class GetGiftPackageInfoQ;
[Request<BuyGiftPackageP>(189)] public partial class BuyGiftPackageQ(int GiftId);

[Reply(132)] public partial class GetCrazyShoppingP(List<OrderSummary> Orders);
[Reply(133)] public partial class GetOrderInfoP(OrderInfo OrderInfo);
[Reply(134)] public partial class GetOrderRecordsP(List<OrderInfo> OrderInfos);
[Reply(135)] public partial class GetStoreInfoP(int RefreshTimes, List<CommodityInfo> Infos);
[Reply(136)] public partial class BuyCommodityP(BuyCommodityResult Result);
[Reply(137)] public partial class RefreshStoreP(List<CommodityInfo> Infos);
/// <summary><c>Gold</c> is the post money.</summary>
[Reply(138)] public partial class GetPostInfoP(int Gold, int Ticket, int SignTime, int AdSignTime, int AdTimes, int AdStaminaTimes);
[Reply(139)] public partial class GetAddressInfosP(List<AddressInfo> Address);
[Reply(140)] public partial class AddAddressP(AddAddressResult Result);
[Reply(141)] public partial class MakeOrderP(long OrderId, MakeOrderResult Result);
[Reply(142)] public partial class GetGiftPackageInfoP(List<GiftPackageInfo> Packages);
[Reply(143)] public partial class BuyGiftPackageP(BuyGiftPackageResult Result);

/// <summary><c>GameOrderId</c> is the server's number, <c>OrderId</c> the text that the player sees.</summary>
[Record] public partial struct OrderSummary(long GameOrderId, string OrderId);
[Record] public partial struct MailableCard(long CardId, int CfgId);
[Record]
public partial struct OrderInfo(
    long GameOrderId, string OrderId, List<MailableCard> Cards, [Compressible] string Address, int CreateTime, int CloseTime);
[Record] public partial struct CommodityInfo(int CfgId, int Number);
[Record] public partial class AddressInfo(string Name, string Phone, string Address, string Door);
[Record] public partial class GiftPackageInfo(int GiftId, int Number);

/// <summary>
/// Has the same members as the enum in NetMsg.Card, yet is a distinct type that needs a cast to
/// convert.
/// </summary>
public enum BuyCommodityResult { Success, NoMore, NoMoney }
/// <summary>
/// The reply gives no index for the new address. Since addresses go by their place in the list, an
/// index kept from before an addition or deletion may name another entry; take it from a current
/// GetAddressInfosP.
/// </summary>
public enum AddAddressResult { Success, Full }
/// <summary>
/// Chosen by the client in MakeOrderQ. Gold is 0 and therefore the default when nothing is set;
/// GetPostInfoP reports the two balances under the same names.
/// </summary>
public enum PostCostType { Gold, Ticket }
/// <summary>
/// MakeOrderP puts an OrderId beside every result, so check for Success first. That id is a long,
/// like GameOrderId in OrderInfo, and not the string called OrderId there.
/// </summary>
public enum MakeOrderResult { Success, CarNotExists, NoMoney, AddressError }
/// <summary>
/// Running out is the only refusal that can be expressed here; there is no member for lack of
/// money.
/// </summary>
public enum BuyGiftPackageResult { Success, NoMore }
