namespace Kelvarin.Game;

/// <summary>A list row of three cards.</summary>
public abstract partial class CardRow<T> : AssetNodeWidget where T : Component
{
    public const int Capacity = 3;

    readonly T[] _cardItems = new T[Capacity];

    /// <summary>The number of rows that this many cards fill.</summary>
    public static int RowsFor(int cardCount) => (cardCount + Capacity - 1) / Capacity;

    /// <summary>Null past the last slot.</summary>
    public T? Item(int index) => index is >= 0 and < Capacity ? _cardItems[index] : null;

    protected void CreateItems(Func<T> create)
    {
        for (int i = 0; i < Capacity; i++) _cardItems[i] = create();
    }
}

/// <summary>A row of the album.</summary>
public sealed partial class SkinRowItem : CardRow<SkinCardItem>
{
    public void Initialize(GalleryPanel gallery) => CreateItems(() =>
    {
        var item = this.Instantiate<SkinCardItem>(Object);
        item.Initialize(gallery);
        return item;
    });
}

/// <summary>A row of a skin pool's preview. Its first child holds the faces and scales them.</summary>
[Child<RectTransform>(0)]
public sealed partial class SkinPoolRowItem : CardRow<CardNormalItem>
{
    public void Initialize() => CreateItems(() => this.Instantiate<CardNormalItem>(Object.Child(0)));
}
