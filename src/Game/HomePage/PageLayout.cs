using Kelvarin.Data;

namespace Kelvarin.Game;

/// <summary>Where the apps lie, as it is stored: the dock, then each page, with the id of the app in each place, or 0.</summary>
public partial class PageLayout
{
    [Stored] public List<int[]> Pages = [];
}
