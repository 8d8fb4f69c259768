namespace Kelvarin.Game;

/// <summary>Where the apps lie, as it is stored: the dock, then each page, with the id of the app in each place, or 0.</summary>
public partial class PageLayout
{
    /// <summary>Far more than anybody fills; a stored layout that says more is damaged.</summary>
    const int MostPages = 50;

    [Stored] public List<int[]> Pages = [];

    /// <summary>None at the first start, and when it can't be read: then the phone begins as a new one.</summary>
    public static PageLayout? Read(byte[]? stored)
    {
        if (stored is null) return null;
        try
        {
            var layout = DatabaseHelper.Deserialize<PageLayout>(stored);
            if (layout is { Pages.Count: >= 2 and <= MostPages } && layout.Pages.TrueForAll(page => page is not null)) return layout;
            Log.Warning("The stored layout of the home page has pages that can't be; the phone begins with a fresh one");
        }
        catch (StoredException e)
        {
            Log.Warning($"The stored layout of the home page can't be read; the phone begins with a fresh one: {e.Message}");
        }
        return null;
    }

    /// <summary>
    /// What lies in a page's places: only installed apps, each of them once. They leave the set; the others wait in it for a free place.
    /// </summary>
    public static List<(int Place, int Id)> Fill(int places, int[] ids, HashSet<int> installed)
    {
        var filled = new List<(int Place, int Id)>();
        for (int place = 0; place < Math.Min(places, ids.Length); place++)
            if (ids[place] != 0 && installed.Remove(ids[place])) filled.Add((place, ids[place]));
        return filled;
    }
}
