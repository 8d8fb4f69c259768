using System.Globalization;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

public enum QueryStatusType { Success, NoError, KdiError, TypeError, NoResult, NoLimit }

public enum DeliverStatusType { Warehousing, OnTheWay, Sending, Signed, DeliveryFailure, Error, Return }

/// <summary>What the courier said about one parcel when last asked.</summary>
public partial class KdiQueryRecord
{
    [Stored] public string OrderId = "";
    [Stored] public QueryStatusType QueryStatus;
    [Stored] public DeliverStatusType DeliverStatus;
    [Stored] public List<KdiQueryItem> Items = [];
    /// <summary>In 1899 when never asked.</summary>
    [Stored] public DateTime LastQuery = DateTime.FromOADate(0);
}

/// <summary>One station of a parcel.</summary>
public partial class KdiQueryItem
{
    [Stored] public DateTime Time;
    [Stored] public string Content = "";

    public KdiQueryItem() { }

    /// <summary>Throws a <see cref="FormatException"/> for a time that isn't written as usual.</summary>
    public KdiQueryItem(DeliveryItem item)
    {
        Time = DateTime.ParseExact(item.Time ?? "", "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        Content = item.Status ?? "";
    }
}
