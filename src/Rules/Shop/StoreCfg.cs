using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The table of a store that offers each player a few goods of its pool every day.</summary>
public abstract partial class StoreCfg
{
    /// <summary>How often the offers can be redrawn on one day.</summary>
    [Stored] public int DailyRefreshes;
    [Stored] public string RefreshHintFmt = "";
    [Stored] public string BuyNothingHint = "";
    [Stored, Slots(2)] public string PurchaseHintFmt = "";
    [Stored] public string NotEnoughGoods = "";
    [Stored] public string NotEnoughMoney = "";
    [Stored] public Goods[] GoodsPool = [];

    /// <summary>The number of offers.</summary>
    public abstract int OfferCount { get; }

    /// <summary>What redrawing the offers costs, in diamonds.</summary>
    public abstract int RedrawCost { get; }

    /// <summary>The first row of <see cref="GoodsPool"/> that is for sale.</summary>
    public virtual int FirstGoods => 0;
}
