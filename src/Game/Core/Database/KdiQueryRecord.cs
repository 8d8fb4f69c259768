using System.Globalization;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

public enum QueryStatusType { Success, NoError, KdiError, TypeError, NoResult, NoLimit }

public enum DeliverStatusType { Warehousing, OnTheWay, Sending, Signed, DeliveryFailure, Error, Return }

/// <summary>The courier's last tracking result for one parcel.</summary>
public partial class KdiQueryRecord
{
    [Stored] public string OrderId = "";
    [Stored] public QueryStatusType QueryStatus;
    [Stored] public DeliverStatusType DeliverStatus;
    [Stored] public List<KdiQueryItem> Items = [];
    /// <summary>A date in 1899 if the parcel was never queried.</summary>
    [Stored] public DateTime LastQuery = DateTime.FromOADate(0);

    /// <summary>The newest event; the first of several at the same time. Null if there is none.</summary>
    public KdiQueryItem? Latest => Items.MaxBy(item => item.Time);
}

/// <summary>One tracking event of a parcel.</summary>
public partial class KdiQueryItem
{
    [Stored] public DateTime Time;
    [Stored] public string Content = "";

    public KdiQueryItem() { }

    /// <summary>Throws a <see cref="FormatException"/> if the item's time is malformed.</summary>
    public KdiQueryItem(DeliveryItem item)
    {
        Time = DateTime.ParseExact(item.Time ?? "", "yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        Content = item.Status ?? "";
    }
}
