namespace Kelvarin.Game;

/// <summary>For lists that grow at their end, as chats do.</summary>
public static class ListViewExtension
{
    /// <summary>Keeps hardly more items than are in view.</summary>
    public static ListSettings MinimalBuffer { get; } = new() { RecycleDistance = 60, NewItemDistance = 50 };

    /// <summary>Changes the number of items; the view stays where it is unless it is sent to the last one.</summary>
    public static void SetItemCount(this ListView list, int count, bool moveToLast)
    {
        list.SetCount(count, resetPosition: false);
        if (moveToLast) list.MoveTo(int.MaxValue);
    }
}
