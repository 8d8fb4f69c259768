using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

/// <summary>What pays for mailing cards, and how more can be earned. Times are in Unix seconds.</summary>
[StoredName("PlayerShopping", Aliases = ["PostPurse"])]
sealed partial class PlayerShopping
{
    [Stored] public int Money;
    [Stored] public int Tickets;

    /// <summary>When the quick sign-in is available again.</summary>
    [Stored] public int SignTime;

    /// <summary>When watching adverts for post money is available again, and how many are left until then.</summary>
    [Stored] public int AdSignTime;
    [Stored] public int AdTimes;

    /// <summary>Adverts watched for stamina today.</summary>
    [Stored] public int StaminaAdsWatched;
}

sealed partial class PlayerOrders
{
    [Stored] public List<StoredAddress> Addresses = [];

    /// <summary>The numbers of the player's orders, oldest first.</summary>
    [Stored] public List<long> Orders = [];
}

[Stored]
readonly partial record struct StoredAddress(string Name, string Phone, string Address, string Door)
{
    public static StoredAddress Of(AddressInfo info) => new(info.Name, info.Phone, info.Address, info.Door);

    public AddressInfo ToMessage() => new(Name, Phone, Address, Door);
}

[Stored]
readonly partial record struct PostedCard(long CardId, int CfgId);

/// <summary>An order of post cards, stored by its number. Times are in Unix seconds.</summary>
sealed partial class Order
{
    [Stored] public string TrackingNumber = "";
    [Stored] public List<PostedCard> Cards = [];

    /// <summary>The JSON text of a <see cref="Script.AOT.Jsons.PostalAddress"/>.</summary>
    [Stored] public string Address = "";
    [Stored] public int CreatedAt;

    /// <summary>When the player confirmed the receipt; 0 before.</summary>
    [Stored] public int ConfirmedAt;
}

/// <summary>The number of orders ever made, stored under the key 0.</summary>
sealed partial class OrderCount
{
    [Stored] public int Value;
}

/// <summary>The courier's record of a parcel, stored by its tracking number.</summary>
sealed partial class Parcel
{
    /// <summary>Unix seconds; 0 if there is no such parcel.</summary>
    [Stored] public int SentAt;
}
