namespace Kelvarin.Game;

public static class IListExtension
{
    /// <summary>Returns a random index; 0 for an empty list.</summary>
    public static int RandomIndex<T>(this IReadOnlyList<T> list) => World.Current.Random.Next(list.Count);

    public static T RandomOne<T>(this IReadOnlyList<T> list) => list[list.RandomIndex()];

    public static (int Index, T Item) RandomWithIndex<T>(this IReadOnlyList<T> list)
    {
        int index = list.RandomIndex();
        return (index, list[index]);
    }

    public static void Shuffle<T>(this IList<T> list)
    {
        for (int n = list.Count; n > 1; n--)
        {
            int k = World.Current.Random.Next(n);
            (list[k], list[n - 1]) = (list[n - 1], list[k]);
        }
    }

    public static void Fill<T>(this IList<T> list, T value)
    {
        for (int i = 0; i < list.Count; i++) list[i] = value;
    }

    /// <summary>Replaces the first matching item, if any.</summary>
    public static void Replace<T>(this IList<T> list, Predicate<T> oldItemSelector, T newItem)
    {
        for (int i = 0; i < list.Count; i++)
        {
            if (!oldItemSelector(list[i])) continue;
            list[i] = newItem;
            return;
        }
    }

    /// <summary>Whether all items of the range match; true for an empty range.</summary>
    public static bool RangeAll<T>(this IReadOnlyList<T> list, int start, int number, Predicate<T> pred)
    {
        for (int i = start; i < start + number; i++)
            if (!pred(list[i])) return false;
        return true;
    }

    /// <summary>Whether any item of the range matches. The whole range must exist.</summary>
    public static bool RangeAny<T>(this IReadOnlyList<T> list, int start, int number, Predicate<T> pred)
    {
        for (int i = start; i < start + number; i++)
            if (pred(list[i])) return true;
        return false;
    }

    public static void AddSizeTo<T>(this List<T> list, int size, T def)
    {
        while (list.Count < size) list.Add(def);
    }
}
