namespace Kelvarin.Game;

/// <summary>Helpers for lists that grow at the end, such as chats.</summary>
public static class ListViewExtension
{
    /// <summary>List settings that keep few items beyond the visible ones.</summary>
    public static ListSettings MinimalBuffer { get; } = new() { RecycleDistance = 60, NewItemDistance = 50 };

    /// <summary>Sets the item count and keeps the scroll position, or scrolls to the last item.</summary>
    public static void SetItemCount(this ListView list, int count, bool moveToLast)
    {
        list.SetCount(count, resetPosition: false);
        if (moveToLast) list.MoveTo(int.MaxValue);
    }
}
