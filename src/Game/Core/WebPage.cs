using System.ComponentModel;
using System.Diagnostics;

namespace Kelvarin.Game;

/// <summary>Pages that the player reads in the browser of his machine.</summary>
public static class WebPage
{
    /// <summary>False for an address that is no web page or file, and where there is no browser.</summary>
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("https" or "http" or "file")) return false;
        try
        {
            Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }

    /// <summary>Tells the player when it can't be opened.</summary>
    public static void Show(string address)
    {
        if (!Open(address)) FlyTip.Show("这台电脑打不开网页");
    }
}
