namespace Kelvarin.Game;

/// <summary>The page about the game: the one at <see cref="DiaryCfgs.BookingUrl"/> or, without an address, the game's own.</summary>
static class AboutPage
{
    const string PageFile = "about.html";

    public static void Show(DiaryCfgs cfgs)
    {
        if (cfgs.BookingUrl != "") WebPage.Show(cfgs.BookingUrl);
        else WebPage.ShowFile(PageFile.OriginalAsset());
    }
}
