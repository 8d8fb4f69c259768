using System.ComponentModel;
using System.Diagnostics;

namespace Kelvarin.Game;

/// <summary>Opens pages in the system's browser.</summary>
public static class WebPage
{
    /// <summary>Returns false if the address isn't a web page or a file, or if there is no browser.</summary>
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

    /// <summary>Opens the page, and tells the player if that fails.</summary>
    public static void Show(string address)
    {
        if (!Open(address)) FlyTip.Show("这台电脑打不开网页");
    }
}
